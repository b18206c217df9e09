/*
 * Runs scheduling from the form values down to a web service that is started anew for each test,
 * and compares what calendars show as lines such as "03-04 Run ✓". The device `here` makes the
 * changes, and many tests open a second one, `there`. What a device knows depends on when it last
 * synchronised, so the order of the `synchronised()` calls decides which device acts on old data.
 * Reading `entries()` before a synchronisation checks what the device shows by itself, and reading
 * it afterwards checks what the service has kept. Faults set on the service or through `failAt`
 * stand for lost answers and failing requests.
 */
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, parseDay, todayOf } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  DayColor,
  FtpEvaluationMode,
  OpenType,
  ProgressionId,
  RacePriority,
  RideType,
  RecurType,
  StressEstimateType,
} from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { DbContext } from '@app/data/context/DbContext';
import { type RunningService, startService } from '@service/startService';
import { calendarOf, failAt, FAILURES, openCalendar, type TestCalendar } from '@testing/calendars';
import { robin } from '@testing/service';
import { finishRide } from '@testing/synchronisation';
import { restart } from '@testing/testDevice';
import moment from 'moment-timezone';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AnnotationApiService } from '../annotations/AnnotationApiService';
import { Annotation } from '../calendar/Annotation';
import { PlannedActivityEndpoint } from '../calendar/calendarEndpoints';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { sumWeek } from '../calendar/weekTotals';
import { DaylampService } from '../day-colors/DaylampService';
import { MemberRoles } from '../member/MemberRoles';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { CalendarSchedulingService } from './CalendarSchedulingService';
import type { PlanEvent, PlanEventStage } from './PlanEvent';
import { EndCriteria, IsoWeekday, NO_REPEAT } from './recurrenceFields';
import { RideMatchingService } from './RideMatchingService';
import { IAdaptPlanPromptType } from './schedulingFeedback';
import type { MiscActivityValues } from './schedulingForms';
import { UpdateSelection } from './UpdateSelection';

const { ThisOnly, ThisAndFuture } = UpdateSelection;
/**
 * In milliseconds, the unit that `durationOf` takes.
 */
const HOUR = 3_600_000;
const BERLIN = 'Europe/Berlin';

let service: RunningService;
/**
 * Not constant, because some tests put a restarted device or one in another time zone in its
 * place. The helpers below read it at the time of the call and so follow the change.
 */
let here: TestCalendar;

// The service has to run first, as the device is opened with its address.
beforeEach(async () => {
  service = await startService();
  here = await openCalendar(service.apiAddress);
});

// The device goes offline before the service stops, so that it sends nothing more to a service
// that is shutting down. The time zone variable and the spies are restored here because single
// tests replace them.
afterEach(async () => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  here.device.network.setConnected(false);
  await service.stop();
});

/** Midnight in Berlin, as a date picker gives it. */
const day = (id: string) => moment.tz(`2024-${id}`, BERLIN);
/**
 * The count covers the whole series: `weekly(3)` from 03-04 means 03-04, 03-11 and 03-18.
 */
const weekly = (recurOccurrences: number) => ({
  recurType: RecurType.Weekly,
  recurEndCriteria: EndCriteria.AfterOccurrences,
  recurOccurrences,
});
/**
 * The later `recurType` replaces the weekly one from the spread, so the order of the keys matters.
 * As 2024-03-04 is a Monday, a count of 5 from there means 03-04, 03-07, 03-11, 03-14 and 03-18.
 */
const onMondaysAndThursdays = (recurOccurrences: number) => ({
  ...weekly(recurOccurrences),
  recurType: RecurType.Custom,
  recurCustomType: RecurType.Weekly,
  recurCustomWeekdays: [IsoWeekday.Monday, IsoWeekday.Thursday],
});

/**
 * The intensity "hard" is stored as level 7, the number that several tests below expect.
 */
const RUN: MiscActivityValues = {
  name: 'Run',
  activityType: ActivityType.Running,
  durationHours: 1,
  intensity: 'hard',
  stressEstimateType: StressEstimateType.Uir,
  date: day('03-04'),
  recurrence: NO_REPEAT,
};
const addRun = (values: Partial<MiscActivityValues> = {}) =>
  here.scheduling.createPlannedActivityFromFormValues({ ...RUN, ...values });

/** The values of an edit form in which the rider has changed nothing. */
const formOf = (activity: PlannedActivity, { scheduling } = here) => ({
  date: activity.renderDate,
  timeOfDay: activity.timeOfDay,
  recurrence: scheduling.recurrenceOf(activity),
});

/**
 * Looks the activity up when it is called, so it edits what the calendar shows at that moment. The
 * given values come last and replace those of the untouched form. Tests that press a save twice
 * need the activity from before the first press and therefore keep it themselves.
 */
const edit = (on: string, values: Partial<MiscActivityValues>, selection?: UpdateSelection) =>
  here.scheduling.updateActivity(here.on(on), { ...formOf(here.on(on)), ...values }, selection);

it('every change of a workout shows at once, and on a second device after a synchronisation', async () => {
  // The second device stands in another time zone, so each comparison also checks that days do not
  // shift between the two.
  const there = await openCalendar(service.apiAddress, { timezone: 'America/Los_Angeles' });
  // The first device is read without a synchronisation, which shows that a change appears there at
  // once. The second has to synchronise to learn of it.
  const bothShow = async (...entries: string[]) => {
    expect(here.entries()).toEqual(entries);
    expect(await there.synchronised()).toEqual(entries);
  };
  const { scheduling } = here;
  const workout = (id: number, name: string) => ({ id, name, duration: durationOf(HOUR), tss: 60 });
  const workoutState = { inside: workout(20401, 'A'), outside: null, selection: 'inside' as const };
  const change = (on: string, values: object, selection?: UpdateSelection) =>
    scheduling.updateWorkout(here.on(on), { ...formOf(here.on(on)), workoutState, ...values }, selection);

  const timeOfDay = durationOf(7.5 * HOUR);
  await scheduling.scheduleWorkout({ date: day('03-01'), timeOfDay, recurrence: NO_REPEAT, workoutState });
  await bothShow('03-01 A');
  await change('03-01', { date: day('03-04') });
  await bothShow('03-04 A');
  // The activity itself becomes occurrence 0 of the new series, and the other five follow from the
  // rule.
  expect(await change('03-04', { recurrence: weekly(6) })).toMatchObject({ recurrenceIndex: 0 });
  await bothShow('03-04 A', '03-11 A', '03-18 A', '03-25 A', '04-01 A', '04-08 A');
  // The series carries its workout, although no screen has loaded that.
  expect(there.on('03-11').calendarRecurrence?.dataTemplate).toMatchObject({ Workout: { Id: 20401 } });
  // The occurrence of 03-11 leaves the series and lives on as a single activity on 03-12, while
  // 04-01 is taken out without a successor. The series itself keeps its other days.
  await change('03-11', { date: day('03-12') }, ThisOnly);
  await scheduling.deleteRecurrence(here.on('04-01'), ThisOnly);
  await bothShow('03-04 A', '03-12 A', '03-18 A', '03-25 A', '04-08 A');

  // The deleted occurrence stays away when the rest of the series moves.
  await change('03-18', { date: day('03-20') }, ThisAndFuture);
  // The rest of the series moves by two days: 03-25 becomes 03-27 and 04-08 becomes 04-10. The
  // deleted 04-01 would have become 04-03, which must not appear.
  await bothShow('03-04 A', '03-12 A', '03-20 A', '03-27 A', '04-10 A');
  // This divides the series once more, so 04-10 gets B as well while 03-20 keeps A. The activity
  // of 03-12 needs no selection, since it has already left its series.
  await scheduling.replaceWorkoutWithAlternate(here.on('03-27'), workout(20402, 'B'), ThisAndFuture);
  await scheduling.replaceWorkoutWithAlternate(here.on('03-12'), workout(20403, 'C'));
  await scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
  await bothShow('03-04 A ✓', '03-12 C', '03-20 A', '03-27 B', '04-10 B');
  // All five entries keep 7:30, also those that came out of a divided series or were given another
  // workout, and also on the device in the other zone.
  expect(there.all().map((each) => each.displayedTimeOfDay?.asHours())).toEqual([7.5, 7.5, 7.5, 7.5, 7.5]);
  // Marking an occurrence as done takes it out of the series, and the stress of its workout
  // becomes the actual value.
  expect(there.on('03-04')).toMatchObject({ actualStressEstimateValue: 60, isRecurring: false });
  // The alternate replaces the workout, but the activity still knows which one it was planned
  // with.
  expect(there.on('04-10')).toMatchObject({ workoutId: 20402, originalWorkoutId: 20401 });

  await scheduling.deletePlannedActivity(here.on('03-12'));
  await scheduling.deleteRecurrence(here.on('04-10'), ThisAndFuture);
  await bothShow('03-04 A ✓', '03-20 A', '03-27 B');
  // Adding and deleting are announced. The moves, the alternates and the mark for done leave no
  // banner.
  expect(here.banners).toEqual([
    'Workout Added Successfully',
    'Workout Deleted Successfully',
    'Recurrent Activity Deleted Successfully',
  ]);
});

