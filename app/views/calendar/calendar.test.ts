/*
 * Checks how stored rows become days, weeks, list rows and the next workout, and how the
 * calendar's position follows the clock, scrolling and jumps. Each test opens a device of its own,
 * with a time zone for the member and sometimes another for the device, and reads the results
 * through the view model or the services. The clock starts at 2024-06-12T16:00Z, and since only
 * `Date` is faked, promises, polls and `setImmediate` still run in real time.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { parseDay } from '@app/core/dates/StoredDay';
import {
  ActivityMetricType,
  ActivityType,
  AnnotationTypes,
  ProgressionId,
  StressEstimateType,
  WorkoutDifficultyRating,
} from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import {
  activityMetricTable,
  activityProgressionTable,
  activityTable,
  workoutRecordTable,
} from '@app/data/tables/activityTables';
import { annotationTable, type DbPlannedActivity, plannedActivityTable } from '@app/data/tables/calendarTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { AnnotationApiService } from '@app/domain/annotations/AnnotationApiService';
import { Annotation } from '@app/domain/calendar/Annotation';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import { MemberService } from '@app/domain/member/MemberService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { CalendarRecurrence } from '@app/domain/scheduling/CalendarRecurrence';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { SchedulingApiService } from '@app/domain/scheduling/SchedulingApiService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import { shouldDisplayFooterPlannedActivity } from '@app/widgets/calendar-cards/cardHeights';
import { openCalendarScreen } from '@testing/calendarScreen';
import { onScreen } from '@testing/onScreen';
import { openDeviceAlone } from '@testing/storedRows';
import { autorun } from 'mobx';
import moment from 'moment-timezone';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';

const minutes = (count: number) => durationOf(count * 60_000);
/**
 * Defaults to an hour of cycling worth 50 TSS. `fields` is spread last, so a test overrides just
 * what it is about.
 */
const planned = (id: string, day: string, fields: Partial<DbPlannedActivity> = {}) => ({
  id,
  memberId: 1,
  date: parseDay(day),
  type: ActivityType.Cycling,
  duration: minutes(60),
  stressEstimateType: StressEstimateType.Tss,
  stressEstimateValue: 50,
  ...fields,
});
/**
 * Unlike a planned activity, which has a plain day, a ride has an instant. Which day it falls on
 * therefore depends on the member's zone.
 */
const ride = (id: string, dateTime: moment.Moment, tss = 40) => ({
  id,
  memberId: 1,
  dateTime,
  tss,
  duration: minutes(45),
});
/**
 * The default lets a day without an item give an empty list instead of throwing.
 */
const idsOf = (entries: readonly { id: string }[] = []) => entries.map(({ id }) => id);

