// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { planTable } from '@app/data/tables/planTables';
import { PlanEndpoint } from '@app/domain/plans/catalogue/PlanEndpoint';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it, vi } from 'vitest';
import { PlanDetailsView } from './PlanDetailsView';

afterEach(cleanup);

/**
 * Waits up to twenty seconds, where findByText would by default give up after one. The text must
 * match the whole content of an element.
 */
const find = (text: string) => screen.findByText(text, {}, { timeout: 20_000 });

it('offers to synchronise for a plan that is missing, and shows the plan when it arrives', async () => {
  const { container, store } = await openDeviceAlone();
  // The stub reports success without storing anything, so the press alone cannot make the plan
  // appear.
  const syncFull = vi.spyOn(container.get(ISyncServiceType), 'syncFull').mockResolvedValue(true);
  // With the request failing too, the row stored below is the only source of the plan.
  vi.spyOn(PlanEndpoint.prototype, 'getAdaptedAdHocPlan').mockRejectedValue(new Error('Offline'));
  render(<ContainerProvider container={container}>{() => <PlanDetailsView planId={7} />}</ContainerProvider>);

  fireEvent.click(await find('Try Again'));
  expect(syncFull).toHaveBeenCalledOnce();
  await act(() => store(planTable, { id: 7, name: 'Engine Build - Low Volume', shortName: 'Low Volume' }));
  // Only the part of the name before " - " is looked for.
  await find('Engine Build');
});
