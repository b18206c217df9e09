/*
 * Takes training plans through preview, saving, editing, moving and deletion, by requests to the
 * service and by looking directly into its stored tables. A faked clock is part of the input: a
 * test saves a plan, moves the clock to a later week with goTo, edits, and checks that what lies
 * before that day has stayed. The helper save comes first, because it finds out the id to which
 * its fetch, put and preview are bound. Expected dates are written as week and weekday counted
 * from one fixed Monday, so that they can be compared with stored dates as strings.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline as Discipline,
  CustomPlanExperienceLevel,
  CustomPlanVolume,
  FitnessThresholdSource,
  OpenType,
  ProgressionId,
  RacePriority,
  WorkoutDifficultyRating,
} from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { calculateWorkoutDifficulty } from '@app/core/training/levels';
import { OUTSIDE_WORKOUT_TYPE_ID, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { robin, serviceForEachTest } from '@testing/service';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { annotationsOf } from '../calendar/annotations';
import { addDays } from '../calendar/days';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { levelsOf } from '../levels/updateLevels';
import { plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { workoutOf } from './adaptation/moveRides';
import { type CustomPlan, customPlansOf } from './CustomPlan';

const { call, read, restart, current } = serviceForEachTest();

/**
 * Week 0 begins on Monday 4 January 2027, and weekday 0 is a Monday. So day(15, 6) is 111 days
 * later, Sunday 25 April, and a negative weekday reaches back: day(0, -1) is Sunday 3 January.
 */
const day = (week: number, weekday = 0) => addDays('2027-01-04T00:00:00.000Z', 7 * week + weekday);
/**
 * The clock stands at ten hours after midnight UTC of the day, so that "today" is that day and
 * part of it is still to come.
 */
const goTo = (week: number, weekday = 0) => vi.setSystemTime(Date.parse(day(week, weekday)) + 10 * 3_600_000);
beforeEach(() => {
  // Only Date is faked. Timers keep running for real, so requests that wait on one still finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  goTo(0);
});
afterEach(() => void vi.useRealTimers());

/**
 * A function rather than a constant, so that each call reads the service that is current at that
 * moment.
 */
const owner = () => ({ data: current.service.data, memberId: robin.member.Id });
/**
 * Sorted by date and then by id, so two readings of an unchanged calendar are equal as whole
 * lists, even with several activities on one day.
 */
const calendar = (keeps: (activity: PlannedActivity) => boolean = () => true) =>
  plannedActivitiesOf(owner())
    .all()
    .filter(keeps)
    .toSorted((a, b) => a.date.localeCompare(b.date) || a.id.localeCompare(b.id));
const marks = (type: AnnotationTypes) =>
  annotationsOf(owner())
    .all()
    .filter(({ typeId }) => typeId === type);

/**
 * The race as the calendar holds it, on the Sunday of week 15. The input below names the same race
 * by its id, and the two dates have to agree, as the tests that move the race do with both.
 */
const RACE = {
  Id: 'race',
  Name: 'Hills',
  Created: day(0),
  Date: day(15, 6),
  RacePriority: RacePriority.A,
  Discipline: 1,
};
/**
 * Sixteen weeks, 0 to 15, when it starts on day(0) and ends with the race. Fields that are left
 * out, such as the volume, are filled in by the service; tests that depend on them set them.
 */
const INPUT = {
  name: 'Spring',
  startDate: day(0),
  discipline: Discipline.RollingRoadRace,
  useOpeners: true,
  aEvents: [{ id: 'race', date: RACE.Date, discipline: Discipline.RollingRoadRace }],
};

/**
 * Saves and then takes the last of the current plans as the one that was saved. When the same
 * input is sent again, no second plan arises and the id is that of the first.
 */
async function save(input: object = INPUT, events: object = { activities: [RACE] }) {
  const { body: answer } = await call('POST', 'v2/blueprint/custom-plan/', { input, ...events });
  const { id, plannedActivityGroupId } = (await read('v1/customplans/current')).at(-1);
  const fetch = () => read(`v2/blueprint/custom-plan?customPlanId=${id}`);
  // Gives back the body alone, so a refusal shows only through what a test checks afterwards, not
  // through a status.
  const put = async (path: string, body: object) =>
    (await call('PUT', `v2/blueprint/${path}?customPlanId=${id}`, body)).body;
  const preview = async (edited: object) =>
    (await call('POST', `v2/blueprint/preview?customPlanId=${id}`, edited)).body;
  return { answer, id, plannedActivityGroupId, fetch, put, preview };
}