// A Wednesday everywhere but in Auckland, where it is Thursday.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-06-12T16:00:00Z'), toFake: ['Date'] }));
// The clock and the TZ variable belong to the whole process and would otherwise leak into the next
// test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// The date in each row is the Sunday on which the member's zone loses an hour, so the last day of
// that week has 23 hours.
test.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-09-29'],
  ['Europe/Berlin', 'Pacific/Auckland', '2024-03-31'],
  ['America/Los_Angeles', 'Asia/Tokyo', '2024-03-10'],
])(
  'a member in %s has the same days and totals on a device in %s, as summer time begins on %s',
  async (zone, timezone, sunday) => {
    vi.stubEnv('TZ', timezone);
    // Counted in UTC, where every day has 24 hours, so the missing hour cannot shift the result:
    // for 2024-03-31, `day(-6)` is Monday 2024-03-25.
    const day = (days: number) => moment.utc(sunday).add(days, 'days').format('YYYY-MM-DD');
    // Turns a time on the member's own clock into an instant. In Berlin `at(-6, '00:10')` is
    // 2024-03-24T23:10Z, a Monday for the member but still Sunday in UTC.
    const at = (days: number, time: string) => moment.tz(`${day(days)} ${time}`, zone).utc();
    // Ten minutes before the member's week ends. For the member in Berlin it is 21:50Z, while the
    // device in Auckland already shows Monday, so a "today" taken from the device would be wrong.
    vi.setSystemTime(at(0, '23:50').toDate());
    const device = await openDeviceAlone({ tzdbIdentifier: zone }, { timezone });
    // The rides lie within half an hour of the week's two midnights, on both sides. Their TSS
    // values differ so much that a ride counted in the wrong week shows in the total.
    await device.store(
      workoutRecordTable,
      ride('week before', at(-7, '23:30'), 1),
      ride('first', at(-6, '00:10'), 10.1),
      ride('last', at(0, '23:30'), 20.2),
      ride('week after', at(1, '00:10'), 100),
      ride('first of the window', at(-20, '00:10')),
    );
    // Half an hour after the clocks have jumped from 02:00 to 03:00.
    await device.store(activityTable, {
      id: 'run',
      memberId: 1,
      type: ActivityType.Running,
      dateTime: at(0, '03:30'),
      duration: minutes(10),
    });
    await device.store(plannedActivityTable, planned('sunday', sunday), planned('monday', day(1)));
    const { calendar, viewModel } = await openCalendarScreen(device);
    // Reaches back to the day of 'first of the window', whose ride at 00:10 would be lost if the
    // window began at another zone's midnight.
    await calendar.store.ensureLoaded(moment.utc(day(-20)), 'test');

    const week = onScreen(() => viewModel.weekHeaderItem);
    expect(
      week.days.map((each) => [
        each.id,
        ...idsOf([...each.workoutRecords, ...each.activities, ...each.plannedActivities]),
      ]),
    ).toEqual([
      [day(-6), 'first'],
      ...[-5, -4, -3, -2, -1].map((days) => [day(days)]),
      [sunday, 'last', 'run', 'sunday'],
    ]);
    // The 100 minutes are two rides of 45 and the run of 10. Plain addition of 10.1 and 20.2 gives
    // 30.299999999999997, so an exact 30.3 also shows that the total is rounded.
    expect([week.actualTss, week.plannedTss, week.actualHours.asMinutes(), week.relativeWeek]).toEqual([
      30.3,
      50,
      100,
      'current',
    ]);
    expect(week.days.filter(({ isToday }) => isToday).map(({ id }) => id)).toEqual([sunday]);
    expect(calendar.weekItemFromDate(parseDay(day(1)))).toMatchObject({ relativeWeek: 'future', actualTss: 100 });
    expect(calendar.dayItemOf(day(-20))?.workoutRecords.map(({ id }) => id)).toEqual(['first of the window']);
  },
);

// Only a step of exactly one day forward counts as midnight. Both corrections here go back, the
// second by a single day, and each must take the view along.
test('a calendar that shows today follows it when a wrong clock is set right', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  const { calendar, viewModel } = await openCalendarScreen(device);
  for (const day of ['2023-11-25', '2023-11-24']) {
    vi.setSystemTime(new Date(`${day}T16:00:00Z`));
    calendar.refreshTodaysDate();
    await vi.waitFor(() => expect(viewModel.firstVisibleId).toBe(day));
  }
  // Now the view is away from today, so setting the clock right must leave it where the rider
  // went.
  await viewModel.scrollToDate(parseDay('2023-12-01'));
  vi.setSystemTime(new Date('2024-06-12T16:00:00Z'));
  calendar.refreshTodaysDate();
  // Gives an unwanted jump the time to happen; without this pause the check would pass before a
  // late scroll could show.
  await new Promise(setImmediate);
  expect(viewModel.firstVisibleId).toBe('2023-12-01');
});

