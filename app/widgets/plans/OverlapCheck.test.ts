/*
 * Follows one OverlapCheck through a question put off, a reminder that stays silent and a run that
 * asks regardless. The steps must share the instance, because it alone remembers that the rider
 * has put the question off.
 */
import { SIDE_PANEL_CLOSE_DURATION, SidePanelService } from '@app/components/side-panel/SidePanelService';
import { OverlappingPlansViewModel } from '@app/domain/plans/custom/OverlappingPlansViewModel';
import { NavigationService } from '@app/navigation/NavigationService';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { OverlapCheck } from './OverlapCheck';

it('does not ask again on the calendar once the rider has put it off, but does after another plan', async () => {
  const { container } = await openDeviceAlone();
  // Plans are reported to overlap each time, so only the memory of the check can keep the panel
  // shut.
  vi.spyOn(OverlappingPlansViewModel.prototype, 'init').mockResolvedValue(true);
  // The panel opens only while the route given to the check is the current one.
  container.get(NavigationService).setRoutes(['calendar'], 0);
  const panels = container.get(SidePanelService);
  const isAsked = () => panels.mobileSidePanelIsOpen;
  const check = container.build(OverlapCheck);

  await check.remind('Overlap', 'calendar');
  expect(isAsked()).toBe(true);
  // Closes the panel with no answer given, which counts as putting the question off.
  panels.leaveAll();
  await vi.waitFor(() => expect(panels.mobilePanels).toEqual([]), 10 * SIDE_PANEL_CLOSE_DURATION);

  await check.remind('Overlap', 'calendar');
  expect(isAsked()).toBe(false);
  await check.run('Overlap', 'calendar');
  expect(isAsked()).toBe(true);
});