it('saves what it previewed, once, however often it is sent', async () => {
  const { body: preview } = await call('POST', 'v2/blueprint/preview', INPUT);
  const { answer, id, fetch } = await save();
  // A week in the answer has fields that are not days. Keeping only the arrays leaves the days,
  // and flattening them gives the workouts in the order of the calendar.
  const items = preview.Weeks.flatMap(({ Week }: { Week: object }) => Object.values(Week).filter(Array.isArray).flat());
  expect(calendar().map(({ workoutId }) => workoutId)).toEqual([
    ...items.map(({ Workout }: { Workout: { Id: number } }) => Workout.Id),
    null,
  ]);
  // One more than the previewed workouts, for the race. It has no workout, hence the null at the
  // end of the list above.
  expect(answer.Activities).toHaveLength(items.length + 1);
  expect(await fetch()).toMatchObject({ ...preview, Input: { Name: 'Spring' }, Events: [{ Id: 'race' }] });
  // Sixteen weeks end with a block that starts in week 12, so its mark is the last one.
  expect(marks(AnnotationTypes.CustomPlanBlock).at(-1)).toMatchObject({
    title: 'Specialty Phase 1',
    data: { id, start: day(12) },
  });
  expect(await read('v1/customplanphases')).toHaveLength(preview.Phases.length);

  // planToAdd finds a plan with an equal input and keeps its id, so the calendar does not grow.
  // The answer still lists the whole plan, because a device that lost the first answer needs all
  // of it.
  const again = await save();
  expect([again.id, again.answer.Activities.length, calendar().length]).toEqual([
    id,
    items.length + 1,
    items.length + 1,
  ]);
  expect(await read('v1/customplans/current')).toMatchObject([
    { start: '2027-01-04T00:00:00', end: '2027-04-25T00:00:00' },
  ]);
});

it('a race that moves in the middle of the plan leaves the rhythm of the weeks, in the preview and on the calendar', async () => {
  const withRaceIn = (week: number) => ({ ...INPUT, aEvents: [{ ...INPUT.aEvents[0]!, date: day(week, 6) }] });
  const { put, fetch, preview } = await save(withRaceIn(9), { activities: [{ ...RACE, Date: day(9, 6) }] });
  const recoveryWeeks = ({ Weeks }: { Weeks: { IsRecoveryWeek: boolean }[] }) =>
    Weeks.flatMap(({ IsRecoveryWeek }, week) => (IsRecoveryWeek ? week : []));
  // The race week itself, week 9, does not count as a recovery week here.
  expect(recoveryWeeks(await fetch())).toEqual([2, 5]);

  // From week 3 on, the recovery in week 2 is past and has to stay. Only the later one may shift,
  // from week 5 to week 6, when the race moves from week 9 to week 10.
  goTo(3);
  const input = withRaceIn(10);
  const previewed = await preview(input);
  await put('custom-plan', { input, existingEvents: [{ ...RACE, Date: day(10, 6) }] });
  // Preview and saved plan are compared with the same list, since an edit must produce exactly the
  // rhythm that was shown before it.
  expect([previewed, await fetch()].map(recoveryWeeks)).toEqual([
    [2, 6],
    [2, 6],
  ]);
});

it("a block's volume moves with it when the plan starts a week later", async () => {
  const { body: plain } = await call('POST', 'v2/blueprint/preview', INPUT);
  const [{ Start: start, End: end }] = plain.Phases;
  // As if the block had begun a week later when the volume was chosen.
  const late = { start: addDays(start, 7), end: addDays(end, 7), change: CustomPlanVolume.High };
  // changeOf asks only whether the change covers the middle week. For a block of four weeks that
  // is the Monday two weeks after its start, so a change that begins one week late still applies.
  const { id, fetch } = await save({ ...INPUT, volumeChanges: [late] });
  const highBlocks = async () => {
    const { Input, Phases, Weeks } = await fetch();
    // The stored change has been aligned with the block that it affects, so its start equals that
    // of the first phase, both now and after the plan has moved.
    expect(Input.VolumeChanges.map(({ Start }: { Start: string }) => Start)).toEqual([Phases[0].Start]);
    return Weeks.filter(({ PlanName }: { PlanName: string }) => PlanName.includes('High')).length;
  };
  expect(await highBlocks()).toBeGreaterThan(1);
  // The start moves to week 1. If the change kept its old dates while the block moved on, it could
  // in time slip off the middle week and the block would fall back to the default volume.
  await call('POST', 'v2/blueprint/start-date', [{ id, start: day(1) }]);
  expect(await highBlocks()).toBeGreaterThan(1);
});