// The count of 2 is lower than what has already passed: the edited occurrence has index 2, so 2 -
// 2 = 0 occurrences are left, which is raised to 1. "Long" therefore stays on 03-18 and nothing
// follows it.
it('an edit keeps what it does not touch, and cannot make a series endless or empty', async () => {
  await addRun({ durationHours: 25, distance: 42, discipline: CustomPlanDiscipline.Gravel, recurrence: weekly(4) });
  await edit('03-18', { name: 'Long', durationHours: 1, recurrence: weekly(2) }, ThisAndFuture);
  expect(here.entries()).toEqual(['03-04 Run', '03-11 Run', '03-18 Long']);
  expect(here.on('03-18')).toMatchObject({ distance: 42, stressEstimateValue: 7, discipline: 16 });
  // An hours field of 1 is what 25 hours leave beyond a whole day. Saving it must not cut the
  // activity down to one hour.
  expect(here.on('03-18').duration.asHours()).toBe(25);

  const ended = {
    recurType: RecurType.Daily,
    recurEndCriteria: EndCriteria.OnDate,
    recurEndDate: parseDay('2024-03-19'),
  };
  // The start moves to 03-22, beyond the end on 03-19. The new series then ends on its own first
  // day, so this one occurrence survives where a plain comparison of the dates would leave none.
  await edit('03-18', { date: day('03-22'), recurrence: ended }, ThisAndFuture);
  await edit('03-04', { recurrence: NO_REPEAT }, ThisAndFuture);
  // The first part has become a single activity and lost its 03-11, while the moved part is still
  // a series, though of one day.
  expect(here.all().map(({ isRecurring }) => isRecurring)).toEqual([false, true]);
  expect(await here.synchronised()).toEqual(['03-04 Run', '03-22 Long']);
});

it('two devices that take occurrences out of one series neither double nor revive any', async () => {
  await addRun({ recurrence: weekly(3) });
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  await here.scheduling.deleteRecurrence(here.on('03-18'), ThisOnly);
  // Both devices now take the same occurrence out of the series, one to rename it and the other to
  // mark it as done. The results have to meet in one activity that carries both changes. The
  // second device also still believes in 03-18, and its request must not bring that day back.
  await edit('03-04', { name: 'Jog' }, ThisOnly);
  await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
  expect(await here.synchronised()).toEqual(['03-04 Jog ✓', '03-11 Run']);
  expect(await there.synchronised()).toEqual(here.entries());
});

it('a device that has not heard of the end of a series cannot lengthen it', async () => {
  await addRun({ recurrence: weekly(5) });
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  // The old series now ends before 03-18, and a new one with "Jog" covers the three remaining
  // days.
  await edit('03-18', { name: 'Jog' }, ThisAndFuture);
  // This device still holds the series with all five days. If its version of the rule replaced the
  // one on the service, "Run" would reappear beside "Jog" on 03-18 and after. Only the removal of
  // 03-11 may take effect.
  await there.scheduling.deleteRecurrence(there.on('03-11'), ThisOnly);
  const left = ['03-04 Run', '03-18 Jog', '03-25 Jog', '04-01 Jog'];
  expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
});

/** An addition from one form, which may be pressed again. */
const form = () => {
  // The id is made once, when the form opens, and every press of its save sends the same one. That
  // is what lets a second press correct the first addition instead of adding another activity.
  const id = crypto.randomUUID();
  return (values: Partial<MiscActivityValues> = {}) =>
    here.scheduling.createPlannedActivityFromFormValues({ ...RUN, ...values }, id);
};
/** The service makes the change, and the device does not learn of it before `recover`. */
const loseAnswerTo = async (change: () => Promise<unknown>) => {
  // The caller sees a failure although the service has saved the change. The returned function
  // ends the fault, and tests call it before they try again.
  const recover = failAt(service, here.device, 1, 'loses its answer');
  await expect(change()).rejects.toThrow('Request failed');
  return recover;
};

// The columns are the rule of the first press, the values of the second and the calendar
// afterwards. The last two rows change the kind of entry between the presses: a single activity
// has to give way to a series, and a series to a single activity, without leaving the first one
// behind.
it.each([
  ['a corrected activity', NO_REPEAT, { name: 'Jog', date: day('03-05') }, ['03-05 Jog']],
  ['a longer series', weekly(2), { name: 'Jog', recurrence: weekly(3) }, ['03-04 Jog', '03-11 Jog', '03-18 Jog']],
  ['a series after a single activity', NO_REPEAT, { recurrence: weekly(2) }, ['03-04 Run', '03-11 Run']],
  ['a single activity after a series', weekly(2), { recurrence: NO_REPEAT }, ['03-04 Run']],
])('a form whose first answer was lost adds %s, and nothing else', async (_, recurrence, correction, after) => {
  const add = form();
  const recover = await loseAnswerTo(() => add({ recurrence }));
  await recover();
  await add(correction);
  // Read both before and after a synchronisation, since a leftover of the first press could be
  // hidden on the device and come back from the service.
  expect(here.entries()).toEqual(after);
  expect(await here.synchronised()).toEqual(after);
});

// With "is away", the service still has "Run" from the first attempt, and the third press has to
// replace it with "Jog". With "loses its answer", the service has "Jog" already, and the third
// press returns to "Run". That equals the first attempt, so it must not be taken for something
// that is saved already.
it.each([
  ['is away', 'Jog'],
  ['loses its answer', 'Run'],
] as const)('a form adds what it says last, when its first attempt arrived and the second %s', async (second, last) => {
  const add = form();
  for (const [name, failure] of [['Run', 'loses its answer'] as const, ['Jog', second] as const]) {
    const recover = failAt(service, here.device, 1, failure);
    await expect(add({ name })).rejects.toThrow();
    await recover();
  }
  await add({ name: last });
  expect(await here.synchronised()).toEqual([`03-04 ${last}`]);
});

// After the lost answer, a synchronisation brings the series and one of its days is deleted. The
// second press of the same save must recognise the series as its own and leave that day out. A new
// series of 03-04, 03-11 and 03-18 keeps the first and the last.
it.each<[string, () => () => Promise<unknown>, string[]]>([
  ['new', () => form().bind(null, { recurrence: weekly(3) }), ['03-04 Run', '03-18 Run']],
  [
    'divided',
    () => {
      // The occurrence and its values are taken when the form opens. The second press therefore
      // still names an occurrence of the undivided series, although the calendar shows the divided
      // one by then.
      const run = here.on('03-11');
      const values = { ...formOf(run), name: 'Jog' };
      return () => here.scheduling.updateActivity(run, values, ThisAndFuture);
    },
    ['03-04 Run', '03-11 Jog', '03-25 Jog'],
  ],
])('a %s series whose answer was lost is saved once, although a day has left it since', async (kind, open, left) => {
  if (kind === 'divided') await addRun({ recurrence: weekly(4) });
  // Opened once and saved twice, so that both presses share the id of the form or the occurrence
  // it began with.
  const save = open();
  const recover = await loseAnswerTo(save);
  await recover();
  await here.synchronised();
  await here.scheduling.deleteRecurrence(here.on(kind === 'new' ? '03-11' : '03-18'), ThisOnly);
  await save();
  expect(await here.synchronised()).toEqual(left);
});

it('an edit whose answer was lost can be taken back before a synchronisation has brought it', async () => {
  await addRun();
  const recover = await loseAnswerTo(() => edit('03-04', { name: 'Jog' }));
  await recover();
  // No synchronisation lies between the two edits, so the device may still hold "Run" from before.
  // Were this edit dropped because nothing seems to have changed, "Jog" would stay on the service.
  await edit('03-04', { name: 'Run' });
  expect(await here.synchronised()).toEqual(['03-04 Run']);
});

// The first attempt arrives without an answer, the other device marks the result as done, and then
// the second attempt follows with a new name. It may rename the activity but not undo the mark. In
// the row with a series, the finished activity keeps even its name "Run", and the series adds only
// 03-11.
it.each([
  ['adding it', null, () => form(), {}, ['03-04 Jog ✓']],
  ['adding a series in its place', null, () => form(), { recurrence: weekly(2) }, ['03-04 Run ✓', '03-11 Jog']],
  ['editing it', NO_REPEAT, () => (values: object) => edit('03-04', values), {}, ['03-04 Jog ✓']],
  [
    'taking it out of its series',
    weekly(1),
    () => (values: object) => edit('03-04', values, ThisOnly),
    {},
    ['03-04 Jog ✓'],
  ],
])('a second attempt at %s leaves it done on another device', async (_, recurrence, open, correction, left) => {
  // A row without a rule lets the form under test make the addition itself. The other rows need
  // something to edit first.
  if (recurrence) await addRun({ recurrence });
  const there = await openCalendar(service.apiAddress);
  const save = open();
  const recover = await loseAnswerTo(() => save({ description: 'Slowly' }));
  // The service has saved the first attempt, so this device gets to see the activity and can
  // finish it before the first device knows that its save went through.
  await there.synchronised();
  await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
  await recover();
  await save({ name: 'Jog', ...correction });
  expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
});

