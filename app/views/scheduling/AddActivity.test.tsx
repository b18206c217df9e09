/*
 * Renders the AddActivity panel on a test container and checks when a day's colour brings a
 * warning and when a new annotation leads to the question about adapting the plan. openPanel swaps
 * in a SidePanelService with the phone layout, and the tests read from it which panels were
 * opened. The annotation form itself is not filled in: the tests take the props it was opened with
 * and call onCreateSuccess as the form would. The last cases set the clock and the device's time
 * zone before the panel is opened.
 */
import { BottomSheetHost } from '@app/components/bottom-sheet/BottomSheetHost';
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { durationOf, utcNow } from '@app/core/dates/DateTime';
// @vitest-environment document
import { parseDay, toStoredDay } from '@app/core/dates/StoredDay';
import { DayColor } from '@app/core/enumerations';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import { Annotation } from '@app/domain/calendar/Annotation';
import type { CreateAnnotationProps } from '@app/slots/scheduling';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment-timezone';
import { afterEach, expect, it, vi } from 'vitest';
import { AddActivity } from './AddActivity';

// The time zone cases change both the clock and TZ, and either would leak into later tests if it
// were not restored.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

async function openPanel(daylampColor?: DayColor, tzdbIdentifier = 'UTC') {
  const { container, store } = await openDeviceAlone({ tzdbIdentifier });
  const hasTabletLayout = false;
  // The rebind has to come before render, because AddActivity takes the service from the container
  // while rendering. Without the tablet layout, opened panels are found in mobilePanels.
  container.rebind(SidePanelService).toConstant(new SidePanelService(undefined, hasTabletLayout));
  const scrollToDate = vi.fn();
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <AddActivity date={utcNow()} scrollToDate={scrollToDate} daylampColor={daylampColor} />
          <BottomSheetHost />
          <OverlayContainer />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  return { container, store, scrollToDate, panels: container.get(SidePanelService) };
}

/**
 * findByText waits for the text, which also covers buttons of a sheet that appears only after an
 * earlier press.
 */
const press = async (text: string) => fireEvent.click(await screen.findByText(text));

// Only a red day warns, and only before entries that are guarded: Annotation opens directly on a
// red day, and Run does so on a yellow one.
it.each([
  [DayColor.Red, 'Run', true],
  [DayColor.Red, 'Annotation', false],
  [DayColor.Yellow, 'Run', false],
])('on a day of colour %i, warns before "%s": %s', async (color, entry, warns) => {
  const { panels } = await openPanel(color);
  await press(entry);
  // Where a warning is due, the panel must still be closed at this point and open only after "Add
  // Anyway".
  expect(panels.mobileSidePanelIsOpen).toBe(!warns);
  if (warns) await press('Add Anyway');
  expect(panels.mobileSidePanelIsOpen).toBe(true);
});

// The calls are counted as followEdit, then decline. Two days off from day 3 cover days 3 and 4,
// so training on day 4 raises the question and training on day 9 does not. Days off that began
// nine days ago raise none, although training on day -8 falls within them.
it.each([
  { startsIn: 3, plannedIn: 4, answer: 'Adapt Plan', calls: [1, 0] },
  { startsIn: 3, plannedIn: 4, answer: 'No Thanks', calls: [0, 1] },
  { startsIn: 3, plannedIn: 9, calls: [0, 0] },
  { startsIn: -9, plannedIn: -8, calls: [0, 0] },
])('two days off in $startsIn days, training in $plannedIn: the answer is $answer', async (timing) => {
  const { container, store, scrollToDate, panels } = await openPanel();
  const day = (offset: number) => toStoredDay(utcNow()).add(offset, 'days');
  const adaptation = container.get(TimeOffAdaptation);
  const followEdit = vi.spyOn(adaptation, 'followEdit').mockResolvedValue(true);
  const decline = vi.spyOn(adaptation, 'decline').mockResolvedValue();
  await store(plannedActivityTable, { id: 'planned', memberId: 1, customPlanId: 'plan', date: day(timing.plannedIn) });
  const annotation = new Annotation({ date: day(timing.startsIn), duration: durationOf(2 * 86_400_000) });

  await press('Annotation');
  const form = panels.mobilePanels[0]!.props as CreateAnnotationProps;
  // The promise is kept and not awaited yet, because it stays pending until the question is
  // answered, and the answer is pressed on the next line.
  const offered = form.onCreateSuccess({ annotation, customPlanId: 'plan' });
  if (timing.answer) await press(timing.answer);
  await act(() => offered);
  expect([followEdit, decline].map(({ mock }) => mock.calls.length)).toEqual(timing.calls);
  const { date } = annotation;
  // The calendar moves to the annotation in each case, whatever the answer and also without a
  // question.
  expect(scrollToDate).toHaveBeenCalledWith(date.month(), date.year(), date.date(), 'CreateAnnotation');
});

// Today is judged in the member's zone. 20:00 on 12 June in Los Angeles is already 15:00 on 13
// June in Auckland, yet the 12th still counts as today and the question comes. 08:00 on 13 June in
// Auckland is 13:00 on the 12th in Los Angeles, yet the 12th is over and no question comes.
it.each([
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-12T20:00', '2024-06-12', true],
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-13T08:00', '2024-06-12', false],
])('in %s, on a device in %s, at %s, a day off on %s offers to adapt: %s', async (zone, device, now, on, asks) => {
  vi.stubEnv('TZ', device);
  // Only Date is faked. The real timers must keep running, since findByText relies on them while
  // it waits.
  vi.useFakeTimers({ toFake: ['Date'], now: moment.tz(now, zone).valueOf() });
  const { container, store, panels } = await openPanel(undefined, zone);
  vi.spyOn(container.get(TimeOffAdaptation), 'decline').mockResolvedValue();
  const date = parseDay(on);
  await store(plannedActivityTable, { id: 'planned', memberId: 1, customPlanId: 'plan', date });

  await press('Annotation');
  const form = panels.mobilePanels[0]!.props as CreateAnnotationProps;
  const annotation = new Annotation({ date, duration: durationOf(86_400_000) });
  const offered = form.onCreateSuccess({ annotation, customPlanId: 'plan' });
  // The check lies in the waiting: press fails if a due question does not appear, and where none
  // is due, the promise has to settle without an answer.
  if (asks) await press('No Thanks');
  await act(() => offered);
});