it('knows the workout behind an outside ride and behind an open one, and leaves the open one alone', async () => {
  const ride = (weekday: number, fields = {}) => [{ day: weekday, activityType: ActivityType.Cycling, ...fields }];
  const rest: object[] = [];
  const week = [rest, ride(1, { useOutsideAlternatives: true }), rest, ride(3, { openType: OpenType.SoloRide })];
  await save({ ...INPUT, defaultTrainingDays: [...week, rest, ride(5), rest] });
  const { workouts } = workoutCatalogue();
  const outside = calendar(({ workoutId }) => workouts.get(workoutId ?? 0)?.type === OUTSIDE_WORKOUT_TYPE_ID);
  // Outside rides without an original workout have nothing to look up. The count is checked first,
  // as the loop below would pass on an empty list.
  const named = outside.filter(({ originalWorkoutId }) => originalWorkoutId !== null);
  expect(named.length).toBeGreaterThan(0);
  for (const { workoutId, originalWorkoutId } of named) {
    expect(workouts.get(originalWorkoutId!)!.outsideEquivalentId).toBe(workoutId);
  }
  const [open] = calendar(({ openType }) => openType === OpenType.SoloRide);
  // The stored ride does point to a workout with a progression, yet workoutOf gives undefined for
  // it. That is how adaptation passes over an open ride.
  expect([workouts.get(open!.workoutId!)?.progressionId, workoutOf(open!)]).toEqual([expect.any(Number), undefined]);
});

// In UTC these moments fall on 4 January at 11:00 and on 6 January at 07:30. Both have to count as
// 5 January, so the offset must not be applied before the day is taken.
it.each(['2027-01-05T00:00:00+13:00', '2027-01-05T23:30:00-08:00'])(
  'reads %s as the day that is written',
  async (time) => {
    const { id } = await save({ ...INPUT, startDate: time });
    expect(calendar()[0]!.date).toBe(day(0, 1));
    // The time is encoded because a bare plus sign in a query would be read as a space. A range
    // that ends on the first day of the plan overlaps it, and one that ends the day before does
    // not.
    const overlap = (end: string) =>
      read(`v1/customplans/overlapping-plan?startDate=2027-01-01&endDate=${encodeURIComponent(end)}`);
    expect([await overlap(time), await overlap(time.replace('01-05', '01-04'))]).toEqual([
      { CustomPlanId: id },
      { CustomPlanId: null },
    ]);
  },
);

it.each([1, 2, 3])(
  'begins with workouts that suit a new rider of experience %i, by the levels shown, also once that is corrected',
  async (level) => {
    const input = { ...INPUT, experienceLevel: level, defaultVolume: CustomPlanVolume.Mid };
    const { put } = await save(input);
    const levels = levelsOf(owner());
    // Rates the workouts of the first week against the stored levels, at the moment of the call,
    // so the same function serves before and after the correction.
    const ratings = () =>
      calendar(({ date }) => date < day(1)).map(({ workoutId }) => {
        const { type, progressionId, rungmark } = workoutCatalogue().workouts.get(workoutId!)!;
        return calculateWorkoutDifficulty(type, rungmark, levels.get(progressionId!)!.rungmark);
      });
    const { Achievable, Productive, Recovery } = WorkoutDifficultyRating;
    // The comparison is turned round: every rating that occurs has to be one of these three, but
    // not all three have to occur.
    expect([Achievable, Productive, Recovery]).toEqual(expect.arrayContaining(ratings()));
    // With experience 1 the floor in basisOf rises from level 2 to level 4 here. The workouts of
    // the first week have to rise together with the stored levels, or their ratings would leave
    // the three.
    await put('custom-plan', { input: { ...input, experienceLevel: CustomPlanExperienceLevel.High } });
    expect([Achievable, Productive, Recovery]).toEqual(expect.arrayContaining(ratings()));
  },
);

it('changes one block from today on, and nothing that is past, done or elsewhere', async () => {
  const { put, fetch } = await save();
  goTo(5, 2);
  // One ride lies within the block that is edited, on the Thursday after today, and one in a later
  // block. The first is then marked as done and the second moved to its Monday, as a rider might
  // do.
  const [done, later] = [day(5, 3), day(9, 1)].map((date) => calendar((each) => each.date === date)[0]!);
  plannedActivitiesOf(owner()).set(done!.id, { ...done!, isManualComplete: true });
  plannedActivitiesOf(owner()).set(later!.id, { ...later!, date: day(9) });
  // What must stay: all before today, all from week 8 on, where the next block starts, and the
  // ride that was done early although its day is still to come.
  const isProtected = ({ date, id }: PlannedActivity) => date < day(5, 2) || date >= day(8) || id === done!.id;
  const before = calendar(isProtected);

  // The block covers weeks 4 to 7 and its middle week is week 6. The change ends on the Monday of
  // week 7, which is late enough to cover that.
  const volumeChanges = [{ start: day(4), end: day(7), change: 2 }];
  await put('custom-plan', { input: { ...INPUT, volumeChanges }, editPhaseDate: day(4) });
  expect(calendar(isProtected)).toEqual(before);
  expect(calendar(({ date }) => date >= day(6) && date < day(7))).toHaveLength(6);
  const { Phases, Events } = await fetch();
  expect(Phases.map(({ PlanName }: { PlanName: string }) => PlanName.includes('High'))).toEqual([
    false,
    true,
    false,
    false,
  ]);
  // Editing a single block, without sending the race along, must not lose the race.
  expect(Events).toHaveLength(1);
});