test('a week sums what was done against what was planned, and a day hides what a ride has replaced', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  await device.store(workoutRecordTable, ride('ride', moment.utc('2024-06-10T10:00')));
  await device.store(activityTable, {
    id: 'hike',
    memberId: 1,
    type: ActivityType.Hiking,
    dateTime: moment.utc('2024-06-10T15:00'),
  });
  // The hike has no duration of its own; these 1200 seconds are the 20 minutes in the sum below.
  await device.store(activityMetricTable, { activityId: 'hike', type: ActivityMetricType.ActiveDuration, value: 1200 });
  // Four ways of being planned: replaced by a ride, replaced by an activity, completed by hand
  // with its own actual values, and still open with a distance but no duration.
  await device.store(
    plannedActivityTable,
    planned('ridden', '2024-06-10', { workoutRecordId: 'ride' }),
    planned('hiked', '2024-06-10', { workoutRecordId: 'hike', type: ActivityType.Hiking, stressEstimateValue: 7 }),
    planned('by hand', '2024-06-10', {
      type: ActivityType.Running,
      isManualComplete: true,
      stressEstimateValue: 60,
      actualStressEstimateValue: 30,
      actualDuration: minutes(25),
    }),
    planned('swim', '2024-06-16', {
      type: ActivityType.Swimming,
      duration: minutes(0),
      distance: 1500,
      stressEstimateValue: 0,
    }),
  );
  const { calendar, viewModel } = await openCalendarScreen(device);
  const { actualTss, plannedTss, actualHours, plannedHours } = viewModel.weekHeaderItem;

  // The hike has no TSS, so the 7 of its plan counts as done. That makes 77 done against 117
  // planned, and the open swim adds 0 to both.
  expect([actualTss, plannedTss]).toEqual([40 + 7 + 30, 50 + 7 + 60]);
  // Done are 90 minutes. Planned are 210: three activities of an hour, and 30 minutes that are
  // derived from the swim's distance of 1500.
  expect([actualHours.asMinutes(), plannedHours.asMinutes()]).toEqual([45 + 20 + 25, 3 * 60 + 30]);
  // An activity completed by hand has no record that could stand in for it, so it stays visible.
  // The unfiltered list keeps all three of that day.
  expect(onScreen(() => calendar.dayItemOf('2024-06-10')?.plannedActivities.map(({ id }) => id))).toEqual(['by hand']);
  expect(calendar.dayItemOf('2024-06-10')?.unfilteredPlannedActivities).toHaveLength(3);
});

test('annotations of a day have one order, whichever of them arrived first', async () => {
  const device = await openDeviceAlone();
  const { calendar } = await openCalendarScreen(device);
  const annotation = (id: string, typeId: AnnotationTypes) => ({
    id,
    memberId: 1,
    typeId,
    date: parseDay('2024-06-12'),
    duration: minutes(24 * 60),
  });
  // Stored one at a time and in exactly the reverse of the expected order, so an order of arrival
  // could not pass. The two notes have the same type and are told apart by id.
  await device.store(annotationTable, annotation('block', AnnotationTypes.CustomPlanBlock));
  await device.store(annotationTable, annotation('plan', AnnotationTypes.CustomPlanStart));
  await device.store(annotationTable, annotation('note 2', AnnotationTypes.Note));
  await device.store(annotationTable, annotation('note 1', AnnotationTypes.Note));
  expect(idsOf(calendar.dayItemOf('2024-06-12')?.annotations)).toEqual(['note 1', 'note 2', 'plan', 'block']);
});

