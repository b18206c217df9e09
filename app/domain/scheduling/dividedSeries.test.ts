/*
 * Divides repeating runs through the scheduling service and compares the calendar, written as
 * lines such as '03-14 Run', with what should remain. Each test starts with a newly opened
 * calendar in the shared variable here, on the service of that test. The later tests open a second
 * calendar on the same service, which goes on with what it knew at its last synchronisation. Some
 * changes there run with a replaced choice of series id, so that stored series carry ids of the
 * former kind.
 */
import { idsOfSeriesFrom } from '@app/core/dates/recurrence';
import { parseDay } from '@app/core/dates/StoredDay';
import { ActivityType, RecurType, StressEstimateType } from '@app/core/enumerations';
import { Chance } from '@service/sample/Chance';
import { openCalendar, type TestCalendar } from '@testing/calendars';
import { serviceForEachTest } from '@testing/service';
import { beforeEach, expect, it, vi } from 'vitest';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { CalendarRecurrenceService } from './CalendarRecurrenceService';
import { EndCriteria, NO_REPEAT, type RecurrenceFields } from './recurrenceFields';
import { UpdateSelection } from './UpdateSelection';

const { ThisOnly, ThisAndFuture } = UpdateSelection;
const FIRST_DAY = parseDay('2024-03-07');

const { current } = serviceForEachTest();
let here: TestCalendar;

beforeEach(async () => {
  here = await openCalendar(current.service.apiAddress);
});

const repeating = (recurType: RecurType, recurOccurrences: number): RecurrenceFields => ({
  recurType,
  recurEndCriteria: EndCriteria.AfterOccurrences,
  recurOccurrences,
});
const weekly = (count: number) => repeating(RecurType.Weekly, count);

const addRun = (recurrence: RecurrenceFields) =>
  here.scheduling.createPlannedActivityFromFormValues({
    name: 'Run',
    activityType: ActivityType.Running,
    durationHours: 1,
    intensity: 'hard',
    stressEstimateType: StressEstimateType.Uir,
    date: FIRST_DAY,
    recurrence,
  });

/**
 * Without a rule, the run keeps the recurrence it has now. The days are counted from the date on
 * which the run is shown.
 */
function edit(run: PlannedActivity, name: string, selection = ThisOnly, days = 0, rule?: RecurrenceFields) {
  const { renderDate, timeOfDay } = run;
  const recurrence = rule ?? here.scheduling.recurrenceOf(run);
  const date = renderDate.clone().add(days, 'days');
  return here.scheduling.updateActivity(run, { date, timeOfDay, recurrence, name }, selection);
}

// Four runs are divided at the third, then the first two are moved. The earlier part may not reach
// the day on which the later one begins: by a week, 03-07 and 03-14 would become 03-14 and 03-21,
// but 03-21 is a Jog, so only 03-14 remains.
it.each([
  ['of weeks, to Tuesdays', RecurType.Weekly, -2, '03-05 Run, 03-12 Run, 03-21 Jog, 03-28 Jog'],
  ['of weeks, to Fridays', RecurType.Weekly, 1, '03-08 Run, 03-15 Run, 03-21 Jog, 03-28 Jog'],
  ['of weeks, by a week', RecurType.Weekly, 7, '03-14 Run, 03-21 Jog, 03-28 Jog'],
  ['of days', RecurType.Daily, 1, '03-08 Run, 03-09 Jog, 03-10 Jog'],
])('the earlier part of a series %s, moves without a day too many or too few', async (_, type, days, runs) => {
  await addRun(repeating(type, 4));
  await edit(here.all()[2]!, 'Jog', ThisAndFuture);
  await edit(here.all()[0]!, 'Run', ThisAndFuture, days);
  expect(here.entries().join(', ')).toEqual(runs);
});

it('a series that is divided a second time, on an earlier day, keeps every run that is completed', async () => {
  await addRun(weekly(7));
  await edit(here.on('03-28'), 'Summer run', ThisAndFuture);
  // By now the earlier part holds only 03-07, 03-14 and 03-21, so this divides that part and
  // leaves the summer runs alone.
  await edit(here.on('03-14'), 'Spring run', ThisAndFuture);
  const runs = here.entries();
  for (const day of runs.map((run) => run.slice(0, 5))) {
    await here.scheduling.updatePlannedActivityIsComplete(here.on(day), true);
  }
  expect(here.entries()).toEqual(runs.map((run) => `${run} ✓`));
});

/**
 * A run as the test expects it, kept apart from the calendar. The day is counted from FIRST_DAY,
 * so 7 is 03-14.
 */
interface Run {
  readonly day: number;
  readonly name: string;
  readonly isDone?: boolean;
  /** The part of the series to which it still belongs. */
  readonly part?: number;
}