it('a block that is raised in its third week grows from the two that were ridden, as previewed, and stays so', async () => {
  const { id, put, fetch } = await save();
  // On the Wednesday of week 2, weeks 0 and 1 have been ridden at the lower volume. weeklyVolumes
  // keeps those two and gives the chosen volume to week 2; the light week after it follows that
  // loading week.
  goTo(2, 2);
  const input = { ...INPUT, volumeChanges: [{ start: day(0), end: day(3), change: CustomPlanVolume.High }] };
  const { body: preview } = await call('POST', `v2/blueprint/preview?customPlanId=${id}`, input);
  await put('custom-plan', { input, editPhaseDate: day(0) });
  // Compared from week 3 on, because the current week has days behind it that an edit leaves as
  // they were.
  expect((await fetch()).Weeks.slice(3)).toEqual(preview.Weeks.slice(3));
  const tssIn = (week: number) =>
    sumBy(
      calendar(({ date }) => date >= day(week) && date < day(week + 1)),
      ({ stressEstimateValue }) => stressEstimateValue!,
    );
  // The bounds hold both halves of the rule: the week has to be clearly heavier than the last one
  // ridden, but must not jump straight to what a rider used to high volume would get.
  expect(tssIn(2) / tssIn(1)).toBeGreaterThan(1.2);
  expect(tssIn(2) / tssIn(1)).toBeLessThan(1.7);

  const isTraining = ({ racePriority }: PlannedActivity) => !racePriority;
  const planned = calendar(isTraining);
  goTo(6);
  // Much later the same input is saved again. The weeks have to come out as before, although by
  // now all of the block is past; otherwise each later edit would rewrite the growth.
  await put('custom-plan', { input });
  expect(calendar(isTraining)).toEqual(planned);
});

it('follows an edit of the whole plan from today on, and a race that was moved on the calendar', async () => {
  const { put, fetch } = await save();
  goTo(5, 2);
  const past = calendar(({ date }) => date < day(5, 2));
  const week = (number: number) => calendar(({ date }) => date >= day(number) && date < day(number + 1));

  const input = { ...INPUT, defaultVolume: 2 };
  await put('custom-plan', { input, existingEvents: [RACE] });
  expect(week(9)).toHaveLength(6);

  // The race moves from week 15 to week 19 on the calendar alone. The edit that follows still
  // sends the old date, and the date on the calendar has to win.
  await call('PUT', 'v3/plannedactivities', { ...RACE, Date: day(19, 6) });
  await put('custom-plan', { input });
  expect(calendar(({ date }) => date < day(5, 2))).toEqual(past);
  // Week 18 lay beyond the former end of the plan, so a full week there shows that the plan has
  // grown to the new date.
  expect(week(18)).toHaveLength(6);
  expect((await fetch()).Input).toMatchObject({ DefaultVolume: 2, AEvents: [{ date: '2027-05-23T00:00:00' }] });
});

it('previews an edited plan at the levels for which it was made', async () => {
  const { put, fetch, preview } = await save();
  goTo(5);
  // All levels are raised after the plan was saved. If only one of preview and edit went by
  // today's levels instead of the plan's basis, their weeks would now differ.
  for (const level of levelsOf(owner()).all()) levelsOf(owner()).set(level.id, { ...level, rungmark: 6 });
  const input = { ...INPUT, defaultVolume: 2 };
  const previewed = await preview(input);
  await put('custom-plan', { input, existingEvents: [RACE] });
  expect((await fetch()).Weeks.slice(6)).toEqual(previewed.Weeks.slice(6));
});

it('a plan that began two months ago goes on at the levels of today, as previewed', async () => {
  // The start lies eight weeks back. For a plan that is not of the catalogue, basisOf takes today
  // as the day of its levels, so progress is not counted from the start.
  goTo(8);
  const input = { ...INPUT, experienceLevel: CustomPlanExperienceLevel.Mid };
  const { body: preview } = await call('POST', 'v2/blueprint/preview', input);
  const { fetch } = await save(input);
  expect((await fetch()).Weeks).toEqual(preview.Weeks);
  const levels = levelsOf(owner());
  const stepsUp = calendar(({ date, workoutId }) => !!workoutId && date >= day(8) && date < day(10)).map((planned) => {
    const { progressionId, rungmark } = workoutOf(planned)!;
    return rungmark! - levels.get(progressionId!)!.rungmark;
  });
  // The hardest step in the two coming weeks has to be above the rider's level, but by less than
  // one. Eight weeks of assumed progress would push it higher.
  expect(Math.max(...stepsUp)).toBeGreaterThan(0.3);
  expect(Math.max(...stepsUp)).toBeLessThan(1);
});