test('rows have the heights of their cards, and a change replaces only its own row', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  await device.store(workoutTable, { id: 5, progressionId: ProgressionId.Tempo, rungmark: 3 });
  await device.store(workoutRecordTable, ride('ride', moment.utc('2024-06-11T10:00')));
  const note = {
    memberId: 1,
    date: parseDay('2024-06-10'),
    duration: minutes(24 * 60),
    typeId: AnnotationTypes.Note,
  };
  await device.store(
    annotationTable,
    { ...note, id: 'a' },
    { ...note, id: 'b' },
    { ...note, id: 'c', typeId: AnnotationTypes.PlanWeek },
  );
  // The same workout twice, once in the current week and once in the next, to show that the week
  // changes the height of the card.
  await device.store(
    plannedActivityTable,
    planned('soon', '2024-06-14', { workoutId: 5 }),
    planned('later', '2024-06-17', { workoutId: 5 }),
  );
  const { rows } = (await openCalendarScreen(device)).viewModel;
  // MobX keeps a computed value only while something observes it. Without this autorun each read
  // could build new rows, and the comparison by identity below would mean nothing.
  onTestFinished(autorun(() => rows.all));
  const heights = (...days: number[]) =>
    days.map((day) => rows.all.find(({ key }) => key === `day 2024-06-${day}`)?.height);
  expect(rows.all).toHaveLength(7 * 8 + 1);
  // Days 14 and 17 differ by 26, the line about difficulty, which only the card in the current
  // week has. Days 12 and 13 are both empty, yet today is taller, 138 against 76.
  expect(heights(10, 11, 12, 13, 14, 17)).toEqual([148, 113, 138, 76, 139, 113]);

  const before = rows.all;
  await device.store(plannedActivityTable, planned('today', '2024-06-12', { workoutId: 5 }));
  const rating = { progressionId: ProgressionId.Tempo, difficultyRating: WorkoutDifficultyRating.Stretch };
  // Has the id of the ride, so it changes the card of 2024-06-11: with its line about difficulty
  // that grows from 113 to 139.
  await device.store(activityProgressionTable, { id: 'ride', memberId: 1, ...rating });
  await expect.poll(() => heights(11, 12)).toEqual([139, 313]);
  // `includes` compares by identity, so a row that was rebuilt with equal content would count as
  // replaced too. The first and the last row are left out of the comparison.
  const replaced = rows.all.slice(1, -1).filter((row) => !before.includes(row));
  expect(replaced.map(({ dayId }) => dayId)).toEqual(['2024-06-11', '2024-06-12']);
});

test('loads that overlap or fail leave no day empty', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  const days = ['2024-05-01', '2024-04-02', '2024-03-05'];
  await device.store(workoutRecordTable, ...days.map((day) => ride(day, moment.utc(day))));
  const rides = device.container.get(IWorkoutRecordServiceType);
  rides.unloadService();
  const { calendar, store } = await openCalendarScreen(device);

  // Set up after the calendar has opened, so the failure hits the first of the three loads below
  // and not the opening itself.
  vi.spyOn(rides, 'fetch').mockRejectedValueOnce(new Error('The disk is busy'));
  const loads = await Promise.allSettled([1, 2, 3].map(() => store.loadMorePast('test')));
  expect(loads.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled']);
  // Two of the three loads succeeded, so the window reaches back to April 1st. It covers the first
  // two rides, the one from the failed attempt included, but not March 5th.
  expect(store.start.toISOString()).toBe('2024-04-01T00:00:00.000Z');
  expect(days.map((day) => calendar.dayItemOf(day)?.workoutRecords.map(({ id }) => id) ?? [])).toEqual([
    [days[0]],
    [days[1]],
    [],
  ]);
  // The earliest day with a ride is known even though the window has not reached it.
  expect(store.minDate.format('YYYY-MM-DD')).toBe(days[2]);
});