it('an activity that is done stays when it is made to repeat', async () => {
  await addRun({ description: 'Windy' });
  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
  const saved = await edit('03-04', { recurrence: weekly(3) });
  // The finished activity does not become an occurrence. It stands on its own on the first day,
  // and the series supplies 03-11 and 03-18. The description has become the note on the result
  // when the activity was marked as done.
  expect(saved).toMatchObject({ isManualComplete: true, actualNotes: 'Windy', isRecurring: false });
  expect(await here.synchronised()).toEqual(['03-04 Run ✓', '03-11 Run', '03-18 Run']);
  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), false);
  // Once the mark is removed, the same activity can be given a shorter rule, and the first day
  // must not be planned a second time beside it.
  await edit('03-04', { recurrence: weekly(2) });
  expect(await here.synchronised()).toEqual(['03-04 Run', '03-11 Run']);
});

it("a plan's workout stays in the plan when it is made to repeat, and still knows its rule after a restart", async () => {
  await addRun();
  const ofPlan = { customPlanId: crypto.randomUUID(), plannedActivityGroupId: crypto.randomUUID() };
  const { id } = here.on('03-04');
  // The ids of a plan and its group are written directly, because the form values have no field
  // for them.
  await here.device.container
    .get(CalendarSchedulingService)
    .addOrUpdatePlannedActivity({ ...here.on('03-04').toJS(), ...ofPlan });
  await edit('03-04', { recurrence: weekly(3) });
  expect(here.entries()).toEqual(['03-04 Run', '03-11 Run', '03-18 Run']);
  // Loads the calendar anew, so the rule in the next check cannot come from an object that was
  // still in memory.
  here = await calendarOf(await restart(here.device));
  await here.synchronised();
  expect(here.scheduling.recurrenceOf(here.on('03-04'))).toMatchObject(weekly(3));
  // Without a selection, a change of the name concerns this activity alone, and 03-11 and 03-18
  // stay "Run".
  await edit('03-04', { name: 'Jog' });
  expect(here.entries()).toEqual(['03-04 Jog', '03-11 Run', '03-18 Run']);
  // A changed rule does reach the series: it is planned again from the activity as it is now, so
  // 03-11 takes over the name "Jog".
  await edit('03-04', { recurrence: weekly(2) });
  expect(await here.synchronised()).toEqual(['03-04 Jog', '03-11 Jog']);
  expect(here.on('03-04')).toMatchObject({ id, ...ofPlan });
  // The occurrences are made from a template that holds neither plan nor group. The activity that
  // began the series keeps both, and its id.
  expect(here.on('03-11')).toMatchObject({ customPlanId: null, plannedActivityGroupId: null });
  await edit('03-04', { recurrence: NO_REPEAT });
  expect(await here.synchronised()).toEqual(['03-04 Jog']);
  expect(here.scheduling.recurrenceOf(here.on('03-04'))).toEqual(NO_REPEAT);
});

it('a new rule plans every day, also where occurrences have left the earlier series', async () => {
  await addRun();
  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
  // The series covers 03-04, 03-11, 03-18, 03-25 and 04-01. Its first day is the finished
  // activity. In the next two steps 03-11 moves to 03-12 and 03-18 is deleted, which leaves two
  // gaps.
  await edit('03-04', { recurrence: weekly(5) });
  await edit('03-11', { date: day('03-12') }, ThisOnly);
  await here.scheduling.deleteRecurrence(here.on('03-18'), ThisOnly);
  const left = ['03-04 Run ✓', '03-12 Run', '03-25 Run'];
  expect(await here.synchronised()).toEqual([...left, '04-01 Run']);
  // What was deleted or moved stays so while only the end of the series changes.
  await edit('03-04', { recurrence: weekly(4) });
  expect(await here.synchronised()).toEqual(left);

  // A daily rule has another rhythm, so the gaps of the weekly one mean nothing in it: it plans
  // 03-04, 03-05 and 03-06. The activity of 03-12 has been independent since it was moved and
  // remains.
  await edit('03-04', { recurrence: { ...weekly(3), recurType: RecurType.Daily } });
  expect(await here.synchronised()).toEqual(['03-04 Run ✓', '03-05 Run', '03-06 Run', '03-12 Run']);
  await edit('03-04', { recurrence: NO_REPEAT });
  expect(await here.synchronised()).toEqual(['03-04 Run ✓', '03-12 Run']);
  // The series was ended in between. The new weekly rule therefore starts without gaps and plans
  // 03-11 and 03-18 again, with 03-12 still beside them.
  await edit('03-04', { recurrence: weekly(3) });
  expect(await here.synchronised()).toEqual(['03-04 Run ✓', '03-11 Run', '03-12 Run', '03-18 Run']);
});

// The first device deletes the third entry, and the second, which does not know this, sets a new
// rule. For "from Thursday" the old days are 04, 07, 11, 14 and 18, and 11 is deleted. Four days
// from 07 are 07, 11, 14 and 18, so 07, 14 and 18 remain. "On Tuesdays" shifts the deleted 18 to
// 19, which is then lacking between 12 and 26.
it.each([
  ['daily', weekly(4), { recurrence: { ...weekly(4), recurType: RecurType.Daily } }, ['04', '05', '06', '07']],
  // Chosen weekdays do not move with the start, and other days do.
  [
    'from Thursday',
    onMondaysAndThursdays(5),
    { date: day('03-07'), recurrence: onMondaysAndThursdays(4) },
    ['07', '14', '18'],
  ],
  ['on Tuesdays', weekly(4), { date: day('03-05'), recurrence: weekly(5) }, ['05', '12', '26', '02']],
])(
  'a new rule, %s, plans the right days also on a device that has not heard of a deleted one',
  async (_, recurrence, rule, days) => {
    await addRun();
    await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
    await edit('03-04', { recurrence });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    // The third entry in order of days: 03-18 in the weekly rows and 03-11 in the one with two
    // weekdays.
    await here.scheduling.deleteRecurrence(here.all()[2]!, ThisOnly);
    await there.scheduling.updateActivity(there.on('03-04'), { ...formOf(there.on('03-04')), ...rule });
    await here.synchronised();
    expect(here.all().map(({ date }) => date.format('DD'))).toEqual(days);
  },
);

// The count stays 5 when the start moves from Monday to Thursday, so the days become 07, 11, 14,
// 18 and 21. The deleted 14 is matched by its day and not by its position, which would have
// removed another one.
it('a series on chosen weekdays misses none but a deleted one when its start moves from one to another', async () => {
  await addRun({ recurrence: onMondaysAndThursdays(5) });
  await here.scheduling.deleteRecurrence(here.on('03-14'), ThisOnly);
  await edit('03-04', { date: day('03-07') }, ThisAndFuture);
  expect(here.entries()).toEqual(['03-07 Run', '03-11 Run', '03-18 Run', '03-21 Run']);
});

// Seven days run from 03-04 to 03-25. By the time of the last edit 14 is deleted, 18 has moved to
// 19 and 21 is done. The new part starts on 12 with five occurrences: 12, 14, 18, 21 and 25. Three
// of those have left already, so it adds just 12 and 25 to the calendar.
it('a series on chosen weekdays moves one of its days, and those that have left it stay away', async () => {
  await addRun({ recurrence: onMondaysAndThursdays(7) });
  await here.scheduling.deleteRecurrence(here.on('03-14'), ThisOnly);
  await edit('03-18', { date: day('03-19') }, ThisOnly);
  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-21'), true);
  await edit('03-11', { date: day('03-12') }, ThisAndFuture);
  const left = ['03-04 Run', '03-07 Run', '03-12 Run', '03-19 Run', '03-21 Run ✓', '03-25 Run'];
  expect([here.entries(), await here.synchronised()]).toEqual([left, left]);
});

// The series covers 03-04 to 04-08. Moving 03-18 to 03-20 shifts the later days by two as well:
// 03-25, which was deleted, would be 03-27 and stays away, and 04-01 and 04-08 become 04-03 and
// 04-10. A single chosen weekday has to behave just like the plain weekly rule.
it.each([
  ['weekly', weekly(6)],
  ['on one chosen weekday', { ...onMondaysAndThursdays(6), recurCustomWeekdays: [IsoWeekday.Monday] }],
])('a series that repeats %s moves with all its later days, but for the deleted ones', async (_, recurrence) => {
  await addRun({ recurrence });
  await here.scheduling.deleteRecurrence(here.on('03-25'), ThisOnly);
  await edit('03-18', { date: day('03-20') }, ThisAndFuture);
  const later = ['03-20 Run', '04-03 Run', '04-10 Run'];
  expect(here.entries()).toEqual(['03-04 Run', '03-11 Run', ...later]);
  // This part ends on a day by now, which moves too.
  await edit('03-04', { date: day('03-12') }, ThisAndFuture);
  // The division has left the first part with an end on 03-17, the eve of 03-18. Its start moves
  // by eight days, one whole week and one day, and the end moves by the odd day alone, to 03-18.
  // So 03-12 remains the only day. Moving the end by all eight days would plan 03-19 as well.
  expect(await here.synchronised()).toEqual(['03-12 Run', ...later]);
});

it('a weekday that is chosen together with another date does not move to that date', async () => {
  await addRun({ recurrence: weekly(4) });
  const onMondays = { ...onMondaysAndThursdays(4), recurCustomWeekdays: [IsoWeekday.Monday] };
  // The rule changes from plain weekly to chosen Mondays in the same edit as the date. The weekday
  // then counts as the rider's choice: after 03-12 the series continues on the Mondays 03-18 and
  // 03-25, and not on the Tuesdays 03-19 and 03-26.
  await edit('03-11', { date: day('03-12'), recurrence: onMondays }, ThisAndFuture);
  expect(here.entries()).toEqual(['03-04 Run', '03-12 Run', '03-18 Run', '03-25 Run']);
});