it('a plan lifts the level of a zone in which the rider has only marked a workout as done, and a new FTP leaves it', async () => {
  const isEasy = ({ progressionId, rungmark }: CatalogueWorkout) =>
    progressionId === ProgressionId.Tempo && rungmark! < 2;
  const { id: workoutId } = workoutCatalogue().workouts.all().find(isEasy)!;
  // Hides the global Date within this test, so that the name can serve as the field of the
  // request.
  const Date = day(0, -1);
  await call('PUT', 'v3/plannedactivities', { id: 'done', created: Date, Date, workoutId, isManualComplete: true });
  const { id } = await save({ ...INPUT, experienceLevel: CustomPlanExperienceLevel.High });
  const { levels } = customPlansOf(owner()).get(id)!.basis;
  await call('PUT', 'v4/members', { Ftp: 350, FtpUpdated: day(0, 1), FtpSource: FitnessThresholdSource.ManualProfile });
  const level = levelsOf(owner()).get(ProgressionId.Tempo)!.rungmark;
  // The first number is the plan's basis and the second the stored level. A workout that is only
  // marked as done does not show a level, so basisOf takes the greater of the level and 3 + 1, and
  // beginAtExperience lifts the stored one to the same 4.
  expect([levels[ProgressionId.Tempo], level]).toEqual([4, 4]);
});

it('a zone in which the rider only marks workouts as done loses its level in a long break, also after a second plan', async () => {
  const tempo = workoutCatalogue()
    .workouts.all()
    .find(({ progressionId, rungmark }) => progressionId === ProgressionId.Tempo && rungmark! > 4)!;
  const level = () => levelsOf(owner()).get(ProgressionId.Tempo)!.rungmark;
  await save();
  for (const id of ['one', 'two', 'three'])
    await call('PUT', 'v3/plannedactivities', {
      id,
      created: day(0),
      Date: day(0),
      workoutId: tempo.id,
      isManualComplete: true,
    });
  const before = level();
  goTo(1);
  // Another start date makes the input differ, so planToAdd finds no known plan and
  // beginAtExperience runs a second time. That must neither raise nor lower a level that is
  // already above its floor.
  await save({ ...INPUT, startDate: day(1) });
  expect(level()).toBe(before);
  goTo(30);
  await call('POST', 'v1/cyclingrungmarks/decay');
  expect(level()).toBeLessThan(before);
});

it('a plan that follows an A race begins with the recovery, as previewed, until its start moves or the race is cancelled', async () => {
  // An A race on the Sunday before the plan. It is not among the plan's own races, so raceBefore
  // finds it.
  await call('PUT', 'v3/plannedactivities', { ...RACE, Date: day(0, -1) });
  const input = { ...INPUT, aEvents: [], noGoalEvents: { end: day(11) }, defaultVolume: CustomPlanVolume.High };
  const { body: preview } = await call('POST', 'v2/blueprint/preview', input);
  const { id, put, fetch } = await save(input, {});
  expect((await fetch()).Weeks).toEqual(preview.Weeks);
  const ridesIn = (week: number) => {
    const rides = calendar(({ date, workoutId }) => !!workoutId && date >= day(week) && date < day(week + 1));
    const hard = rides.filter((ride) => workoutOf(ride)!.progressionId !== ProgressionId.Endurance);
    return { from: rides[0]?.date, hard: hard.length };
  };
  // After the race on Sunday the first ride comes on Wednesday, and nothing but endurance follows
  // in that week.
  const recovery = { from: day(0, 2), hard: 0 };
  expect(ridesIn(0)).toEqual(recovery);
  await put('custom-plan', { input: { ...input, name: 'Summer' } });
  expect(ridesIn(0)).toEqual(recovery);

  const plans = customPlansOf(owner());
  const plan = plans.get(id);
  const [week] = marks(AnnotationTypes.CustomPlanWeek);
  plans.delete(id);
  // The annotation of a plan's week carries the whole plan in its data. Handing back that row must
  // restore the deleted plan unchanged, including the race before it.
  await call('PUT', 'v1/returnedrows', { table: 'Annotation', rows: [{ ...week, duration: '1.00:00:00' }] });
  expect(plans.get(id)).toEqual(plan);

  const start = (week: number) => call('POST', 'v2/blueprint/start-date', [{ id, start: day(week) }]);
  await start(1);
  // A start one week later leaves enough distance to the race, so the week is a normal one, from
  // Tuesday on and with three hard days.
  expect(ridesIn(1)).toEqual({ from: day(1, 1), hard: 3 });
  await call('PUT', 'v3/plannedactivities', { ...RACE, Id: 'later', Date: day(2) });
  await start(2);
  // A race on the very day of the start counts too, since raceBefore compares with "not later
  // than". The first ride again comes three days after the race: Monday to Thursday, as Sunday to
  // Wednesday before.
  expect(ridesIn(2)).toEqual({ from: day(2, 3), hard: 0 });
  await start(0);
  expect(ridesIn(0)).toEqual(recovery);
  await call('DELETE', 'v3/plannedactivities?id=race');
  // The input is unchanged; only the race is gone. An edit therefore has to look for the race
  // before the plan afresh.
  await put('custom-plan', { input });
  expect(ridesIn(0)).toEqual({ from: day(0, 1), hard: 3 });
});