// In Auckland today is already 2024-06-13, and 2024-09-02 is a Monday. The list opens at the row
// of the day although the week has a header row before it.
test('the calendar opens at a far day, follows scrolling but no animation, and ends at the last jump', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'Pacific/Auckland' });
  const { viewModel } = await openCalendarScreen(device, parseDay('2024-09-02'));
  expect(viewModel.initialRowKey).toBe('day 2024-09-02');
  expect(viewModel.rows.all.map(({ key }) => key)).toContain('week 2024-09-02');

  const jumps: unknown[] = [];
  // Stands in for the list and notes the keys of the jumps, so their number and order can be
  // compared.
  viewModel.setList({ jumpTo: (key) => void jumps.push(key), scrollToOffset: () => undefined });
  const visibleRows = viewModel.rows.all.filter(({ dayId }) => dayId === '2024-07-03');
  // Both distances are above the 1200 points at which more weeks are loaded, so only the position
  // is tested. A movement that is not the rider's leaves the month unchanged.
  viewModel.onPosition({ visibleRows, toStart: 5000, toEnd: 5000, isByRider: false });
  expect(viewModel.firstVisibleMonth).toBe('2024-09');
  viewModel.onPosition({ visibleRows, toStart: 5000, toEnd: 5000, isByRider: true });
  expect([viewModel.firstVisibleMonth, viewModel.weekHeaderItem.id]).toEqual(['2024-07', '2024-07-01']);

  // The second call replaces the wanted day while 2021 is still loading, so the first gives up
  // without a jump. Today is loaded already and clears the overlay that the first had raised.
  await Promise.all([viewModel.scrollToDate(parseDay('2021-01-01')), viewModel.scrollToToday()]);
  await device.bus.publish({ type: MessageTypes.ScheduledActivity, scheduledDate: parseDay('2026-02-03') });
  await expect.poll(() => jumps).toEqual(['day 2024-06-13', 'day 2026-02-03']);
  expect(viewModel.showLoadingOverlay).toBe(false);
});

test.each([
  ['Pacific/Auckland', 'America/Los_Angeles'],
  ['America/Los_Angeles', 'Pacific/Auckland'],
])(
  '"View on Calendar" leads a member in %s, on a device in %s, to the day of the new entry',
  async (zone, timezone) => {
    vi.stubEnv('TZ', timezone);
    const device = await openDeviceAlone({ tzdbIdentifier: zone }, { timezone });
    const { container, online } = device;
    // The same instances that the API services use are spied on, so entries are not really sent
    // and the day passed to the banner can be read.
    const [scheduling, banner] = [container.get(CalendarSchedulingService), container.get(ICalendarBannerType)];
    vi.spyOn(online, 'ensureOnline').mockReturnValue(true);
    vi.spyOn(scheduling, 'addOrUpdatePlannedActivity').mockResolvedValue({} as never);
    vi.spyOn(scheduling, 'addOrUpdateCalendarRecurrence').mockResolvedValue();
    vi.spyOn(scheduling, 'addOrUpdateAnnotation').mockImplementation(async (row) => new Annotation(row));
    const shown = vi.spyOn(banner, 'showAddedToCalendarBanner');

    const entry = { memberId: 1, date: parseDay('2024-06-20') };
    const activity = container.get(IPlannedActivityServiceType).createDomainEntity(entry);
    await container.get(SchedulingApiService).addPlannedActivity(activity);
    await container.get(SchedulingApiService).addCalendarRecurrence(activity, new CalendarRecurrence({}));
    await container
      .get(AnnotationApiService)
      .addAnnotation(container.get(IAnnotationServiceType).createDomainEntity(entry));

    // The second argument of each banner call is the day of the new entry; a calendar is opened
    // there as the banner's button would do.
    const days = shown.mock.calls.map(
      async ([, day]) => (await openCalendarScreen(device, day)).viewModel.firstVisibleId,
    );
    // Three entries, three banners: the activity, the recurrence and the annotation. A day that
    // slipped through a zone would read 2024-06-19 or 2024-06-21.
    expect(await Promise.all(days)).toEqual(Array(3).fill('2024-06-20'));
  },
);

test("remembers the rider's day on which today was last asked for", async () => {
  const { calendar } = await openCalendarScreen(await openDeviceAlone({ tzdbIdentifier: 'Pacific/Auckland' }));
  expect(await calendar.getLastClickedToday()).toBeNull();
  await calendar.setLastClickedToday();
  // 16:00Z on June 12th is 04:00 on the 13th in Auckland, and the member's day is what gets
  // stored, month first.
  expect(await calendar.getLastClickedToday()).toBe('06/13/2024');
});

