/*
 * Checks the date arithmetic, the proposed week, the search for time off and the submitting of the
 * scheduling step. All tests but the one for the date arithmetic start from `selectPlan`, which
 * fixes the clock, stores a plan and perhaps time off, selects the plan and builds the view model.
 * Where a test reaches the request that adds the plan, a mock replaces it, so the test chooses the
 * outcome.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { ModalContainer } from '@app/components/modal/ModalContainer';
import { ModalService } from '@app/components/modal/ModalService';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
// @vitest-environment document
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { ActivityType, AnnotationTypes, OpenType, WeekDay } from '@app/core/enumerations';
import { annotationTable } from '@app/data/tables/calendarTables';
import { planTable } from '@app/data/tables/planTables';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import type { TestDeviceOptions } from '@testing/testDevice';
import moment from 'moment-timezone';
import { afterEach, expect, it, vi } from 'vitest';
import { endingOn, startingOn } from './planDates';
import { SchedulePlanView } from './SchedulePlanView';
import { SchedulePlanViewModel } from './SchedulePlanViewModel';

// The faked clock and the stubbed time zone are global, so they would otherwise reach the next
// test.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/** The plan's ride of Tuesday, moved to Thursday and outside. */
const ride = {
  day: WeekDay.Tuesday,
  activityType: ActivityType.Cycling,
  useOutsideAlternatives: true,
  timeOfDay: null,
  preferredDuration: null,
  openType: OpenType.None,
};
/**
 * Index 3 is Thursday, so the last training day of the proposed plan is 27 June.
 */
const dayData = [[], [], [], [ride], [], [], []];

/** A plan of four weeks on Sunday, 9 June 2024, which proposes the weeks of 3 to 24 June. */
async function selectPlan(
  timeOff?: { from: string; days: number },
  now = moment.utc('2024-06-09T12:00'),
  options?: TestDeviceOptions,
) {
  // Only `Date` is faked. Real timers keep running, which `waitFor` and `findByText` need in order
  // to poll.
  vi.useFakeTimers({ toFake: ['Date'], now: now.valueOf() });
  // A plain UTC moment carries no zone name, hence the fallback.
  const { container, store } = await openDeviceAlone({ tzdbIdentifier: now.tz() ?? 'UTC' }, options);
  const weeks = [1, 2, 3, 4].map((id) => ({ id, sortOrder: id, name: '', description: '', tips: '' }));
  await store(planTable, { id: 7, name: 'Base - Low Volume', shortName: 'Low Volume', weeks });
  if (timeOff) {
    const [date, duration] = [parseDay(timeOff.from), moment.duration(timeOff.days, 'days')];
    await store(annotationTable, { id: 'off', memberId: 1, typeId: AnnotationTypes.TimeOff, date, duration });
  }
  const catalogue = container.get(TrainingPlansService);
  catalogue.setSelectedPlan(await catalogue.getPlanById(7));
  // The spy still calls the real method until a test gives it a result.
  const add = vi.spyOn(container.get(CalendarSchedulingService), 'addPlanToCalendar');
  return { container, add, viewModel: container.build(SchedulePlanViewModel) };
}

it('keeps a Wednesday that is picked', () => {
  // Three weeks after 12 June is Wednesday, 3 July, whose week starts on 1 July. Three weeks
  // before it is 22 May, whose week starts on 20 May.
  const picked = parseDay('2024-06-12');
  expect(Object.values(startingOn(picked, 4)).map(dayIdOf)).toEqual(['2024-06-12', '2024-07-01']);
  expect(Object.values(endingOn(picked, 4)).map(dayIdOf)).toEqual(['2024-05-20', '2024-06-12']);
});

// The two zones are on different sides of the midnight between Sunday and Monday. At 08:00 on
// Monday in Auckland it is still 13:00 on Sunday in Los Angeles, and the device's own day would
// give 3 June instead of 10 June.
it.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-10T08:00', '2024-06-10'],
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-09T20:00', '2024-06-03'],
])('proposes the week of a member in %s, on a device in %s, at %s', async (zone, timezone, now, monday) => {
  vi.stubEnv('TZ', timezone);
  const { viewModel } = await selectPlan(undefined, moment.tz(now, zone), { timezone });
  expect(dayIdOf(viewModel.getInitialDates().date)).toBe(monday);
});

// The time that counts runs from 3 to 27 June. The first four rows lie just inside or outside
// these two limits, and the last falls in the middle with the setting off.
it.each([
  { from: '2024-06-27', days: 1, adapts: true, asks: true },
  { from: '2024-06-28', days: 1, adapts: true, asks: false },
  { from: '2024-06-01', days: 3, adapts: true, asks: true },
  { from: '2024-06-01', days: 2, adapts: true, asks: false },
  { from: '2024-06-12', days: 1, adapts: false, asks: false },
])('$days days off from $from, with adaptation $adapts: asks $asks', async ({ adapts, asks, ...timeOff }) => {
  const { container, viewModel } = await selectPlan(timeOff);
  await container.get(IMemberSettingServiceType).addOrUpdate(MemberSettingKey.ShowAdaptPlan, adapts);
  expect(await viewModel.planOverlapsWithHiatus(viewModel.getInitialDates(), dayData)).toBe(asks);
});

it('sends nothing when the question about time off is dismissed, and one plan when it is answered', async () => {
  const { container, add, viewModel } = await selectPlan({ from: '2024-06-12', days: 2 });
  add.mockResolvedValue();
  render(
    <ContainerProvider container={container}>
      {() => (
        <>
          <SchedulePlanView schedulePlanViewModel={viewModel} dayData={dayData} />
          <ModalContainer />
        </>
      )}
    </ContainerProvider>,
  );
  const modals = container.get(ModalService);
  const submit = async () => {
    fireEvent.click(screen.getByText('Add to Calendar'));
    // The question opens only after the time off has been fetched, so the click alone is not
    // enough.
    await waitFor(() => expect(modals.isOpen).toBe(true));
  };
  await submit();
  await act(async () => modals.onBack());
  expect(add).not.toHaveBeenCalled();

  // Submitting again after a dismissal has to bring the question back.
  await submit();
  await act(async () => void fireEvent.click(await screen.findByText('Adapt')));
  // One more click after the answer must not send a second plan.
  fireEvent.click(screen.getByText('Add to Calendar'));
  expect(add).toHaveBeenCalledOnce();
  const [sent] = add.mock.calls[0]!;
  expect(sent).toMatchObject({ planId: 7, adaptForHiatus: true, trainingDays: dayData });
  expect(dayIdOf(sent.startingWeek)).toBe('2024-06-03');
});

it('says so when the plan could not be added', async () => {
  const { container, add, viewModel } = await selectPlan();
  add.mockRejectedValue(new Error('Refused'));
  const show = vi.spyOn(container.get(BannerService).calendar, 'show');
  await viewModel.onAddToCalendar(dayData, viewModel.getInitialDates().date, false);
  // Comparing the whole list of calls also shows that `show` gave no message of success.
  expect(show.mock.calls).toEqual([['Failed to Add Training Plan to Calendar', true]]);
});