it('lets a masters rider choose among masters plans in every block', async () => {
  const polarizedBuild = 252;
  const planChanges = [{ start: day(4), end: day(11), change: polarizedBuild }];
  const { body: preview } = await call('POST', 'v2/blueprint/preview', { ...INPUT, planChanges, useMastersPlan: true });
  const options: { name: string }[] = preview.PlanOptions[polarizedBuild];
  expect(options.filter(({ name }) => !/Masters|Polarized/.test(name))).toEqual([]);
  // Without this, an empty list of options would satisfy the check above.
  expect(options.length).toBeGreaterThan(1);
});

it('gives a masters rider two hard days in each coming week, and the third back again', async () => {
  const input = { ...INPUT, experienceLevel: CustomPlanExperienceLevel.Mid };
  const { put } = await save(input);
  goTo(1);
  // Only date and workout are compared, which is what turning back has to restore.
  const rides = () => calendar().map(({ date, workoutId }) => ({ date, workoutId }));
  const hardDays = (week: number) =>
    calendar(({ date }) => date >= day(week) && date < day(week + 1)).filter(
      ({ workoutId }) => workoutCatalogue().workouts.get(workoutId!)!.progressionId !== ProgressionId.Endurance,
    ).length;
  const before = rides();

  await put('toggle-masters', { input: { ...input, useMastersPlan: true } });
  // Today is the Monday of week 1, so week 0 is past and keeps its three hard days, while week 1
  // counts as coming in full.
  expect([0, 1, 9].map(hardDays)).toEqual([3, 2, 2]);
  await put('toggle-masters', { input });
  expect(rides()).toEqual(before);
});

it('names the time off that has not ended by the start of a plan', async () => {
  const note = (id: string, typeId: AnnotationTypes, date: string) =>
    call('PUT', 'v4/annotations', { id, typeId, date, title: id, created: day(0), duration: '3.00:00:00' });
  // Each lasts three days. The first covers Friday to Sunday and is over when week 1 begins; the
  // second covers Saturday to Monday and reaches into it. The third lies later but is a note, not
  // time off.
  await note('over', AnnotationTypes.TimeOff, day(0, 4));
  await note('ill', AnnotationTypes.Sickness, day(0, 5));
  await note('remark', AnnotationTypes.Note, day(2));
  expect(await read(`v2/blueprint/existing-vacations?startDate=${day(1)}`)).toEqual([{ Id: 'ill' }]);
});

it('changes only what a setting concerns', async () => {
  const { id, put } = await save();
  // An edit that alters nothing must write nothing, or devices would fetch the whole plan again.
  expect((await put('toggle-masters', { input: INPUT })).Activities).toEqual({ AddedOrModified: [], Deleted: [] });
  const { Activities } = await put('ftp-evaluation-mode', { input: { ...INPUT, ftpEvaluationMode: 1 } });
  // The tests fall on the Tuesday of the first week of the first three blocks. No other activity
  // may appear in the answer.
  expect(Activities.AddedOrModified).toMatchObject(
    [0, 4, 8].map((week) => ({ Date: day(week, 1), WorkoutId: RAMP_TEST_ID })),
  );
  const { body } = await call('POST', `v2/blueprint/custom-plan-name?customPlanId=${id}`, { updatedName: 'Summer' });
  expect(marks(AnnotationTypes.CustomPlanStart)).toMatchObject([
    { title: 'Summer', id: body.Annotations.AddedOrModified[0].Id },
  ]);
});

it('offers to take in a race that is saved within the plan, and makes room for it', async () => {
  const { id, fetch } = await save();
  const race = { ...RACE, Id: 'second', Date: day(5, 5), RacePriority: RacePriority.B };
  const offer = async () => (await call('PUT', 'v3/plannedactivities', race)).body;
  expect(await offer()).toMatchObject({ CanAddToCustomPlan: true, CustomPlanId: id });
  // Room for a race on Saturday may be made from Thursday of that week up to and including the
  // Monday after. Everything outside that span has to stay.
  const isElsewhere = ({ date, racePriority }: PlannedActivity) => !racePriority && (date < day(5, 3) || date > day(6));
  const before = calendar(isElsewhere);

  expect((await call('PUT', 'v2/blueprint/add-race?plannedActivityId=second', {})).body.CustomPlanId).toBe(id);
  expect(calendar(({ date }) => date === race.Date)).toMatchObject([{ id: 'second', customPlanId: id }]);
  expect(calendar(({ date }) => date === day(5, 4))).toHaveLength(1);
  expect(calendar(isElsewhere)).toEqual(before);
  expect((await fetch()).Input.BEvents).toMatchObject([{ id: 'second', discipline: 1 }]);
  // The same request again: the race already belongs to the plan, so there is nothing left to
  // offer.
  expect(await offer()).toMatchObject({ CanAddToCustomPlan: false });
});