it.each([6, 11, 15, 22])('a series that is divided again and again keeps every run, with seed %i', async (seed) => {
  const chance = new Chance(Math.imul(seed, 0x9e3779b1));
  const textOf = ({ day, name, isDone }: Run) =>
    `${FIRST_DAY.clone().add(day, 'days').format('MM-DD')} ${name}${isDone ? ' ✓' : ''}`;
  // Finds a run by the position of its text, which works because all() and entries() list the runs
  // in the same order.
  const entryOf = (run: Run) => here.all()[here.entries().indexOf(textOf(run))]!;
  await addRun(weekly(12));
  let runs = Array.from({ length: 12 }, (_, week): Run => ({ day: 7 * week, name: 'Run', part: 0 }));
  const steps: string[] = [];
  for (let part = 1; part <= 10; part++) {
    const run = chance.pick(runs);
    const activity = entryOf(run);
    // A run without a part stands alone, so it has no later runs to include.
    const selection = run.part === undefined ? ThisOnly : chance.pick([ThisOnly, ThisAndFuture, ThisAndFuture]);
    // Completed runs and those edited alone have no part, so a change to a series passes them by.
    const isChanged = (each: Run) =>
      each === run || (selection === ThisAndFuture && each.part === run.part && each.day > run.day);
    const action = chance.pick(['edit', 'edit', 'edit', 'complete', 'complete', 'delete']);
    const days = chance.pick([0, 0, -2, -1, 1, 2]);
    // Written down before the step runs, so a failed comparison shows the whole path to it. The
    // days are listed even if the action does not use them.
    steps.push(`${action} ${textOf(run)}, ${UpdateSelection[selection]}, ${days} days later`);
    if (action === 'complete') {
      await here.scheduling.updatePlannedActivityIsComplete(activity, true);
      runs = runs.map((each) => (each === run ? { ...run, isDone: true, part: undefined } : each));
    } else if (action === 'delete' && runs.filter(isChanged).length < 3) {
      // More at once would soon leave nothing to change.
      if (run.part === undefined) await here.scheduling.deletePlannedActivity(activity);
      else await here.scheduling.deleteRecurrence(activity, selection);
      runs = runs.filter((each) => !isChanged(each));
    } else {
      // A deletion that would take three runs or more ends up here too, and becomes an edit.
      const name = `Run ${part}`;
      await edit(activity, name, selection, days);
      // An edit of the later runs begins a new part, numbered after the step. An edit of one run
      // takes it out of its part.
      const changes = { name, part: selection === ThisAndFuture ? part : undefined };
      runs = runs.map((each) => (isChanged(each) ? { ...each, ...changes, day: each.day + days } : each));
    }
    // Both sides are sorted, because a moved run keeps its old place in the expected list.
    expect(here.entries().toSorted(), steps.join('\n')).toEqual(runs.map(textOf).toSorted());
  }
  for (const run of runs.filter(({ isDone }) => !isDone)) {
    await here.scheduling.updatePlannedActivityIsComplete(entryOf(run), true);
  }
  const done = runs.map((run) => textOf({ ...run, isDone: true })).toSorted();
  expect((await here.synchronised()).toSorted(), steps.join('\n')).toEqual(done);
});

it.each<[string, (there: TestCalendar) => Promise<unknown>, string[]]>([
  [
    'completes its first run',
    ({ scheduling, on }) => scheduling.updatePlannedActivityIsComplete(on('03-07'), true),
    ['03-07 Run ✓', '03-14 Run', '03-21 Run'],
  ],
  [
    'deletes its first run',
    ({ scheduling, on }) => scheduling.deletePlannedActivity(on('03-07')),
    ['03-14 Run', '03-21 Run'],
  ],
])('a device that has not heard of a series with an id of the former kind %s', async (_, change, runs) => {
  await addRun(NO_REPEAT);
  const there = await openCalendar(current.service.apiAddress);
  await there.synchronised();
  await withFormerIds(() => edit(here.on('03-07'), 'Run', ThisOnly, 0, weekly(3)));
  // This calendar last synchronised before the series began, so it still holds 03-07 as a single
  // activity.
  await change(there);
  expect(await here.synchronised()).toEqual(runs);
});

it('a later part with an id of the former kind is found from the earlier one, and from the run that began it', async () => {
  await addRun(weekly(4));
  const there = await openCalendar(current.service.apiAddress);
  await there.synchronised();
  await withFormerIds(() => edit(here.on('03-21'), 'Run', ThisAndFuture, 1));
  await expect(there.scheduling.deleteRecurrence(there.on('03-21'), ThisOnly)).rejects.toThrow('Request failed');

  await here.scheduling.updatePlannedActivityIsComplete(here.on('03-07'), true);
  await withFormerIds(() => edit(here.on('03-07'), 'Run', ThisOnly, 0, repeating(RecurType.Daily, 4)));
  // The completed run began a daily series of four, to 03-10. Shortening it to two must find that
  // series under its former id, or 03-09 and 03-10 would stay.
  await edit(here.on('03-07'), 'Run', ThisOnly, 0, repeating(RecurType.Daily, 2));
  expect(await here.synchronised()).toEqual(['03-07 Run ✓', '03-08 Run', '03-14 Run', '03-22 Run', '03-29 Run']);
});

/** Lets the change store its series as devices did before. */
async function withFormerIds(change: () => Promise<unknown>): Promise<void> {
  // The spy sits on the prototype, so it affects the service of each open calendar until it is
  // restored.
  const ids = vi.spyOn(CalendarRecurrenceService.prototype, 'idOfNextFrom');
  ids.mockImplementation(({ id }) => idsOfSeriesFrom(id)[1]);
  await change();
  ids.mockRestore();
}