// The start on Monday 03-04 is an occurrence although the rule names Tuesday, so the days are 04,
// 05, 12, 19 and 26. Moving 12 to 13 turns the rule to Wednesday, with 13, 20 and 27. The deleted
// 19 corresponds to 20, which must stay away.
it('a series that starts beside its one chosen weekday moves without its deleted days too', async () => {
  await addRun({ recurrence: { ...onMondaysAndThursdays(5), recurCustomWeekdays: [IsoWeekday.Tuesday] } });
  await here.scheduling.deleteRecurrence(here.on('03-19'), ThisOnly);
  await edit('03-12', { date: day('03-13') }, ThisAndFuture);
  expect(here.entries()).toEqual(['03-04 Run', '03-05 Run', '03-13 Run', '03-27 Run']);
});

it('a device that has not heard of a changed series plans no day twice', async () => {
  await addRun({ recurrence: weekly(4) });
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  const jogThere = (on: string, selection: UpdateSelection) =>
    there.scheduling.updateActivity(there.on(on), { ...formOf(there.on(on)), name: 'Jog' }, selection);

  await edit('03-11', { name: 'Swim' }, ThisOnly);
  // For this device 03-11 still belongs to the series, while on the service it is a single "Swim".
  // The day must end up with one entry, and the later edit, which covers this and all future days,
  // decides its name.
  await jogThere('03-11', ThisAndFuture);
  const oneEach = ['03-04 Run', '03-11 Jog', '03-18 Jog', '03-25 Jog'];
  expect(await here.synchronised()).toEqual(oneEach);

  await edit('03-18', { name: 'Walk' }, ThisAndFuture);
  // The day 03-25 now belongs to the series "Walk", which this device has not heard of. The change
  // is refused, because taking the day out of the old series would put "Jog" beside "Walk".
  await expect(jogThere('03-25', ThisOnly)).rejects.toThrow('Request failed');
  expect(await there.synchronised()).toEqual([...oneEach.slice(0, 2), '03-18 Walk', '03-25 Walk']);

  await edit('03-18', { name: 'Swim' }, ThisOnly);
  // The daily rule of two days means 03-18 and 03-19. The first device has taken 03-18 out as
  // "Swim" in the meantime, so the new series must leave that day alone and add 03-19 only.
  const form = { ...formOf(there.on('03-18')), recurrence: { ...weekly(2), recurType: RecurType.Daily } };
  await there.scheduling.updateActivity(there.on('03-18'), form, ThisAndFuture);
  expect(await here.synchronised()).toEqual([...oneEach.slice(0, 2), '03-18 Swim', '03-19 Walk']);
});