it('plans swims in the unit of the rider', async () => {
  const race = { id: 'race', date: day(15, 6), discipline: Discipline.SprintTriathlon };
  const swims = async (IsMetric: boolean) => {
    const { members } = current.service.accounts;
    members.set(robin.member.Id, { ...members.get(robin.member.Id)!, IsMetric });
    const input = { ...INPUT, name: `${IsMetric}`, discipline: race.discipline, aEvents: [race] };
    // Openers differ between the two on purpose. planToAdd ignores the name when it looks for an
    // equal input, so without another difference the second call would give back the first plan,
    // still in metres.
    const { id } = await save({ ...input, useOpeners: IsMetric }, {});
    return calendar((each) => each.customPlanId === id && each.type === ActivityType.Swimming);
  };
  const [metres, yards] = [(await swims(true))[0]!.distance!, (await swims(false))[0]!.distance!];
  // A metre is about 1.0936 yards. The same swim therefore has a number that is larger by this
  // factor, within half a hundredth.
  expect(yards / metres).toBeCloseTo(1.094, 2);
});

it('keeps a triathlon whole, and turns to masters only after the next recovery week', async () => {
  const discipline = Discipline.OlympicTriathlon;
  const legs = [3, 1, 2].map((Type) => ({
    ...RACE,
    Id: `leg-${Type}`,
    Type,
    Date: day(27, 6),
    Discipline: discipline,
  }));
  const triathlon = { PlannedActivityGroupId: 'tri', IsTri: true, TargetDiscipline: discipline, RacePriority: 3 };
  // The legs share one stage event, through which the plan recognises them as a single race.
  const aEvents = legs.map(({ Id, Date: date }) => ({ id: Id, stageEventId: 'tri', date, discipline }));
  const input = { ...INPUT, discipline, aEvents };
  const { put, fetch } = await save(input, { stageEvents: [{ ...triathlon, Activities: legs }] });
  const whole = [{ ...triathlon, Activities: legs.map(({ Id }) => ({ Id })) }];
  expect(await read(`v2/blueprint/existing-events?startDate=${day(0)}`)).toMatchObject({
    Events: [],
    StageEventModels: whole,
  });

  goTo(9, 2);
  const before = calendar(({ date }) => date < day(12));
  // Today lies in week 9 and the next recovery week is week 11. Up to its end the former rhythm
  // holds, so the calendar before week 12 must not change.
  await put('reapply-tri-masters-plan', { input: { ...input, useMastersPlan: true } });
  expect(calendar(({ date }) => date < day(12))).toEqual(before);
  const { Weeks, StageEvents } = await fetch();
  expect(StageEvents).toMatchObject(whole);
  expect(Weeks.map(({ IsMasters }: { IsMasters: boolean }) => IsMasters).indexOf(true)).toBe(12);
  // One sign for each week. Recovery comes every fourth week up to week 11 and every third from
  // week 12 on, in weeks 14, 17, 20 and 23.
  expect(Weeks.map((week: { IsRecoveryWeek: boolean }) => (week.IsRecoveryWeek ? 'r' : '-')).join('')).toBe(
    '---r---r---r--r--r--r--r----',
  );
});

it("schedules a catalogue plan as the rider was shown it, and moves its start out of another plan's way", async () => {
  const planned = () => calendar(({ workoutId }) => !!workoutId);
  // An A race just before the start. raceBefore gives null for a plan of the catalogue, so the
  // first week must not turn into recovery.
  await call('PUT', 'v3/plannedactivities', { ...RACE, Date: day(0, -1) });
  goTo(0, 2);
  const scheduling = { planId: 1100, startingWeek: day(0, 2) };
  await call('POST', 'v2/plannedactivitygroups', scheduling);
  // Sent twice on purpose: the second request has to find the first plan, or each workout would be
  // there twice.
  await call('POST', 'v2/plannedactivitygroups', scheduling);
  const shown = await read('v2/plans/adapted-ad-hoc-plan/1100');
  expect(planned().map(({ workoutId }) => workoutId)).toEqual(shown.workouts.map(({ id }: { id: number }) => id));
  const [{ id, plannedActivityGroupId }] = await read('v1/customplans/current');
  expect(await read(`v2/blueprint/ad-hoc-plan?plannedActivityGroupId=${plannedActivityGroupId}`)).toMatchObject({
    CustomPlanId: id,
    Input: { AdHocPlanId: 1100, Discipline: Discipline.AdHocPlan },
  });

  // Four weeks later is 28 days, and each workout has to keep its weekday and its place.
  const workouts = planned().map(({ date, workoutId }) => [addDays(date, 28), workoutId]);
  await call('POST', 'v2/blueprint/start-date', [{ Id: id, Start: day(4) }]);
  expect(planned().map(({ date, workoutId }) => [date, workoutId])).toEqual(workouts);
  const twice = await call(
    'POST',
    'v2/blueprint/start-date',
    [4, 8, 4].map((week) => ({ id, start: day(week) })),
  );
  // The plan already starts in week 4. The detour by week 8 within one request ends where it
  // began, so only the final state counts and nothing is reported as changed.
  expect(twice.body.Activities.AddedOrModified).toEqual([]);
  expect(marks(AnnotationTypes.PlanStart)[0]!.date).toBe(day(4));
  expect(await read('v1/customplans/current')).toMatchObject([{ start: '2027-02-01T00:00:00' }]);
});