test.each([
  ['Pacific/Auckland', 'there'],
  ['UTC', 'here'],
])("in %s the next workout is chosen on the member's day", async (tzdbIdentifier, id) => {
  const device = await openDeviceAlone({ tzdbIdentifier });
  await device.store(plannedActivityTable, planned('here', '2024-06-12'), planned('there', '2024-06-13'));
  const next = device.container.get(NextWorkoutService);
  await next.init();
  // At the same instant it is the 13th in Auckland and the 12th in UTC. Each member gets the
  // workout of their own day, and both count as today's.
  expect([next.nextWorkout?.id, next.isNextWorkoutToday]).toEqual([id, true]);
});

test('the next workout and what was missed follow the day', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  await device.store(plannedActivityTable, planned('missed', '2024-06-12'), planned('next', '2024-06-13'));
  const next = device.container.get(NextWorkoutService);
  await next.init();
  const seen: unknown[] = [];
  const missed = device.container.get(IPlannedActivityServiceType).entities.get('missed')!;
  const stops = [
    autorun(() => seen.push([next.nextWorkout?.id, next.isNextWorkoutToday])),
    autorun(() => seen.push(missed.isSkipped)),
  ];
  vi.setSystemTime('2024-06-13T00:00:30Z');
  // Moving the faked clock notifies nobody; this call is what makes the observers run again.
  device.container.get(MemberService).setUtcToday(Date.now());
  for (const stop of stops) stop();
  // The first two entries come from the autoruns starting, the last two from the new day. One run
  // each means that no half-updated state was seen in between.
  expect(seen).toEqual([['missed', true], false, ['next', true], true]);
});

test('a planned card gets its line about difficulty when its week begins', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  await device.store(workoutTable, { id: 5, progressionId: ProgressionId.Tempo, rungmark: 3 });
  await device.store(plannedActivityTable, planned('tuesday', '2024-06-18', { workoutId: 5 }));
  const activities = device.container.get(IPlannedActivityServiceType);
  await activities.load();
  const seen: boolean[] = [];
  const stop = autorun(() => seen.push(shouldDisplayFooterPlannedActivity(activities.entities.get('tuesday')!)));
  onTestFinished(stop);
  // The workout arrives later than the activity. Waiting for it leaves the date as the only thing
  // that can still change the answer.
  await expect.poll(() => activities.entities.get('tuesday')?.lazyPartialWorkout).toBeTruthy();
  // Monday, a day before the activity itself: the line depends on the week and not on the day.
  vi.setSystemTime('2024-06-17T00:00:30Z');
  device.container.get(MemberService).setUtcToday(Date.now());
  expect(seen.at(-1)).toBe(true);
});

test('the next workout is the hardest open one of the nearest day, and follows every change', async () => {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  const next = device.container.get(NextWorkoutService);
  await device.store(
    plannedActivityTable,
    planned('missed', '2024-06-10'),
    planned('done', '2024-06-14', { isManualComplete: true }),
    planned('easy', '2024-06-15'),
    planned('hard', '2024-06-15', { stressEstimateValue: 80 }),
    planned('hardest', '2024-06-16', { stressEstimateValue: 99 }),
  );
  await next.init();
  // Missed and completed entries drop out, and June 15th is the nearest day left. There 80 beats
  // 50, while the 99 of the 16th loses because it is later.
  expect([next.nextWorkout?.id, next.isNextWorkoutToday]).toEqual(['hard', false]);
  // Stored under the same id, so it replaces the easy entry. A ramp test goes first on its day,
  // even with 50 against 80.
  await device.store(plannedActivityTable, planned('easy', '2024-06-15', { workoutId: RAMP_TEST_ID }));
  expect(next.nextWorkout?.id).toBe('easy');
});