describe('a device that has not heard of a change of a series', () => {
  const DAILY = { recurrence: { ...weekly(4), recurType: RecurType.Daily } };
  // Returns a function that takes the calendar, because the rows are written before a test opens
  // the second device.
  const deleting = (on: string, selection: UpdateSelection) => (there: TestCalendar) =>
    there.scheduling.deleteRecurrence(there.on(on), selection);
  const renaming = (there: TestCalendar) =>
    there.scheduling.updateActivity(there.on('03-11'), { ...formOf(there.on('03-11')), name: 'Jog' }, ThisAndFuture);

  // The columns are the day, values and selection of the change on the first device, then the
  // attempt on the second, then the days left beside the finished first one. Null means that the
  // attempt is refused and the first device's change stands. A deletion still reaches a day that
  // was moved by itself, but not one whose series was replaced.
  it.each([
    [
      'deletes a day that was moved',
      '03-11',
      { date: day('03-12') },
      ThisOnly,
      deleting('03-11', ThisOnly),
      ['18', '25'],
    ],
    [
      'deletes no day of a series that was moved',
      '03-18',
      { date: day('03-19') },
      ThisAndFuture,
      deleting('03-18', ThisOnly),
      null,
    ],
    [
      'deletes no series of which a part was moved',
      '03-18',
      { date: day('03-19') },
      ThisAndFuture,
      deleting('03-11', ThisAndFuture),
      null,
    ],
    ['deletes no day of a series with a new rhythm', '03-04', DAILY, ThisOnly, deleting('03-18', ThisOnly), null],
    ['plans no day twice', '03-18', { name: 'Swim' }, ThisAndFuture, renaming, null],
  ])('%s', async (_, on, change, selection, attempt, days) => {
    // The finished activity on 03-04 carries the rule without being an occurrence. That is what
    // allows the row with the daily rule to change the series from there with `ThisOnly`.
    await addRun();
    await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
    await edit('03-04', { recurrence: weekly(4) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    await edit(on, change, selection);
    // Taken before the attempt, as the state that both devices must return to when it is refused.
    const changed = here.entries();
    await (days ? attempt(there) : expect(attempt(there)).rejects.toThrow('Request failed'));
    const left = days ? ['03-04 Run ✓', ...days.map((each) => `03-${each} Run`)] : changed;
    expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
  });

  // On the service, 03-11 begins the series "Swim", which in turn ends before "Walk" on 03-18. The
  // second device wants to begin a series on 03-11 as well. It has to be refused even though the
  // one that stands there has an end of its own by now.
  it('plans no day twice where the other device has begun a series on the same day, and ended that too', async () => {
    await addRun({ recurrence: weekly(4) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    await edit('03-11', { name: 'Swim' }, ThisAndFuture);
    await edit('03-18', { name: 'Walk' }, ThisAndFuture);
    await expect(renaming(there)).rejects.toThrow('Request failed');
    const left = ['03-04 Run', '03-11 Swim', '03-18 Walk', '03-25 Walk'];
    expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
  });

  it('can repeat a refused change after a synchronisation, from the same form', async () => {
    await addRun({ recurrence: weekly(4) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    await here.scheduling.deleteRecurrence(here.on('03-18'), ThisAndFuture);
    // The activity is found once and used for both attempts, like a form that stays open. The
    // untouched values are read from it at each attempt, so the second one carries the shortened
    // rule and does not bring 03-18 and 03-25 back.
    const found = there.on('03-04');
    const rename = () =>
      there.scheduling.updateActivity(found, { ...formOf(found, there), name: 'Jog' }, ThisAndFuture);
    await expect(rename()).rejects.toThrow('Request failed');
    await there.synchronised();
    await rename();
    expect(await here.synchronised()).toEqual(['03-04 Jog', '03-11 Jog']);
  });

  it('deletes no day that a new series has taken over, also from a panel that was open during the synchronisation', async () => {
    await addRun({ recurrence: weekly(4) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    // Kept from before the synchronisation, so it still refers to the old series. The device
    // itself knows the new one by the time of the deletion, but this object does not, and the
    // request has to be refused because of what it refers to.
    const shown = there.on('03-18');
    await edit('03-11', { name: 'Swim' }, ThisAndFuture);
    await there.synchronised();
    await expect(there.scheduling.deleteRecurrence(shown, ThisOnly)).rejects.toThrow('Request failed');
    expect(await here.synchronised()).toEqual(['03-04 Run', '03-11 Swim', '03-18 Swim', '03-25 Swim']);
  });

  it('shows the days that a new series has taken over once it learns of the end of the old one', async () => {
    await addRun({ recurrence: weekly(4) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    await edit('03-18', { name: 'Swim' }, ThisAndFuture);
    // This change concerns another day, but its answer tells the device that the series ends
    // earlier. The check below reads its entries without a synchronisation, so 03-18 and 03-25
    // must neither be empty nor still show "Run".
    await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
    const left = ['03-04 Run ✓', '03-11 Run', '03-18 Swim', '03-25 Swim'];
    expect([there.entries(), await here.synchronised()]).toEqual([left, left]);
  });

  it('leaves a day that was done', async () => {
    await addRun({ recurrence: weekly(3) });
    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    await here.scheduling.updatePlannedActivityIsComplete(here.on('03-11'), true);
    // The device means to delete 03-11 and all that follows. The first device has finished 03-11
    // in the meantime, so that day stays as an activity of its own, and only 03-18 goes.
    await there.scheduling.deleteRecurrence(there.on('03-11'), ThisAndFuture);
    const left = ['03-04 Run', '03-11 Run ✓'];
    expect([there.entries(), await here.synchronised()]).toEqual([left, left]);
  });
});

it('an activity that is made to repeat stays done where another device has marked it so', async () => {
  const there = await openCalendar(service.apiAddress);
  await addRun();
  await there.synchronised();
  await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
  // The first device does not know of the mark when it makes the activity repeat. The answer to
  // its change must bring it, since its entries are read without a synchronisation.
  await edit('03-04', { recurrence: weekly(3) });
  const left = ['03-04 Run ✓', '03-11 Run', '03-18 Run'];
  expect([here.entries(), await there.synchronised()]).toEqual([left, left]);
});

it('an activity is deleted also on a device that does not know yet that it repeats', async () => {
  const there = await openCalendar(service.apiAddress);
  await addRun();
  await there.synchronised();
  await edit('03-04', { recurrence: weekly(3) });
  // For this device it is a single activity, so it asks for the deletion of that one alone. On the
  // service the activity is the first day of a series, which must lose 03-04 and keep the other
  // days.
  await there.scheduling.deletePlannedActivity(there.on('03-04'));
  const left = ['03-11 Run', '03-18 Run'];
  expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
});

it('an activity that is done on a device which does not know yet that it repeats is not planned again', async () => {
  const there = await openCalendar(service.apiAddress);
  await addRun();
  await there.synchronised();
  await edit('03-04', { recurrence: weekly(3) });
  // The mark arrives for an activity that has become part of a series. It must take effect on
  // 03-04 without a second, unfinished "Run" on the same day.
  await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
  const left = ['03-04 Run ✓', '03-11 Run', '03-18 Run'];
  expect([await here.synchronised(), await there.synchronised()]).toEqual([left, left]);
});

it('two devices that change different things of one activity keep both changes', async () => {
  const there = await openCalendar(service.apiAddress);
  await addRun();
  await there.synchronised();
  await edit('03-04', { description: 'Slowly', durationHours: 2 });
  // The second device has not synchronised since the edit. Its own change must not send the old
  // notes and duration along, and its answer already shows what the first device has saved.
  await there.scheduling.updatePlannedActivityIsComplete(there.on('03-04'), true);
  expect(there.on('03-04')).toMatchObject({ notes: 'Slowly', isManualComplete: true });
  expect(there.on('03-04').duration.asHours()).toBe(2);
});

it('a race that is edited keeps what another device has done to it and to its stages', async () => {
  // The stage is named after its day, so an entry such as "06-13 06-12" shows that a stage has
  // been moved.
  const stage = (on: string): PlanEventStage => {
    const effort = { duration: durationOf(HOUR), tss: 0, description: '' };
    return { id: crypto.randomUUID(), type: ActivityType.Cycling, name: on, date: day(on), ...effort };
  };
  const { StageRace: type, Gravel: targetDiscipline } = CustomPlanDiscipline;
  const stages = ['06-10', '06-11', '06-12'].map(stage);
  const race: PlanEvent = {
    id: crypto.randomUUID(),
    name: 'Tour',
    race: RacePriority.A,
    type,
    targetDiscipline,
    stages,
  };
  const there = await openCalendar(service.apiAddress);
  await here.scheduling.createEvent(race);
  await there.synchronised();

  // The stages are changed one by one in the calendar: the first is done, the second deleted, the
  // third moved and a fourth added. The form values used below still list the original three,
  // which must not undo any of this.
  await here.scheduling.updatePlannedActivityIsComplete(here.on('06-10'), true);
  await here.scheduling.deletePlannedActivity(here.on('06-11'));
  await edit('06-12', { date: day('06-13') });
  const added = { ...here.on('06-13').toJS(), id: crypto.randomUUID(), name: 'New', date: parseDay('2024-06-14') };
  await here.device.container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(added);

  const values = { ...race, eventId: race.id };
  await here.scheduling.updateStageEvent(race.id, () => ({ ...values, name: 'Giro', race: RacePriority.B }));

  // The second device adds a description and otherwise repeats the name and priority from its own
  // annotation. It has not synchronised since the race was renamed, and the result must still be
  // "Giro" with priority B.
  await there.scheduling.updateStageEvent(race.id, () => {
    const { name, racePriority } = there.annotations.entityList[0]!.stageEventData!;
    return { ...values, name, race: racePriority, description: 'Hot' };
  });
  const left = ['06-10 06-10 ✓', '06-13 06-12', '06-14 New'];
  expect([there.entries(), await here.synchronised()]).toEqual([left, left]);
  // The new priority reaches every stage that is left, including the one that was added outside
  // the form.
  expect(here.all().map(({ racePriority }) => racePriority)).toEqual(left.map(() => RacePriority.B));
  expect(here.annotations.entityList).toMatchObject([{ title: 'Giro', text: 'Hot' }]);
});

it('offline, nothing is sent and the caller is told', async () => {
  here.device.network.setConnected(false);
  // The caller can tell the refusal by the null. The rider gets one notice, and neither an entry
  // nor a banner for success appears.
  expect(await addRun()).toBeNull();
  expect([here.entries(), here.banners, here.device.notices.length]).toEqual([[], [], 1]);
});

it('a day is red for as long as the training that makes it so is planned', async () => {
  const { container } = here.device;
  const colors = container.get(DaylampService);
  // `add` changes the day it is called on, so each of the two starts from its own `todayOf`.
  const [tomorrow, dayAfter] = [1, 2].map((days) => todayOf(container.get(MemberService)).add(days, 'days'));
  expect((await colors.fetchDayStatus(dayAfter!))?.color).toBe(DayColor.Green);
  await addRun({ date: tomorrow, durationHours: 10 });
  // The colour follows the calendar a little later and not within the save, so the test waits for
  // it. Ten hours tomorrow turn the day after red, and their deletion turns it green again.
  await vi.waitFor(() => expect(colors.getDayStatus(dayAfter!)?.color).toBe(DayColor.Red));
  await here.scheduling.deletePlannedActivity(here.all()[0]!);
  await vi.waitFor(() => expect(colors.getDayStatus(dayAfter!)?.color).toBe(DayColor.Green));
});

describe('when the web service fails', () => {
  const BEFORE = ['03-01 Swim', '03-04 Run', '03-11 Run', '03-18 Run'];
  const [SWIM, ...RUNS] = BEFORE as [string, ...string[]];
  const adding = (values: Partial<MiscActivityValues>) => () => {
    const add = form();
    return () => add(values);
  };
  // The activity is taken when the form opens and stays the same for both presses, even if the
  // calendar has replaced it by then.
  const editing = (on: string, values: Partial<MiscActivityValues>, selection?: UpdateSelection) => () => {
    const activity = here.on(on);
    return () => here.scheduling.updateActivity(activity, { ...formOf(activity), ...values }, selection);
  };
  // The selection is compared with undefined because a member of an enumeration may be 0, which a
  // plain truth test would take for no selection.
  const deleting = (on: string, selection?: UpdateSelection) => () => {
    const activity = here.on(on);
    const { scheduling } = here;
    return () =>
      selection === undefined
        ? scheduling.deletePlannedActivity(activity)
        : scheduling.deleteRecurrence(activity, selection);
  };

  /** Each opens a form, whose save may be pressed again. */
  const CHANGES: [name: string, open: () => () => Promise<unknown>, after: string[]][] = [
    ['adding', adding({ date: day('03-20') }), [...BEFORE, '03-20 Run']],
    ['adding a series', adding({ date: day('03-20'), recurrence: weekly(1) }), [...BEFORE, '03-20 Run']],
    ['moving', editing('03-01', { date: day('03-02') }), ['03-02 Swim', ...RUNS]],
    [
      'repeating',
      editing('03-01', { recurrence: { ...weekly(2), recurEndDate: parseDay('2024-03-01') } }),
      [...BEFORE, '03-08 Swim'].toSorted(),
    ],
    ['this only', editing('03-11', { name: 'Jog' }, ThisOnly), BEFORE.with(2, '03-11 Jog')],
    [
      'this and future',
      editing('03-11', { name: 'Jog' }, ThisAndFuture),
      [SWIM, '03-04 Run', '03-11 Jog', '03-18 Jog'],
    ],
    ['ending the repetition', editing('03-11', { recurrence: NO_REPEAT }, ThisAndFuture), BEFORE.slice(0, 3)],
    ['deleting', deleting('03-01'), RUNS],
    ['deleting this and future', deleting('03-11', ThisAndFuture), BEFORE.slice(0, 2)],
  ];
  // Combines every change with every kind of failure. In the row "repeating", the form holds an
  // end day of 03-01 beside a count of 2. The criterion is the count, so the day is ignored and
  // 03-08 is planned. "Ending the repetition" on 03-11 keeps that day and drops 03-18.
  const cases = CHANGES.flatMap(([name, open, after]) => FAILURES.map((failure) => ({ name, failure, open, after })));

  // Runs after the outer preparation, which has opened the device. It sets up the calendar that
  // `BEFORE` describes.
  beforeEach(async () => {
    await addRun({ name: 'Swim', date: day('03-01') });
    await addRun({ recurrence: weekly(3) });
  });

  it.each(cases)('$name: it $failure', async ({ failure, open, after }) => {
    const save = open();
    const recover = failAt(service, here.device, 1, failure);
    await expect(save()).rejects.toThrow('Request failed');
    // A failed save leaves the calendar as it was, whatever the service has done with it.
    expect(here.entries()).toEqual(BEFORE);

    await recover();
    // Only with a lost answer has the service made the change, and a synchronisation then brings
    // it. After the other failures the old state is still there. In both cases the second press
    // must lead to the same result.
    expect(await here.synchronised()).toEqual(failure === 'loses its answer' ? after : BEFORE);
    await save();
    expect(here.entries()).toEqual(after);
    expect(await here.synchronised()).toEqual(after);
  });

  it.each(CHANGES)('%s succeeds although the first answer is lost', async (_, open, after) => {
    const save = open();
    failAt(service, here.device, 1, 'loses one answer');
    // One lost answer does not reach the rider as an error. The save has to find out that its
    // change arrived, or repeat it without doubling it.
    expect(await save()).not.toBeNull();
    expect(here.entries()).toEqual(after);
    expect(await here.synchronised()).toEqual(after);
  });

  it.each(CHANGES)('%s works with a web service that takes a request for each part', async (_, open, after) => {
    // A service that answers 404 here does not know the request that saves a series as a whole.
    // The same changes then have to go through separate requests and end in the same calendar.
    service.faults.set('PUT v1/calendarscheduling/series', { status: 404 });
    await open()();
    expect(here.entries()).toEqual(after);
    expect(await here.synchronised()).toEqual(after);
  });

  it('a day of a series can be deleted there too, though it never was an activity of its own', async () => {
    service.faults.set('PUT v1/calendarscheduling/series', { status: 404 });
    service.faults.set('DELETE v3/plannedactivities', { status: 404 });
    // An occurrence that follows from the rule has no row that could be deleted, so the 404 for
    // its deletion is no failure. Its day has to leave the series all the same.
    await deleting('03-11', ThisOnly)()();
    expect(here.entries()).toEqual(BEFORE.toSpliced(2, 1));
    expect(await here.synchronised()).toEqual(BEFORE.toSpliced(2, 1));
  });
});

// The columns are the member's zone, the device's zone, the first day and the three expected days.
// In each row the member's clock changes on the second of them: 2024-09-29 in Auckland, 2024-03-31
// in Berlin and 2024-03-10 in Los Angeles.
it.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-09-28', ['09-28', '09-29', '09-30']],
  ['Europe/Berlin', 'Pacific/Auckland', '2024-03-30', ['03-30', '03-31', '04-01']],
  ['America/Los_Angeles', 'Europe/Berlin', '2024-03-09', ['03-09', '03-10', '03-11']],
])(
  'a member in %s keeps the days on a device in %s, across the change to summer time',
  async (zone, timezone, start, days) => {
    // Set before the calendar is opened, so that the device starts in its own zone, which differs
    // from the member's.
    vi.stubEnv('TZ', timezone);
    service.accounts.update(robin.member.Id, { TzdbIdentifier: zone });
    here = await openCalendar(service.apiAddress, { timezone });
    const [first, second, third] = days as [string, string, string];
    const shown = () => here.all().map(({ renderDate }) => renderDate.format('MM-DD HH:mm z'));
    // The zone's abbreviation is part of the text, so the offset is checked along with the day. In
    // Berlin the midnight of 03-31 is still CET, because the clock changes later that night, and
    // that of 04-01 is CEST.
    const midnights = (...ids: string[]) => ids.map((id) => moment.tz(`2024-${id}`, zone).format('MM-DD HH:mm z'));

    // The calendar gives the time on the member's clock.
    const recurEndDate = parseDay(`2024-${third}`);
    const recurrence = { recurType: RecurType.Daily, recurEndCriteria: EndCriteria.OnDate, recurEndDate };
    // At 23:30 on the member's clock, a device further east is already on the next day. The entry
    // must still fall on the member's day and be shown at its midnight.
    await addRun({ date: moment.tz(`${start}T23:30`, zone), recurrence });
    expect(shown()).toEqual(midnights(first, second, third));
    const alternate = { id: 20401, name: 'A', duration: durationOf(HOUR), tss: 60 };
    // Dividing the series, deleting its end and finishing a day each work with days of the series,
    // and each could slip by one around the change of the clock.
    await here.scheduling.replaceWorkoutWithAlternate(here.on(second), alternate, ThisAndFuture);
    expect(here.entries()).toEqual([`${first} Run`, `${second} A`, `${third} A`]);
    await here.scheduling.deleteRecurrence(here.on(third), ThisAndFuture);
    await here.scheduling.updatePlannedActivityIsComplete(here.on(second), true);
    expect(await here.synchronised()).toEqual([`${first} Run`, `${second} A ✓`]);
    expect(shown()).toEqual(midnights(first, second));
  },
);

describe('events', () => {
  // A custom intensity goes with a typed TSS, so these stages are stored with 120 and no level
  // unless a test overrides that.
  const stage = (name: string, values: Partial<PlanEventStage> = {}): PlanEventStage => ({
    id: crypto.randomUUID(),
    type: ActivityType.Cycling,
    name,
    duration: durationOf(2 * HOUR),
    intensity: 'custom',
    tss: 120,
    description: 'Climbs',
    ...values,
  });
  const race = (values: Partial<PlanEvent>): PlanEvent => ({
    id: crypto.randomUUID(),
    name: 'Tour',
    type: CustomPlanDiscipline.StageRace,
    race: RacePriority.A,
    targetDiscipline: CustomPlanDiscipline.Gravel,
    stages: [],
    ...values,
  });
  const marks = ({ annotations } = here) =>
    annotations.entityList.map(({ title, date, endDate }) => `${title} ${dayIdOf(date)} ${dayIdOf(endDate)}`);

  it('a stage race has an annotation that follows its stages, and is deleted as a whole', async () => {
    // The stages are given out of order. The annotation must still run from the earliest day,
    // 06-10, to the latest, 06-13.
    const stages = [
      stage('S2', { date: day('06-12') }),
      stage('S1', { date: day('06-10') }),
      stage('S3', { date: day('06-13') }),
    ];
    const tour = race({ stages });
    await here.scheduling.createEvent(tour);
    expect([here.entries(), marks()]).toEqual([['06-10 S1', '06-12 S2', '06-13 S3'], ['Tour 2024-06-10 2024-06-13']]);
    expect(here.annotations.entityList[0]?.stageEventData).toMatchObject({ isTri: false, targetDiscipline: 16 });

    here.device.client.resetCache();
    await here.scheduling.deletePlannedActivity(here.on('06-10'));
    expect(marks()).toEqual(['Tour 2024-06-12 2024-06-13']);
    // Passes S2 alone, the first in the list. A stage that the update no longer contains is
    // removed, so S3 goes and the annotation shrinks to one day.
    await here.scheduling.createOrUpdateStageOrTriathlon({ ...tour, stages: stages.slice(0, 1) }, 'update');
    expect(here.entries()).toEqual(['06-12 S2']);
    const there = await openCalendar(service.apiAddress);
    expect([await there.synchronised(), marks(there)]).toEqual([['06-12 S2'], ['Tour 2024-06-12 2024-06-12']]);

    // The id of the event is the id of the group to which its stages belong, so this one request
    // removes the stages and the annotation on both devices.
    await here.device.container.get(CalendarSchedulingService).deletePlannedGroupActivity(tour.id);
    expect([here.entries(), marks(), await there.synchronised(), marks(there)]).toEqual([[], [], [], []]);
  });

  it('a stage race follows the deletion of its first stage although the answer was lost', async () => {
    const stages = [stage('S1', { date: day('06-10') }), stage('S2', { date: day('06-12') })];
    await here.scheduling.createEvent(race({ stages }));
    await here.synchronised();
    failAt(service, here.device, 1, 'loses one answer');
    await here.scheduling.deletePlannedActivity(here.on('06-10'));
    // The annotation follows the deletion on its own, after the call has returned, so the test
    // waits for it.
    await vi.waitFor(() => expect(marks()).toEqual(['Tour 2024-06-12 2024-06-12']), 10_000);
  });

  it('moving a triathlon moves its legs, which keep everything else', async () => {
    const stages = [stage('', { type: ActivityType.Swimming, intensity: 'hard' }), stage('')];
    const triathlon = race({ name: 'Tri', type: CustomPlanDiscipline.OlympicTriathlon, date: day('07-06'), stages });
    await here.scheduling.createEvent(triathlon);
    await here.scheduling.updatePlannedActivityIsComplete(here.on('07-06'), true);
    // The form still holds the legs as they were planned. The move must carry over the mark for
    // done and the two kinds of effort: level 7 for the swim and a TSS of 120 for the ride.
    const values = { ...triathlon, eventId: triathlon.id, date: day('07-07') };
    await here.scheduling.updateStageEvent(triathlon.id, () => values);
    expect(here.entries()).toEqual(['07-07 Tri ✓', '07-07 Tri']);
    expect(here.all()).toMatchObject([
      { notes: 'Climbs', stressEstimateType: StressEstimateType.Uir, actualStressEstimateValue: 7 },
      { notes: 'Climbs', stressEstimateType: StressEstimateType.Tss, stressEstimateValue: 120 },
    ]);
  });

  // Saving under the same type keeps the legs with their 1500 metres and 120 minutes, although the
  // form gives an intensity for the whole race. A new type replaces distance and duration, as
  // those of the old one no longer fit: the swim becomes 1931 metres and the ride 90,500.
  it('a triathlon that becomes one of another type gets the legs of that', async () => {
    const stages = [ActivityType.Swimming, ActivityType.Cycling].map((type) => stage('', { type, distance: 1500 }));
    const triathlon = race({ type: CustomPlanDiscipline.OlympicTriathlon, date: day('07-06'), stages });
    await here.scheduling.createEvent(triathlon);
    const values = { ...triathlon, eventId: triathlon.id, intensity: 'moderate' } as const;
    const edit = async (type: CustomPlanDiscipline) => {
      await here.scheduling.updateStageEvent(triathlon.id, () => ({ ...values, type }));
      return here.all().map(({ distance, duration }) => [distance, Math.round(duration.asMinutes())]);
    };
    const own = Math.round(stages[0]!.duration!.asMinutes());
    expect(await edit(CustomPlanDiscipline.OlympicTriathlon)).toEqual([
      [1500, own],
      [1500, own],
    ]);
    expect(await edit(CustomPlanDiscipline.HalfDistanceTriathlon)).toEqual([
      [1931, 39],
      [90_500, 211],
    ]);
  });

  it('a saved race counts as saved when what follows it fails', async () => {
    // The race is saved, but the requests for its annotation and its activities fail. The caller
    // must not be told of a failure, or the rider would add the race again. The next
    // synchronisation brings both.
    service.faults.set('v4/annotations', { status: 500 });
    service.faults.set('v3/plannedactivities', { status: 500 });
    expect(await here.scheduling.createEvent(race({ stages: [stage('S1', { date: day('06-10') })] }))).not.toBeNull();
    service.faults.clear();
    expect([await here.synchronised(), marks().length]).toEqual([['06-10 S1'], 1]);
  });

  it('a single event is edited without losing its days', async () => {
    const event = race({ type: CustomPlanDiscipline.GranFondo, date: day('08-01'), intensity: 'all-out' });
    await here.scheduling.createEvent(event);
    // The 30 hours exceed a day, and none of them may be lost on the way through the form. The
    // intensity "all-out" is stored as 10.
    const values = { ...event, eventId: event.id, date: day('08-02'), duration: durationOf(30 * HOUR) };
    const saved = await here.scheduling.updateNonStageEvent(here.on('08-01'), values);
    expect([here.entries(), saved?.duration.asHours(), saved?.stressEstimateValue]).toEqual([['08-02 Tour'], 30, 10]);
    expect(here.banners).toEqual(['Event Added Successfully']);
  });
});

// The two rows correct the plan of a finished activity through different forms. The numbers are
// the level that counts afterwards: the race form sets "all-out", 10, and a new note, while the
// open ride keeps level 7 and the note "Flat".
it.each<[string, (done: PlannedActivity, duration: Duration) => Promise<unknown>, number, string]>([
  [
    'race',
    (done, duration) => {
      const { id: eventId, name, date } = done;
      const values = { eventId, name, date, race: RacePriority.B, targetDiscipline: CustomPlanDiscipline.Gravel };
      const corrected = { ...values, duration, intensity: 'all-out', description: 'Hilly' } as const;
      return here.scheduling.updateNonStageEvent(done, corrected);
    },
    10,
    'Hilly',
  ],
  [
    'open ride',
    (done, plannedActivityDuration) => {
      const workoutState = { inside: null, outside: null, selection: 'group' as const };
      return here.scheduling.updateWorkout(done, { ...formOf(done), workoutState, plannedActivityDuration });
    },
    7,
    'Flat',
  ],
])('a completed %s shows what is corrected, on both devices, and keeps any other result', async (...example) => {
  const [, correct, level, notes] = example;
  const there = await openCalendar(service.apiAddress);
  await addRun({ activityType: ActivityType.Cycling, description: 'Flat' });
  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
  const shown = ({ on }: TestCalendar) => {
    const { displayDuration, tss, actualNotes } = on('03-04');
    return [displayDuration.asHours(), tss, actualNotes];
  };
  // The activity was finished with its planned hour as the result. As long as the result merely
  // repeats the plan, a corrected plan corrects the result too, so the calendar shows 2 hours and
  // the stress for them.
  await correct(here.on('03-04'), durationOf(2 * HOUR));
  await there.synchronised();
  const result = [2, estimateTss(level, durationOf(2 * HOUR)), notes];
  expect([shown(here), shown(there)]).toEqual([result, result]);

  // Now the rider enters a result of 3 hours. It differs from the plan, so the next correction of
  // the plan must leave it as it is.
  await edit('03-04', { actualDurationHours: 3 });
  await correct(here.on('03-04'), durationOf(2 * HOUR));
  expect(shown(here)[0]).toBe(3);

  // With a recorded ride attached, the result belongs to that ride. The planned duration changes
  // to 4 hours and the actual one stays at 3.
  const matched = { ...here.on('03-04').toJS(), workoutRecordId: crypto.randomUUID() };
  await here.device.container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(matched);
  await correct(here.on('03-04'), durationOf(4 * HOUR));
  expect([here.on('03-04').duration.asHours(), here.on('03-04').actualDuration?.asHours()]).toEqual([4, 3]);
});

it('the stress of a completed open ride follows its length, and the goal stays', async () => {
  const workout = (await here.device.container.get(IWorkoutServiceType).get(20401))!;
  // Takes the length as a share of the workout's own, so the expected stress is the same share of
  // its TSS.
  const correct = (shareOfLength: number, selection: 'group' | 'inside' = 'group') =>
    here.scheduling.updateWorkout(here.on('03-04'), {
      ...formOf(here.on('03-04')),
      workoutState: { inside: selection === 'inside' ? workout : null, outside: null, selection },
      openType: selection === 'group' ? OpenType.GroupRide : OpenType.None,
      plannedActivityDuration: durationOf(shareOfLength * workout.duration.asMilliseconds()),
    });
  const workoutState = { inside: workout, outside: null, selection: 'inside' as const };
  await here.scheduling.scheduleWorkout({ date: day('03-04'), recurrence: NO_REPEAT, workoutState });
  // Before the ride is done, twice the length does not change the goal.
  await correct(2);
  expect(here.on('03-04').tss).toBe(workout.tss);

  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-04'), true);
  const week = () => sumWeek({ plannedActivities: [here.on('03-04')], workoutRecords: [], activities: [] });
  // The lengths go up, down and up again. The stress must be worked out from the goal each time:
  // if it built on the previous result, the second 3 would differ from the first.
  for (const share of [0.01, 3, 1, 3]) {
    await correct(share);
    expect(week()).toMatchObject({ actualTss: Math.round(share * workout.tss), plannedTss: workout.tss });
  }
  // Back to the workout itself, the result takes the workout's TSS and length, and nothing remains
  // of the share of 3.
  await correct(1, 'inside');
  expect(week()).toMatchObject({ actualTss: workout.tss, actualHours: workout.duration });
});

it('an annotation takes edits in quick succession', async () => {
  const calendar = here.device.container.get(CalendarSchedulingService);
  const note = new Annotation({ memberId: robin.member.Id, duration: durationOf(24 * HOUR) });
  // Each edit starts from the same original note and not from the previous answer. The later ones
  // must count as newer all the same, and not be rejected or add a second annotation.
  for (const title of ['a', 'b', 'c']) await calendar.addOrUpdateAnnotation({ ...note.toJS(), title });
  expect(here.annotations.entityList).toMatchObject([{ title: 'c' }]);
  await calendar.deleteAnnotation(note.id);
  expect(here.annotations.entityList).toEqual([]);
});

it('a later edit holds although an earlier one of the same entry is slow to arrive', async () => {
  const workoutState = { inside: { id: 20401, name: 'A', duration: durationOf(HOUR), tss: 60 }, outside: null };
  const values = { date: day('03-04'), recurrence: NO_REPEAT };
  await here.scheduling.scheduleWorkout({ ...values, workoutState: { ...workoutState, selection: 'inside' } });
  const calendar = here.device.container.get(CalendarSchedulingService);
  const activity = here.on('03-04').toJS();
  const note = new Annotation({ memberId: robin.member.Id, duration: durationOf(24 * HOUR) }).toJS();
  // The delay applies to the first request of each kind, so the earlier edit is slower than the
  // later one. Sent side by side, it would arrive last and overwrite the later text.
  for (const path of ['v3/plannedactivities', 'v4/annotations']) {
    service.faults.set(`PUT ${path}`, { delay: 300, times: 1 });
  }
  const edits = (notes: string) => [
    calendar.addOrUpdatePlannedActivity({ ...activity, notes }, activity),
    calendar.addOrUpdateAnnotation({ ...note, text: notes }),
  ];
  await Promise.all([...edits('earlier'), ...edits('later')]);
  await here.synchronised();
  expect([here.on('03-04'), ...here.annotations.entityList]).toMatchObject([{ notes: 'later' }, { text: 'later' }]);
});

it('an edit that is cancelled while an earlier one is on its way is never sent', async () => {
  await addRun();
  const calendar = here.device.container.get(CalendarSchedulingService);
  const known = here.on('03-04').toJS();
  service.faults.set('PUT v3/plannedactivities', { delay: 300, times: 1 });
  const save = (notes: string, signal?: AbortSignal) =>
    calendar.addOrUpdatePlannedActivity({ ...known, notes }, known, signal);
  const cancelling = new AbortController();
  // The first save is held up for 300 ms, so the second is still waiting when it is cancelled. It
  // must be rejected without reaching the service, and the first must still succeed.
  const edits = Promise.allSettled([save('earlier'), save('cancelled', cancelling.signal)]);
  cancelling.abort();
  expect(await edits).toMatchObject([{ status: 'fulfilled' }, { status: 'rejected' }]);
  await here.synchronised();
  expect(here.on('03-04').notes).toBe('earlier');

  // Nor is it sent with the next edit, which would replace what another device has saved.
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  const found = there.on('03-04').toJS();
  const calendarThere = there.device.container.get(CalendarSchedulingService);
  await calendarThere.addOrUpdatePlannedActivity({ ...found, notes: 'theirs' }, found);
  // The second argument is the state that the values started from. The two differ only in the
  // name, so only the name may be sent. The notes in `known` are older than "theirs" and must not
  // replace them.
  await calendar.addOrUpdatePlannedActivity({ ...known, name: 'Hills' }, known);
  await here.synchronised();
  expect(here.on('03-04')).toMatchObject({ name: 'Hills', notes: 'theirs' });
});

it('an uploaded ride is matched with the occurrence of its day, and the rider can match it with another', async () => {
  const workoutState = { inside: { id: 20401, name: 'A', duration: durationOf(60_000), tss: 2 }, outside: null };
  const values = { date: day('03-04'), recurrence: weekly(3) };
  await here.scheduling.scheduleWorkout({ ...values, workoutState: { ...workoutState, selection: 'inside' } });
  // 23:30 UTC on 03-10 is 00:30 on 03-11 in Berlin. The ride has to be matched by the member's
  // day, which is the second occurrence, and not by the day in UTC.
  const { id } = await finishRide(here.device, { dateTime: moment.utc('2024-03-10T23:30') });
  const matches = () => here.all().map(({ workoutRecordId }) => workoutRecordId);
  await here.synchronised();
  expect(matches()).toEqual([null, id, null]);

  const matching = here.device.container.get(RideMatchingService);
  // The change of match saves the series, which fails here. Both sides must then stay as they
  // were: 03-11 keeps the ride and 03-18 does not get it.
  service.faults.set('PUT v1/calendarscheduling/series', { status: 500 });
  await expect(matching.updateActivityMatch(here.on('03-18'), id)).rejects.toThrow();
  expect(matches()).toEqual([null, id, null]);
  service.faults.clear();
  await matching.updateActivityMatch(here.on('03-18'), id);
  await here.synchronised();
  expect(matches()).toEqual([null, null, id]);

  await addRun({ activityType: ActivityType.Cycling, date: day('03-20') });
  const reconnect = failAt(service, here.device, 1, 'loses its answer');
  // The service has moved the ride to 03-20, but the device does not know it. After the
  // synchronisation exactly one activity may hold the ride, neither two nor none.
  await expect(matching.updateActivityMatch(here.on('03-20'), id)).rejects.toThrow();
  await reconnect();
  await here.synchronised();
  expect(matches().filter(Boolean)).toEqual([id]);
  await matching.updateActivityMatch(here.on('03-18'), id);
  await here.scheduling.deletePlannedActivity(here.on('03-20'));

  const returnToService = failAt(service, here.device, 1, 'loses its answer');
  await expect(matching.removeRideAssociationByRideId(id)).rejects.toThrow();
  await returnToService();
  // The call has failed for its caller although the service has removed the match. The calendar
  // learns of it without a further call from the test, which therefore waits.
  await vi.waitFor(() => expect(matches()).toEqual([null, null, null]), 20_000);
});

it('a workout becomes an open ride only when the change is no preview', async () => {
  const inside = { id: 20401, name: 'A', duration: durationOf(HOUR), tss: 60 };
  const workoutState = { inside, outside: null, selection: 'inside' as const };
  await here.scheduling.scheduleWorkout({ date: day('03-04'), recurrence: NO_REPEAT, workoutState });
  const scheduling = here.device.container.get(CalendarSchedulingService);
  const toggle = (isPreview: boolean) => scheduling.toggleOpenType(here.on('03-04').id, RideType.GroupRide, isPreview);

  // A preview returns the changed activity and saves nothing, so the calendar is unchanged even
  // after a synchronisation.
  expect((await toggle(true)).openType).toBe(OpenType.GroupRide);
  await here.synchronised();
  expect(here.on('03-04').openType).toBe(OpenType.None);
  await toggle(false);
  expect(here.on('03-04').openType).toBe(OpenType.GroupRide);
});

const CATALOGUE_PLAN = {
  planId: 1100,
  startingWeek: parseDay('2024-03-04'),
  trainingDays: [],
  adaptForHiatus: false,
  ftpEvaluationMode: FtpEvaluationMode.Automatic,
};

it('a plan whose deletion lost its answer counts as deleted', async () => {
  const calendar = here.device.container.get(CalendarSchedulingService);
  await calendar.addPlanToCalendar(CATALOGUE_PLAN);
  // The first answer is lost, and a repeated request finds nothing left to delete. That has to
  // count as success, and the entries must be gone without a synchronisation.
  failAt(service, here.device, 1, 'loses one answer');
  await calendar.deletePlannedGroupActivity(here.all()[0]!.plannedActivityGroupId);
  expect(here.entries()).toEqual([]);
});

it('a race whose deletion lost its answer counts as deleted, and its plan can be adapted', async () => {
  const { client, container } = here.device;
  const offer = vi.spyOn(container.get(IAdaptPlanPromptType), 'openAdjustPlanModal').mockResolvedValue();
  const stage = { type: ActivityType.Cycling, name: 'S1', duration: durationOf(HOUR), tss: 60, description: '' };
  const date = day('06-09');
  const race = { name: 'Tour', race: RacePriority.A, targetDiscipline: CustomPlanDiscipline.Gravel, date };
  const { GranFondo, StageRace } = CustomPlanDiscipline;
  // The two kinds of race are deleted in different ways: a single event through its activity, and
  // a stage race through its annotation.
  const remove = {
    [GranFondo]: () => here.scheduling.deletePlannedActivity(here.on('06-09')),
    [StageRace]: () => {
      const mark = here.annotations.entityList.find(({ isStageRace }) => isStageRace)!;
      return container.get(AnnotationApiService).deletePlannedGroupActivity(mark, 'stageRace');
    },
  };
  for (const type of [GranFondo, StageRace] as const) {
    const stages = [{ ...stage, id: crypto.randomUUID(), date }];
    await here.scheduling.createEvent({ ...race, id: crypto.randomUUID(), type, stages });
    const { id, plannedActivityGroupId: stageEventId } = here.on('06-09');
    const aEvents = [{ id, stageEventId, date: '2024-06-09', discipline: GranFondo }];
    const input = { name: 'Spring', startDate: '2024-03-04', discipline: GranFondo, aEvents };
    await client.post('v2/blueprint/custom-plan/', { input });
    // The service links the race to the new plan, and the device has not synchronised since. The
    // id is therefore read through the endpoint.
    const customPlanId = (await container.get(PlannedActivityEndpoint).getLatest(id))?.CustomPlanId;
    expect(customPlanId).toEqual(expect.any(String));
    failAt(service, here.device, 1, 'loses one answer');
    await remove[type]();
    expect(here.entries()).toEqual([]);
    // The offer to adapt needs the id of the plan the race belonged to. It has to be known even
    // though the answer to the deletion was lost and the race can no longer be looked up.
    expect(offer).toHaveBeenLastCalledWith(expect.objectContaining({ customPlanId }));
  }
  expect(here.banners.filter((text) => text.includes('Deleted'))).toEqual([
    'Event Deleted Successfully',
    'Stage Event Successfully Deleted',
  ]);
});

it('a deleted plan leaves what was done of it, on both devices', async () => {
  const calendar = here.device.container.get(CalendarSchedulingService);
  await calendar.addPlanToCalendar(CATALOGUE_PLAN);
  const first = here.all()[0]!;
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  await here.scheduling.updatePlannedActivityIsComplete(first, true);
  await calendar.deletePlannedGroupActivity(first.plannedActivityGroupId);
  // The finished activity survives the plan with its own id, but no longer belongs to a group.
  expect(here.all()).toMatchObject([{ id: first.id, isManualComplete: true, plannedActivityGroupId: null }]);
  // This device has not heard of the deletion yet.
  await there.scheduling.updatePlannedActivityIsComplete(there.all()[1]!, true);
  const free = { isManualComplete: true, customPlanId: null, plannedActivityGroupId: null };
  expect(await there.synchronised()).toEqual(await here.synchronised());
  // The second device finished another activity of the plan after the deletion. This one is kept
  // too, and both are free of the plan on either device.
  expect(there.all()).toMatchObject([free, free]);
});

it("a ride's level record follows a new match, before any synchronisation", async () => {
  const { container } = here.device;
  const ride = await finishRide(here.device);
  await addRun({ activityType: ActivityType.Cycling });
  await here.synchronised();
  const records = container.get(DbContext).activityProgressions;
  const scored = (await records.get(ride.id))!;
  const prescribedZone = scored.progressionId;
  expect(prescribedZone).not.toBe(ProgressionId.Sprint);
  // Puts a zone into the stored record that the ride did not have, so that the check below can
  // only succeed if the new match rewrites the record. The right zone has to be read before this,
  // because `Object.assign` changes `scored` itself.
  await records.save(Object.assign(scored, { progressionId: ProgressionId.Sprint }));

  vi.spyOn(MemberRoles.prototype, 'has').mockImplementation((role) => role === Roles.RidegradesV2EarlyAccess);
  await container.get(RideMatchingService).updateActivityMatch(here.on('03-04'), ride.id, { appliesLevels: true });
  // Read from the device's own database without a synchronisation, so the zone can only have been
  // worked out on the device.
  expect((await records.get(ride.id))?.progressionId).toBe(prescribedZone);
});