it('a catalogue plan that is added again after its weeks were cleared fills them again', async () => {
  const add = () => call('POST', 'v2/plannedactivitygroups', { planId: 1100, startingWeek: day(0) });
  await add();
  const planned = calendar().map(({ id }) => id);
  await call('PUT', `v1/calendarscheduling/clear?startDate=${day(0)}&endDate=${day(30)}`, {});
  // The same ids have to return, not copies under new ones. Both lists are sorted because the
  // order of the answer does not matter here.
  expect((await add()).body.Activities.map(({ Id }: { Id: string }) => Id).toSorted()).toEqual(planned.toSorted());
});

it('leaves the race and what was done when a plan is deleted', async () => {
  const { plannedActivityGroupId } = await save();
  const done = calendar()[0]!;
  plannedActivitiesOf(owner()).set(done.id, { ...done, isManualComplete: true });
  await call('DELETE', `v2/plannedactivitygroups?groupId=${plannedActivityGroupId}`);
  // Exactly these two remain, and neither refers to the deleted plan or its group any longer.
  expect(calendar()).toMatchObject(
    [done.id, 'race'].map((id) => ({ id, customPlanId: null, plannedActivityGroupId: null })),
  );
  for (const path of ['v1/customplans/current', 'v1/customplanphases', 'v4/annotations'])
    expect(await read(path)).toEqual([]);
});

it('refuses a plan of more than five years before it lays its weeks out, wherever it comes from', async () => {
  const { id, put, fetch } = await save();
  const start = '1890-01-06T00:00:00.000Z';
  // The race is in 2027, so this start asks for thousands of weeks, against the limit of 5 * 53 =
  // 265 in blocksOf.
  expect((await call('POST', 'v2/blueprint/start-date', [{ id, start }])).status).toBe(400);

  const [week] = marks(AnnotationTypes.CustomPlanWeek);
  const { plan } = week!.data as { plan: CustomPlan };
  // Makes a row that would restore a plan of its own: the id is replaced in the row and in the
  // plan within it.
  const rowOf = (id: string, startDate: string) => {
    const data = { plan: { ...plan, id, input: { ...plan.input, startDate } } };
    return { ...week, id, duration: '1.00:00:00', data };
  };
  // Many long ones would take as long as one that is too long.
  const long = ['a', 'b', 'c', 'd', 'e'].map((each) => rowOf(each, day(-240)));
  const rows = [rowOf('too-long', start), ...long];
  const returned = await call('PUT', 'v1/returnedrows', { table: 'Annotation', rows });
  // Each long plan runs from week -240 to week 15, about 256 weeks, which is within the limit for
  // one. Four are taken and the fifth is refused, so the work of a request is limited as a whole
  // too.
  expect(returned.body).toEqual({ refused: ['too-long', 'e'] });
  // The refused start must not have reached the stored plan: it can still be laid out and edited.
  await put('ftp-evaluation-mode', { input: { ...INPUT, name: 'Still here' } });
  expect(await fetch()).toMatchObject({ Input: { Name: 'Still here' } });
});

it.each([
  ['built for the rider', save],
  ['of the catalogue', () => call('POST', 'v2/plannedactivitygroups', { planId: 1100, startingWeek: day(0, 2) })],
])('puts a plan %s that an earlier version has made into its first week', async (_, add) => {
  await add();
  // A plan built for the rider marks its weeks with one type and a plan of the catalogue with the
  // other, so both are read together.
  const weeks = () => [...marks(AnnotationTypes.CustomPlanWeek), ...marks(AnnotationTypes.PlanWeek)];
  const before = weeks().map(({ id, data }) => ({ id, data }));
  for (const week of weeks()) annotationsOf(owner()).set(week.id, { ...week, data: null });
  // With the data emptied and this row gone, the store looks as it did before the update, and the
  // restart has to fill the data in again.
  current.service.data.table('FollowedCatalogue').delete('updated');
  await restart();
  expect(weeks()).toMatchObject(before);
});
