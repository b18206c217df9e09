/*
 * Checks how a training plan offers changes to its coming workouts, and what happens once a rider
 * accepts, skips or undoes them. A plan is saved on day 0 of a faked clock, and a test then sends
 * rides, survey answers, FTP values or time off and reads the pending offer from the status route.
 * Accepting sends that offer back to be stored, and the calendar is compared with a snapshot taken
 * earlier. The rider, the snapshot and the clock are shared variables that are set up again before
 * each test, so a test that changes to another rider has to save a plan for that one first. Some
 * tests write to the stored tables directly to produce a state such as a moved or replaced
 * workout.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanVolume,
  FitnessThresholdSource,
  ProgressionId,
  RacePriority,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { plannedRider, WATTS } from '@testing/plannedRider';
import { noor, sam, sentRide, serviceForEachTest, robin } from '@testing/service';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { annotationsOf } from '../../calendar/annotations';
import { savePlannedActivity } from '../../calendar/changes';
import { addDays } from '../../calendar/days';
import { type CatalogueWorkout, workoutCatalogue } from '../../catalogue/workouts';
import { levelsOf } from '../../levels/updateLevels';
import { plannedActivitiesOf, planWorkout } from '../../tables/PlannedActivity';
import { customPlansOf } from '../CustomPlan';

/**
 * The service is read through current inside the hooks and tests. Taking it out of current here
 * would read it while the file loads, before any hook has run.
 */
const { call, current } = serviceForEachTest();

/** The plan begins on day 0, a Monday. Its first hard workout is on day 1. */
const day = (days: number) => addDays('2027-01-04T00:00:00.000Z', days);
/**
 * The hour may be a fraction: 9.5 gives 34,200,000 ms after midnight UTC, which is 9:30. Tests use
 * the hour to put events of one day in order, since offers depend on what came before or after a
 * decision.
 */
const goTo = (days: number, hour = 10) => vi.setSystemTime(Date.parse(day(days)) + hour * 3_600_000);

/**
 * Both variables are reassigned by tests that change to another rider. The helpers below read them
 * when they are called, so they follow the change, but the snapshot stays that of the former rider
 * unless the test takes a new one.
 */
let rider: ReturnType<typeof plannedRider>;
let planned: ReturnType<typeof rider.calendar>;
beforeEach(async () => {
  // Faking nothing but the date leaves real timers running, so that awaited work which depends on
  // a timeout still finishes.
  vi.useFakeTimers({ toFake: ['Date'] });
  goTo(0);
  rider = plannedRider(current.service);
  await rider.savePlan();
  // The snapshot has to be taken before any ride or offer, because tests use it as the plan in its
  // untouched state. The clock moves on to day 1, the first hard workout, only after that.
  planned = rider.calendar();
  goTo(1);
});
afterEach(() => void vi.useRealTimers());

/**
 * Reading the status stores no change in the calendar, which the test of accepted rides checks.
 * Tests can therefore ask for it as often as they like before they accept.
 */
const status = () => rider.send('GET', 'v1/customplans/adapt/status');
const pending = async (): Promise<string[]> => (await status()).PendingActivities;
/**
 * Dates are compared as whole strings, so this finds only activities whose date has exactly the
 * form that day produces. A day without training gives an empty list.
 */
const on = (days: number) => rider.calendar().filter(({ date }) => date === day(days));
/**
 * Reduces activities to pairs of date and workout. Comparisons of such pairs ignore levels, notes
 * and ids, but notice a workout that has moved, changed, vanished or come back.
 */
const workouts = (activities = rider.calendar()) => activities.map(({ date, workoutId }) => [date, workoutId]);
/**
 * The id is the same on each call, so a second call changes the time off that exists instead of
 * adding another. The first day counts: from 7 with 7 days covers days 7 to 13. This stores only
 * the annotation; the workouts stay where they are until the plan is laid around it or an offer is
 * accepted.
 */
const addTimeOff = (from: number, days: number) =>
  rider.send('PUT', 'v4/annotations', {
    id: 'away',
    created: day(0),
    date: day(from),
    duration: `${days}.00:00:00`,
    typeId: AnnotationTypes.TimeOff,
  });
/**
 * Writes the new date straight into the stored table and keeps the id, so no route takes part in
 * the move. The activity must exist for the given member, which is why tests with another rider
 * have to pass that one.
 */
const move = ({ id }: { readonly id: string }, days: number, { member } = robin) => {
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: member.Id });
  stored.set(id, { ...stored.get(id)!, date: day(days) });
};
/**
 * Goes through the service's own route, unlike the move above, so the service learns that the
 * rider has deleted the workout. Tests rely on this when they expect that it does not come back
 * later.
 */
const remove = ({ id }: { readonly id: string }) => rider.send('DELETE', `v3/plannedactivities?id=${id}`);
/** Lays the plan around the time off as it stands now. */
const follow = (change = '') => rider.send('PUT', `v1/customplans/adapt/vacation/away${change}`, {});
/**
 * With isUpdate=false the time off itself is deleted along with its effect on the plan. With
 * isUpdate=true the annotation stays, and the plan is laid again for its present length.
 */
const cancelTimeOff = () => follow('/revert?isUpdate=false');

/**
 * Fetches the plan's id first and then lets a minute pass, so that the acceptance is later than
 * whatever the test did at the current time. The ids handed in name workouts that the offer would
 * delete but the rider wants to keep.
 */
async function accept(deletedWorkoutsToKeep: string[] = []) {
  const { CustomPlanId } = await status();
  vi.setSystemTime(Date.now() + 60_000);
  return rider.send('PUT', `v1/customplans/${CustomPlanId}/adapt`, { deletedWorkoutsToKeep });
}

/** How the level of the next workout in the zone of the first hard one has moved. */
function shiftOfNext(): number {
  const first = planned.find(({ date }) => date === day(1))!;
  // Starts after day 2 to leave out the first hard workout itself. The workout is then looked up
  // by its id in the present calendar, so the result is its level now minus its planned level: 3.5
  // after 4.0 gives -0.5. This holds only while the snapshot belongs to the current rider.
  const next = planned.find(({ date, zone }) => date > day(2) && zone === first.zone)!;
  return rider.calendar().find(({ id }) => id === next.id)!.level - next.level;
}

it('a new plan has nothing pending, whatever happened before it, and neither has one that goes well', async () => {
  expect(await status()).toMatchObject({ AdaptationType: 0, Activities: { AddedOrModified: [], Deleted: [] } });
  await rider.ride(WATTS.passes, Answer.Hard);
  expect(await pending()).toEqual([]);

  const { workoutId } = rider.firstHardWorkout();
  // From here a second rider is used who has no plan yet. The activity of day 0 and the failed
  // ride both come before the plan is saved at noon of day 1, so neither may count against the new
  // plan.
  rider = plannedRider(current.service, noor);
  await rider.send('PUT', 'v3/plannedactivities', { id: 'own', created: day(0), date: day(0), workoutId });
  await rider.ride(WATTS.fails, Answer.Intensity);
  goTo(1, 12);
  await rider.savePlan();
  expect(await pending()).toEqual([]);
});

// The last column is the direction in which levels should move. Multiplying the shift by it lets
// one limit serve both cases: a shift of -0.5 after a failed ride and one of 0.5 after an easy
// ride both give 0.5, which is above 0.3.
it.each([
  ['a failed ride', WATTS.fails, Answer.Intensity, -1],
  ['an easy ride', WATTS.passes, Answer.Easy, 1],
  ['an easy ride somewhat below its targets', 0.92 * WATTS.passes, Answer.Easy, 1],
])('%s moves the coming workouts of its zone, once they are accepted', async (_, watts, answer, direction) => {
  await rider.ride(watts, answer);
  const before = rider.calendar();
  const offer = await status();
  // Asking for the offer must not change the calendar already. Only the acceptance further down
  // may do that.
  expect(rider.calendar()).toEqual(before);
  // Compares zones as sets, so it does not matter how many workouts are offered, but a single one
  // from another zone would fail the test.
  const zones = planned.filter(({ id }) => offer.PendingActivities.includes(id)).map(({ zone }) => zone);
  expect(new Set(zones)).toEqual(new Set([rider.firstHardWorkout().zone]));

  const { Activities } = await accept();
  expect(Activities.AddedOrModified).toMatchObject(
    offer.Activities.AddedOrModified.map(({ Id, WorkoutId }: Record<string, unknown>) => ({ Id, WorkoutId })),
  );
  expect(direction * shiftOfNext()).toBeGreaterThan(0.3);
  expect(await pending()).toEqual([]);
  expect(await rider.send('GET', 'v1/customplans/history')).toHaveLength(1);
  // Compares by position, which works because this adaptation neither adds nor removes workouts. A
  // planned hour may shrink to 40 minutes but not below.
  const shortened = rider
    .calendar()
    .filter(({ duration }, position) => duration < (2 / 3) * planned[position]!.duration);
  expect(shortened).toEqual([]);
});

// The counterpart to the ride at 92 percent above: the answer alone does not raise levels when the
// power was as low as in a failed ride.
it('an easy ride far below its targets moves no workout', async () => {
  await rider.ride(WATTS.fails, Answer.Easy);
  expect(await pending()).toEqual([]);
});

it('after an easy ride the next workout of the zone lies at most one level higher, and none costs less stress', async () => {
  await rider.ride(WATTS.passes, Answer.Easy);
  await accept();
  // The first two workouts of the zone are the one just ridden and the one after it. The step
  // between them must be noticeable, yet no larger than one whole level.
  const [ridden, next] = rider.calendar().filter(({ zone }) => zone === rider.firstHardWorkout().zone);
  expect(next!.level - ridden!.level).toBeGreaterThan(0.3);
  expect(next!.level - ridden!.level).toBeLessThanOrEqual(1);
  // Stress is matched by id, because the workout behind an id may have been replaced. Up to five
  // percent less is tolerated: a planned 60 may become 57, but not 56.
  const before = new Map(planned.map(({ id, stressEstimateValue }) => [id, stressEstimateValue]));
  const lighter = rider.calendar().filter((each) => each.stressEstimateValue < 0.95 * before.get(each.id)!);
  expect(lighter).toEqual([]);
});

/** The training days of the catalogue, with what the rider wants of each ride. */
const ridesWith = (wish: object) =>
  [0, 1, 2, 3, 4, 5, 6].map((weekday) => [{ day: weekday, activityType: ActivityType.Cycling, ...wish }]);

it('harder workouts keep the time that the rider has chosen, for all days or for one', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ defaultTrainingDays: ridesWith({ preferredDuration: 50 }) });
  const { id, zone } = on(8)[0]!;
  // Looks for a workout of 75 minutes in the same zone below level 3. The low level leaves room
  // for the easy ride to raise it, and the length differs clearly from the 50 minutes chosen for
  // the other days.
  const isLong = ({ progressionId, duration, rungmark }: CatalogueWorkout) =>
    progressionId === zone && duration === 75 * 60 && rungmark! < 3;
  const chosen = workoutCatalogue().workouts.all().find(isLong)!;
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: noor.member.Id });
  stored.set(id, { ...stored.get(id)!, ...planWorkout(chosen) });
  goTo(1);
  await rider.ride(WATTS.passes, Answer.Easy);
  await accept();
  expect(on(8)[0]!.level).toBeGreaterThan(chosen.rungmark!);
  // Anything above 55 minutes counts as long. Exactly one such workout may remain, the replaced
  // one with its 75 minutes, so the harder workouts elsewhere have kept to about the 50 that were
  // asked for.
  const long = rider.calendar().filter(({ duration }) => duration > 55 * 60);
  expect(long).toMatchObject([{ id, duration: chosen.duration }]);
});

const raceOn = (days: number) => ({ id: 'race', date: day(days), discipline: CustomPlanDiscipline.RollingRoadRace });

it.each([
  ['an easy ride', WATTS.passes, Answer.Easy],
  ['a failed ride', WATTS.fails, Answer.Intensity],
])('after %s, the taper still is easier than the weeks before it', async (_, watts, answer) => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid, aEvents: [raceOn(33)] });
  goTo(1);
  await rider.ride(watts, answer);
  await accept();
  // With the race on day 33, day 22 lies in the taper and day 15 in the week before it. Both must
  // train the same zone, which the next line checks, as levels of different zones could not be
  // compared here.
  const [last, taper] = [15, 22].map((days) => on(days)[0]!);
  expect(taper!.zone).toBe(last!.zone);
  expect(last!.level - taper!.level).toBeGreaterThan(0.5);
});

it('an easy ride in the taper makes no other workout before the race harder', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High, aEvents: [raceOn(12)] });
  // The race day itself is left out. The function is called once before and once after the
  // acceptance, so the two lists cover the same days.
  const beforeRace = () => workouts(rider.calendar().filter(({ date }) => date < day(12)));
  const before = beforeRace();
  goTo(1);
  await rider.ride(WATTS.passes, Answer.Easy);
  await accept();
  expect(beforeRace()).toEqual(before);
});

it('where nothing fits better than the next workout, an easy ride raises the ones after it', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid, defaultVolume: CustomPlanVolume.Low });
  goTo(1);
  await rider.ride(WATTS.passes, Answer.Easy);
  expect(await pending()).not.toEqual([]);
});

it('an accepted adaptation outlasts another day for a ride, and is offered again for workouts that are laid anew', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid, noGoalEvents: { end: day(7 * 23) } });
  goTo(1);
  await rider.ride(WATTS.fails, Answer.Intensity);
  const { CustomPlanId, PendingActivities: adapted } = await status();
  await accept();
  const before = rider.calendar();

  const path = `v2/blueprint/custom-plan?customPlanId=${CustomPlanId}`;
  const { Input, Phases } = await rider.send('GET', path);
  const { Start: start, End: end } = Phases[0];
  // The position in the change list is the new weekday, while the day inside each ride names the
  // weekday it comes from. The ride of weekday 5 stands at position 6, so it moves from Saturday
  // to Sunday and stays the same ride.
  const arrange = (preferredDuration?: number) => {
    const ride = (weekday: number) => [{ day: weekday, activityType: ActivityType.Cycling, preferredDuration }];
    const TrainingDayChanges = [{ start, end, change: [[], ride(1), [], ride(3), [], [], ride(5)] }];
    return rider.send('PUT', path, { input: { ...Input, TrainingDayChanges }, editPhaseDate: start });
  };
  await arrange();
  // Builds the expected calendar by hand: only rides that come from weekday 5 and lie before the
  // end of the phase move on by one day. The workouts, including those the failed ride made
  // easier, must otherwise be the same.
  const isMoved = ({ date, originalDayOfWeek }: (typeof before)[number]) => originalDayOfWeek === 5 && date < end;
  const moved = before.map((each) => (isMoved(each) ? { ...each, date: addDays(each.date, 1) } : each));
  expect([workouts(), await pending()]).toEqual([workouts(moved), []]);

  // A preferred duration makes the service choose workouts anew for these days, unlike the mere
  // change of weekday before. The accepted adaptation is lost for them, and so the failed ride is
  // a reason to offer it again.
  await arrange(45);
  expect(await pending()).toContain(adapted[0]);
});

it('a ride whose new day has passed stays as it is in its week, however easy that day had to be', async () => {
  const fields = { id: 'ill', created: day(0), date: day(6), duration: '2.00:00:00', typeId: AnnotationTypes.Sickness };
  await rider.send('PUT', 'v4/annotations', fields);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/ill', {});
  // On day 10 the ride of day 12 would have to go to day 9, because the new arrangement puts
  // weekday 5 on weekday 2. That day has passed, so it stays on day 12, while in the next week the
  // same ride is found on day 16.
  goTo(10);
  const before = workouts(on(12));
  const [{ id }] = await rider.send('GET', 'v1/customplans/current');
  const path = `v2/blueprint/custom-plan?customPlanId=${id}`;
  const { Input, Phases } = await rider.send('GET', path);
  const { Start: start, End: end } = Phases[0];
  const ride = (weekday: number) => [{ day: weekday, activityType: ActivityType.Cycling }];
  const TrainingDayChanges = [{ start, end, change: [[], ride(1), ride(5), ride(3), [], [], []] }];
  await rider.send('PUT', path, { input: { ...Input, TrainingDayChanges }, editPhaseDate: start });
  expect([workouts(on(12)), on(16).length]).toEqual([before, 1]);
});

it('an offer that could not begin with the next workouts of the zone waits', async () => {
  const { id, zone } = rider.firstHardWorkout();
  // Removes the other workouts of the zone for five weeks, so that the nearest one a failed ride
  // could change is at least 35 days away. An offer that starts so late is held back.
  for (const { date, id: other } of planned.filter((each) => each.zone === zone && each.id !== id))
    if (date < day(35)) await rider.send('DELETE', `v3/plannedactivities?id=${other}`);
  await rider.ride(WATTS.fails, Answer.Intensity);
  expect(await pending()).toEqual([]);
});

it('a ride that illness spoilt makes the hard rides of the next three days easy, with or without day colours', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid });
  // The snapshot has to be taken again here, because the one from the hook belongs to the other
  // rider and would give the wrong days for comparison.
  planned = rider.calendar();
  goTo(1);
  await rider.send('PUT', 'v1/membersettings', { id: 'isDlEnabled', value: false });
  await rider.ride(WATTS.fails, Answer.Sick);
  await accept();
  // Endurance rides count as hard only above 3900 seconds, that is 65 minutes. An easy replacement
  // must therefore be both in the right zone and short enough.
  const hard = ({ zone, duration }: (typeof planned)[number]) => zone !== ProgressionId.Endurance || duration > 3900;
  // Gives one flag for each of days 2 to 5. The ride on day 1 affects days 2, 3 and 4, so the hard
  // ride of day 3 turns easy while that of day 5 stays as planned.
  const isHardOn = (activities: typeof planned) =>
    [2, 3, 4, 5].map((days) => activities.some((each) => each.date === day(days) && hard(each)));
  expect([isHardOn(planned), isHardOn(rider.calendar())]).toEqual([
    [false, true, false, true],
    [false, false, false, true],
  ]);
  expect(await pending()).toEqual([]);
});

it('an illness does not hide that the ride before it was too hard', async () => {
  await rider.ride(WATTS.fails, Answer.Intensity);
  // The second ride comes two hours later on the same day. If only the latest answer counted, the
  // failed first ride would be lost and the level would not fall.
  goTo(1, 12);
  await rider.ride(WATTS.fails, Answer.Sick);
  await accept();
  expect(shiftOfNext()).toBeLessThan(-0.3);
});

it('the rides that an illness makes easy differ from each other', async () => {
  goTo(5);
  await rider.ride(WATTS.fails, Answer.Sick);
  await accept();
  // Day 8 is the last of the three days after the ride on day 5, so both workouts fall under the
  // same illness. They may share the zone but not the workout.
  const [first, second] = [5, 8].flatMap(on);
  expect([first!.zone, second!.zone]).toEqual([ProgressionId.Endurance, ProgressionId.Endurance]);
  expect(first!.workoutId).not.toBe(second!.workoutId);
});

const enterFtp = (Ftp: number) => rider.send('PUT', 'v4/members', { Ftp, FtpUpdated: new Date().toISOString() });

/** The rider's FTP was 198. */
async function adaptToFtp(Ftp: number): Promise<void> {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  goTo(0, 12);
  await rider.ride(WATTS.passes);
  goTo(0, 18);
  await enterFtp(Ftp);
  await accept();
  goTo(1);
}

// The last column is the lowest level expected for day 8 after the correction. A failed ride in
// between must still be felt, so 2.5 is enough there instead of 4, though both lie above the level
// below 2 that the mistyped value produced.
it.each([
  ['once that is corrected', false, 4],
  ['by less if the rider has failed at it', true, 2.5],
])('workouts that became easy through a mistyped FTP are offered harder again, %s', async (_, hasFailed, least) => {
  await adaptToFtp(425);
  expect(on(8)[0]!.level).toBeLessThan(2);
  if (hasFailed) await rider.ride(WATTS.fails, Answer.Intensity);
  await enterFtp(198);
  await accept();
  expect(on(8)[0]!.level).toBeGreaterThan(least);
  expect(await pending()).toEqual([]);
});

it('workouts that became easier after a failed ride stay so when the FTP is corrected by a watt', async () => {
  await adaptToFtp(210);
  await rider.ride(WATTS.fails, Answer.Intensity);
  await accept();
  // Going from 210 to 209 changes the targets by less than half a percent. Such a small correction
  // must not count as a reason to give back the levels that the failed ride has taken.
  await enterFtp(209);
  expect(await pending()).toEqual([]);
});

it('workouts that became easier after a failed ride stay so when the FTP is lowered twice on that day', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan();
  goTo(0, 12);
  await rider.ride(WATTS.fails, Answer.Intensity);
  await enterFtp(185);
  await accept();
  goTo(0, 18);
  // The first lowering was accepted together with the failed ride. The second one makes the same
  // watts harder again in relation to the FTP, yet it must not bring up a new offer.
  await enterFtp(170);
  expect(await pending()).toEqual([]);
});

it('workouts are offered easier again when a new FTP turns out higher still', async () => {
  await adaptToFtp(215);
  const { level } = on(8)[0]!;
  // The first raise to 215 has already been accepted, so the level remembered above is an adapted
  // one. The further 15 watts must take off more than another half level.
  await enterFtp(230);
  await accept();
  expect(on(8)[0]!.level).toBeLessThan(level - 0.5);
});

/**
 * Reads the rider's present level from the stored data, not from the plan. The member is fixed, so
 * this is valid only in tests that use that rider.
 */
const levelOf = (zone: ProgressionId) =>
  levelsOf({ data: current.service.data, memberId: noor.member.Id }).get(zone)!.rungmark;
/**
 * Raises the FTP from 198 by 20 watts, about ten percent.
 */
const raiseFtp = () => enterFtp(218);
const passAnaerobic = () => {
  // Accepts levels from 3.5 up to just below 4.5, since they are rounded before the comparison.
  const isFitting = ({ progressionId, rungmark }: CatalogueWorkout) =>
    progressionId === ProgressionId.Anaerobic && Math.round(rungmark!) === 4;
  const WorkoutId = workoutCatalogue().workouts.all().find(isFitting)!.id;
  return rider.ride(WATTS.passes, Answer.Moderate, { WorkoutId });
};

it.each([
  ['a very hard ride', [Answer.VeryHard, raiseFtp]],
  ['an easy ride', [Answer.Easy, raiseFtp]],
  ['an easy ride, and what a harder zone has added since', [Answer.Easy, raiseFtp, passAnaerobic]],
  ['a later ride that was given up for time', [Answer.Hard, raiseFtp, Answer.Time]],
])('a workout that a new FTP has made too hard fits again, despite %s', async (_, events) => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  // Each event happens an hour after the one before, starting at 10:00. Functions are called as
  // they are, while answers become rides; only a ride given up for time is ridden at the failing
  // power.
  for (const [position, event] of events.entries()) {
    goTo(1, 10 + position);
    if (typeof event === 'function') await event();
    else await rider.ride(event === Answer.Time ? WATTS.fails : WATTS.passes, event);
  }
  const { zone } = rider.firstHardWorkout();
  const level = levelOf(zone!);
  const next = () => rider.calendar().find((each) => each.date > day(1) && each.zone === zone)!.level;
  // First makes sure that the new FTP has really put the next workout out of reach, more than 1.2
  // levels above the rider. Without this check the limits after the acceptance could hold without
  // any adaptation.
  expect(next()).toBeGreaterThan(level + 1.2);
  await accept();
  expect(next()).toBeGreaterThan(level);
  expect(next()).toBeLessThan(level + 1.2);
  // So it is in the zones that the rider has never ridden.
  const soon = rider
    .calendar()
    .filter((each) => each.date > day(1) && each.date < day(14) && each.zone !== ProgressionId.Endurance);
  expect(Math.max(...soon.map((each) => each.level - levelOf(each.zone!)))).toBeLessThan(2);
});

it('a plan that has become easier comes back to a service that has lost it', async () => {
  await adaptToFtp(425);
  const owner = { data: current.service.data, memberId: noor.member.Id };
  const plans = customPlansOf(owner);
  const [plan] = plans.all();
  // A level below 1 shows that the plan really rests on values lowered by the new FTP. A plan with
  // ordinary levels could be equal after its return even if these values were lost.
  expect(Math.min(...Object.values(plan!.basis.levels))).toBeLessThan(1);
  plans.delete(plan!.id);
  // The annotations of the plan's weeks are what is sent back to the service. The plan found
  // afterwards must equal the deleted one in full, including the basis with its lowered levels, so
  // these rows have to carry enough to restore it.
  const rows = annotationsOf(owner)
    .all()
    .map((week) => ({ ...week, duration: '7.00:00:00' }));
  expect(await rider.send('PUT', 'v1/returnedrows', { table: 'Annotation', rows })).toEqual({ refused: [] });
  expect(plans.all()).toEqual([plan]);
});

it('an offer after a new FTP also changes what is trained only weeks later', async () => {
  const { SweetSpot, VO2Max } = ProgressionId;
  rider = plannedRider(current.service, noor);
  goTo(-1);
  // Rides workouts above level 5 in both zones the day before the plan begins, so that the plan
  // starts from high levels in each of them.
  for (const zone of [SweetSpot, VO2Max]) {
    const isFitting = ({ progressionId, rungmark }: CatalogueWorkout) => progressionId === zone && rungmark! > 5;
    const WorkoutId = workoutCatalogue().workouts.all().find(isFitting)!.id;
    const ride = { Id: `ride-${zone}`, MemberId: noor.member.Id, DateTime: day(-1), WorkoutId };
    await rider.send('PUT', 'v4/workoutrecords', sentRide(ride));
  }
  goTo(0);
  await rider.savePlan({ noGoalEvents: { end: day(7 * 23) } });
  const later = () => rider.calendar().find(({ zone }) => zone === VO2Max)!;
  // Guards the premise of the test: the first workout of this zone must lie more than four weeks
  // ahead, or the check at the end would say nothing about later training.
  expect(later().date > day(28)).toBe(true);
  goTo(0, 12);
  await raiseFtp();
  await accept();
  expect(later().level).toBeLessThan(levelOf(VO2Max) + 1);
});

it('after two missed weeks the plan takes up where the rider left it', async () => {
  goTo(14);
  expect(await status()).toMatchObject({
    AdaptationType: 1,
    SkippedWorkoutCount: planned.filter(({ date }) => date < day(14)).length,
  });
  await accept();
  // Looks only at the third week, days 14 to 20, and leaves out endurance rides, whose levels
  // could hide the drop in the hard ones.
  const hardest = (activities: typeof planned) =>
    Math.max(
      ...activities
        .filter(({ date, zone }) => date >= day(14) && date < day(21) && zone !== ProgressionId.Endurance)
        .map(({ level }) => level),
    );
  expect(hardest(rider.calendar())).toBeLessThan(hardest(planned));
  const missed = planned.filter(({ date }) => date < day(14)).map(({ workoutId }) => workoutId);
  // Day 15 repeats a workout that the rider has missed, so the plan resumes with training that was
  // left undone instead of going on as if it had been ridden.
  expect(missed).toContain(on(15)[0]!.workoutId);
  expect(await pending()).toEqual([]);
});

it('a missed workout that was easier than one that the rider has passed changes nothing', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid });
  goTo(1);
  await rider.ride(WATTS.passes, Answer.Hard);
  const { zone, level } = rider.firstHardWorkout();
  // Chooses a workout at least half a level below the one just passed, and puts it on day 3.
  // Missing it by day 4 tells nothing about the rider that the harder passed ride has not already
  // answered.
  const isLighter = ({ progressionId, rungmark }: CatalogueWorkout) =>
    progressionId === zone && rungmark! < level - 0.5;
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: noor.member.Id });
  const { id } = on(3)[0]!;
  stored.set(id, { ...stored.get(id)!, workoutId: workoutCatalogue().workouts.all().findLast(isLighter)!.id });
  goTo(4);
  expect(await status()).toMatchObject({ PendingActivities: [] });
});

it.each([
  ['not missed outside', true, 0],
  ['missed inside', false, 3],
])('workouts without a record are %s', async (_, useOutsideAlternatives, SkippedWorkoutCount) => {
  // This option is set for all seven weekdays, so no inside workout is left in the first case. On
  // day 7 the whole first week has passed without a record, which makes three missed workouts
  // inside and none outside.
  const cycling = (weekday: number) => [{ day: weekday, activityType: ActivityType.Cycling, useOutsideAlternatives }];
  const defaultTrainingDays = [0, 1, 2, 3, 4, 5, 6].map(cycling);
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid, defaultTrainingDays });
  goTo(7);
  expect(await status()).toMatchObject({ SkippedWorkoutCount });
});

it('a ride outside gets another one outside', async () => {
  const outside = (weekday: number) => [
    { day: weekday, activityType: ActivityType.Cycling, useOutsideAlternatives: true },
  ];
  const typeOf = ({ workoutId }: { workoutId: number | null }) => workoutCatalogue().workouts.get(workoutId!)?.type;
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ defaultTrainingDays: [0, 1, 2, 3, 4, 5, 6].map(outside) });
  const before = new Map(rider.calendar().map((each) => [each.id, typeOf(each)]));
  goTo(1);
  await rider.ride(WATTS.fails, Answer.Intensity);
  const { AddedOrModified: changed } = (await status()).Activities;
  const types = changed.map(({ Id, WorkoutId }: { Id: string; WorkoutId: number }) => [
    before.get(Id),
    typeOf({ workoutId: WorkoutId }),
  ]);
  // Without this check the loop below would pass for an empty offer. Types are compared with those
  // before the ride by id, as the offer may name a different workout for the same activity.
  expect(types).not.toEqual([]);
  for (const [former, next] of types) expect(next).toBe(former);
});

/**
 * Activities without a zone are left out along with endurance rides. The dates keep the order of
 * the calendar, which the tests below need to split them at the fifth week.
 */
const hardDaysOf = (activities: typeof planned) =>
  activities.filter(({ zone }) => zone && zone !== ProgressionId.Endurance).map(({ date }) => date);

/** The days of the ramp tests that are offered. */
async function offeredTests(): Promise<string[]> {
  const { AddedOrModified }: { AddedOrModified: { WorkoutId: number; Date: string }[] } = (await status()).Activities;
  // The property Date hides the global of that name inside the callback. Adding zero days brings
  // the date into the form that day returns, so that the results can be compared as strings.
  return AddedOrModified.flatMap(({ WorkoutId, Date }) => (WorkoutId === RAMP_TEST_ID ? addDays(Date, 0) : []));
}

/** Rides the workout of that day, and tells how many ramp tests are offered then. */
async function rideOn(date: string, answer = Answer.Easy): Promise<number> {
  // Sets the clock to 10:00 of the given day before looking for the workout, and asks for offers
  // only after the ride. The day must have a workout, and the ride always succeeds in power, so
  // the answer alone decides how hard it felt.
  vi.setSystemTime(Date.parse(date) + 10 * 3_600_000);
  const { workoutId } = rider.calendar().find((each) => each.date === date)!;
  await rider.ride(WATTS.passes, answer, { WorkoutId: workoutId });
  return (await offeredTests()).length;
}

it.each(['skips', 'deletes', 'misses'])(
  'after six weeks without a ride the plan goes on with a ramp test, which the rider %s',
  async (decision) => {
    await rider.ride(WATTS.passes, Answer.Hard);
    // Day 42 is 41 days after the ride on day 1, one short of six weeks. On day 43 the 42 days are
    // complete, and the test is offered for that same day.
    goTo(42);
    expect(await offeredTests()).toEqual([]);
    goTo(43, 8);
    expect(await offeredTests()).toEqual([day(43)]);
    // Whoever rides first, and looks at the offer then, still needs the test.
    await rider.ride(WATTS.passes, Answer.Hard, { WorkoutId: on(43)[0]!.workoutId });
    const [next] = await offeredTests();
    expect(next! > day(43)).toBe(true);
    if (decision === 'skips') await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(43) });
    else {
      await accept();
      if (decision === 'deletes') await remove(rider.calendar().find(({ workoutId }) => workoutId === RAMP_TEST_ID)!);
    }
    goTo(44);
    expect(await offeredTests()).toEqual([]);
    // Goes to the day after the offered test, so that it counts as missed if it was accepted and
    // not ridden. Only then is it offered again; skipping or deleting it was a decision, which
    // still holds.
    vi.setSystemTime(Date.parse(addDays(next!, 1)));
    expect(await offeredTests()).toHaveLength(decision === 'misses' ? 1 : 0);
  },
);

it('a ramp test that was skipped after weeks away is offered again after two weeks', async () => {
  await rider.ride(WATTS.passes, Answer.Hard);
  goTo(43);
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(43) });
  // Day 57 is 14 days after the skip and still quiet; the offer returns on day 58.
  goTo(57);
  expect(await offeredTests()).toEqual([]);
  goTo(58);
  expect(await offeredTests()).toHaveLength(1);
});

it.each([
  ['a new FTP', 270, {}],
  ['a plan for outside only', 0, { useOutsideAlternatives: true }],
])('after weeks away with %s, no ramp test is offered', async (_, ftp, wish) => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ defaultTrainingDays: ridesWith(wish) });
  goTo(1);
  await rider.ride(WATTS.passes, Answer.Hard);
  goTo(20);
  // A value of 0 means that no FTP is entered, so the second case differs only in its outside
  // workouts. In the first, the new FTP comes 23 days before the weeks away are over.
  if (ftp) await enterFtp(ftp);
  goTo(43);
  expect(await offeredTests()).toEqual([]);
});

it.each([
  [Answer.Easy, Answer.Moderate, 1],
  [Answer.Moderate, Answer.Moderate, 1],
  [Answer.Easy, Answer.Hard, 0],
  [Answer.None, Answer.None, 1],
  [Answer.None, Answer.Hard, 0],
])(
  'after four weeks of workouts that were %i and %i, a guessed FTP brings %i ramp tests',
  async (most, some, tests) => {
    rider = plannedRider(current.service, sam);
    goTo(0);
    await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
    const hardDays = hardDaysOf(rider.calendar());
    // The index of the first hard day from day 28 on is also the number of hard days in the first
    // four weeks. It serves both to cut off those weeks and to find the days that follow.
    const fifthWeek = hardDays.findIndex((date) => date >= day(28));
    for (const [position, date] of hardDays.slice(0, fifthWeek).entries()) {
      // Positions 2, 5, 8 and so on get the second answer, so about a third of the rides decide
      // between a guess that is clearly too low and one that may be right. No test may be offered
      // before the fifth week.
      expect(await rideOn(date, position % 3 === 2 ? some : most)).toBe(0);
    }
    // A guess can still be far off after a correction.
    const correction = { Ftp: 230, FtpSource: FitnessThresholdSource.AcceptedAutoAiDetection };
    await rider.send('PUT', 'v4/members', { ...correction, FtpUpdated: new Date().toISOString() });
    expect(await rideOn(hardDays[fifthWeek]!, most)).toBe(tests);

    // An A race need not belong to this plan.
    const race = { Id: 'race', Name: 'Hills', Created: day(0), Date: day(47), RacePriority: RacePriority.A };
    // The race is added as an activity of its own, outside the plan, on day 47. Once it is stored,
    // the next hard day must bring no ramp test, even in the cases that had one before.
    await rider.send('PUT', 'v3/plannedactivities', { ...race, Discipline: 1, Type: ActivityType.Cycling });
    expect(await rideOn(hardDays[fifthWeek + 1]!)).toBe(0);
  },
);

it.each(['accepted', 'skipped', 'answered by a new FTP'])(
  'a beginner for whom four weeks were easy is offered a ramp test, and none again once it is %s',
  async (decision) => {
    const hardDays = hardDaysOf(planned);
    const fifthWeek = hardDays.findIndex((date) => date >= day(28));
    for (const date of hardDays.slice(0, fifthWeek)) expect(await rideOn(date)).toBe(0);
    // Detections find two percent more every four weeks, which is no answer yet.
    await enterFtp(250);
    expect(await rideOn(hardDays[fifthWeek]!)).toBe(1);

    if (decision === 'skipped') {
      await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(29) });
      expect(await rideOn(hardDays[fifthWeek + 1]!)).toBe(0);
    } else if (decision === 'answered by a new FTP') {
      // This rise to 270 counts as an answer, in contrast to the 250 that was entered before the
      // offer appeared.
      await rider.send('PUT', 'v4/members', { Ftp: 270, FtpUpdated: new Date().toISOString() });
      expect(await rideOn(hardDays[fifthWeek + 1]!)).toBe(0);
    } else {
      await accept();
      const test = rider.calendar().find(({ workoutId }) => workoutId === RAMP_TEST_ID)!;
      // The ride of the current day is already done, so the test goes to the next hard day.
      // Deleting it there is a decision as well, and a further easy ride must not bring it back.
      expect(test.date).toBe(hardDays[fifthWeek + 1]);
      await rider.send('DELETE', `v3/plannedactivities?id=${test.id}`);
      expect(await rideOn(hardDays[fifthWeek + 2]!)).toBe(0);
    }
  },
);

it('after a long break that it was laid around, the plan steps back once', async () => {
  await addTimeOff(1, 12);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  // The time off covers days 1 to 12. On its last day nothing is offered yet; the step back
  // belongs to day 13, the first day on which the rider can train again.
  goTo(12);
  expect(await pending()).toEqual([]);
  goTo(13);
  // Adds up the levels of the three training days in the first full week after the break, so the
  // test asks for less training overall and not for a drop on each day.
  const load = () => [15, 17, 19].reduce((sum, days) => sum + on(days)[0]!.level, 0);
  const before = load();
  await accept();
  expect(load()).toBeLessThan(before);
  expect(await pending()).toEqual([]);
});

it('an adaptation that is skipped after a workout was marked as done stays away too', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  goTo(1, 8);
  await rider.ride(WATTS.passes, Answer.Hard);
  goTo(3, 8);
  await raiseFtp();
  const owner = { data: current.service.data, memberId: noor.member.Id };
  // Keeps the workout as it was before it was marked as done. Both saves below start from this
  // copy, so the second one differs from the first only in its notes.
  const todays = plannedActivitiesOf(owner).get(on(3)[0]!.id)!;
  savePlannedActivity(owner, { ...todays, isManualComplete: true });
  expect(await pending()).not.toEqual([]);
  goTo(3, 12);
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(3) });
  expect(await pending()).toEqual([]);
  goTo(3, 13);
  // Changing the notes of a finished workout and letting levels decay both touch stored data after
  // the skip. Neither is a new reason for an offer, so the skip must hold.
  savePlannedActivity(owner, { ...todays, isManualComplete: true, actualNotes: 'Windy' });
  await rider.send('POST', 'v1/cyclingrungmarks/decay');
  expect(await pending()).toEqual([]);
});

it('a skipped adaptation comes back only with a new reason', async () => {
  await rider.ride(WATTS.fails, Answer.Intensity);
  goTo(1, 12);
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(1) });
  expect(await pending()).toEqual([]);
  goTo(1, 14);
  await rider.ride(WATTS.fails, Answer.Intensity);
  expect(await pending()).not.toEqual([]);
});

it('the answer to a survey is no reason to offer an easier yellow day again', async () => {
  goTo(0, 12);
  await rider.ride(WATTS.passes, Answer.None, { Id: 'long', Tss: 350 });
  // The heavy ride on day 0 puts just the workout of the next day on offer. The survey answer
  // comes an hour after the skip and concerns the same ride, so its strain is already known.
  expect(await pending()).toEqual([on(1)[0]!.id]);
  goTo(0, 13);
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(0) });
  goTo(0, 14);
  await rider.answerSurvey('long', Answer.Hard);
  expect(await pending()).toEqual([]);
});

it('refuses to store anything but what was offered', async () => {
  await rider.ride(WATTS.fails, Answer.Intensity);
  const { CustomPlanId } = await status();
  await addTimeOff(7, 7);
  const before = rider.calendar();
  // The time off was entered after the status had been read, so the offer is no longer the one the
  // rider saw. The raw call is used because the rider's send rejects on an error status, while the
  // test needs to see the 409.
  expect((await call('PUT', `v1/customplans/${CustomPlanId}/adapt`, {})).status).toBe(409);
  expect(rider.calendar()).toEqual(before);
});

it('an offer still holds when the plan has got another name', async () => {
  move(
    planned.find(({ date }) => date === day(12))!,
    9,
  );
  await addTimeOff(7, 7);
  const { CustomPlanId } = await status();
  const name = { updatedName: 'Summer' };
  await rider.send('POST', `v2/blueprint/custom-plan-name?customPlanId=${CustomPlanId}`, name);
  expect((await call('PUT', `v1/customplans/${CustomPlanId}/adapt`, {})).status).toBe(200);
});

it('offers to free new time off, and leaves what the rider keeps', async () => {
  await addTimeOff(7, 7);
  const inside = planned.filter(({ date }) => date >= day(7) && date < day(14)).map(({ id }) => id);
  expect((await status()).DeletedPlannedActivitiesRampTestDays).toEqual(inside);
  // Keeps the first of the workouts inside the time off. The others must be reported as deleted,
  // and the time off as changed, since the plan is now laid around it.
  const { Activities, Annotations } = await accept([inside[0]!]);
  expect(Activities.Deleted).toEqual(inside.slice(1));
  expect(Annotations.AddedOrModified).toContainEqual({ Id: 'away' });
  expect(on(8)).toHaveLength(1);
  expect(await pending()).toEqual([]);

  await remove(on(8)[0]!);
  await cancelTimeOff();
  // Cancelling gives back what the offer has freed, but not the workout that was kept and then
  // deleted by the rider.
  expect(workouts()).toEqual(workouts(planned.filter(({ id }) => id !== inside[0])));
});

// Each entry holds the first day, the length and the day on which it is entered. In the third case
// days 5 to 7 are reported on day 5, and the same illness is extended to day 14 on day 15. In the
// last, days 5 to 12 leave out only days 13 and 14, which have no training.
it.each([
  ['on its first day', [[5, 10, 5]]],
  ['once it is over', [[5, 10, 15]]],
  [
    'as a short one at first',
    [
      [5, 3, 5],
      [5, 10, 15],
    ],
  ],
  [
    'without two days that have no training at first',
    [
      [5, 8, 5],
      [5, 10, 13],
    ],
  ],
])('an illness of ten days that is entered %s is followed by easy days', async (_, entries) => {
  // A day without workouts counts as easy too, because the check over an empty list is true. The
  // line below makes sure that days 15 and 19 begin with something harder.
  const isEasy = (days: number) => on(days).every(({ zone }) => zone === ProgressionId.Endurance);
  expect([isEasy(15), isEasy(19)]).toEqual([false, false]);
  for (const [from, days, entered] of entries) {
    goTo(entered!);
    const fields = { id: 'ill', created: day(0), date: day(from!), duration: `${days}.00:00:00` };
    await rider.send('PUT', 'v4/annotations', { ...fields, typeId: AnnotationTypes.Sickness });
    await accept();
  }
  expect([isEasy(15), isEasy(17), isEasy(19), await pending()]).toEqual([true, true, true, []]);
});

// The columns after the title give the day of the change, the new first day and the new length.
// Days 1 to 4 become days 1 to 5, or days 0 to 4 where it begins earlier. The plan must stay
// silent, even on the last day of the former range.
it.each([
  ['makes time off longer', 1, 1, 5],
  ['makes it longer on its last day', 5, 1, 5],
  ['lets it begin earlier', 1, 0, 5],
])('whoever %s is asked by the device, and not by the plan once more', async (_, changed, from, days) => {
  await addTimeOff(1, 4);
  await accept();
  goTo(changed);
  await addTimeOff(from, days);
  expect(await pending()).toEqual([]);
});

it('an illness that is told after the ride has arrived late spares the rider, too', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid });
  goTo(1);
  // The ride comes without an answer, so the skip that follows cannot have taken an illness into
  // account. The later answer is new knowledge, and the hard ride of day 3 is offered as an easy
  // one.
  await rider.ride(WATTS.fails, Answer.None, { Id: 'late', DateTime: day(1) });
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(1) });
  goTo(1, 12);
  expect(await pending()).toEqual([]);
  await rider.answerSurvey('late', Answer.Sick);
  expect(await pending()).toContain(on(3)[0]!.id);
});

// The functions in this table are made while the tests are collected, before a rider exists. They
// read the shared variable only when called, and so use the rider of the running test.
it.each([
  ['a failed ride', (DateTime: string) => rider.ride(WATTS.fails, Answer.None, { DateTime })],
  ['a higher FTP', (FtpUpdated: string) => rider.send('PUT', 'v4/members', { Ftp: 300, FtpUpdated })],
  ['the answer to a survey', (updated: string) => rider.answerSurvey('first', Answer.Easy, updated)],
])('%s that arrives after the rider has skipped an adaptation is news', async (_, arrive) => {
  await rider.ride(WATTS.passes, Answer.None, { Id: 'first', DateTime: day(0) });
  goTo(4, 9.5);
  // Takes the time 9:30, half an hour before the skip at 10:00. The news arrives at 10:15 but
  // carries the earlier time, so the service must judge by when it learned of it and not by the
  // time it is marked with.
  const time = new Date().toISOString();
  goTo(4);
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(4) });
  goTo(4, 10.25);
  expect(await pending()).toEqual([]);
  await arrive(time);
  expect(await pending()).not.toEqual([]);
  await accept();
  expect(await pending()).toEqual([]);
});

it('time off takes its days, and gives them back when it is shortened or deleted', async () => {
  const timeOff = () => rider.send('GET', 'v4/annotations?ids=away');
  await addTimeOff(7, 7);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  // Days 7 to 13 are empty, and day 15, the first training day after them, has become easy. The
  // annotation now carries the group id of the plan, which marks it as taken into account.
  expect([on(8), on(12), on(15)[0]!.zone]).toEqual([[], [], ProgressionId.Endurance]);
  expect(await timeOff()).toMatchObject([{ PlannedActivityGroupId: planned[0]!.plannedActivityGroupId }]);

  // Shortens the time off to days 7 and 8. The workout of day 12 comes back and day 15 is hard
  // again, so only what lies on those two days is still missing.
  await addTimeOff(7, 2);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=true', {});
  expect(workouts()).toEqual(workouts(planned.filter(({ date }) => date !== day(7) && date !== day(8))));
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=false', {});
  expect([workouts(), await timeOff()]).toEqual([workouts(planned), []]);
});

it('cancelled time off gives back the workout that the rider had chosen', async () => {
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  const { id } = on(8)[0]!;
  // Replaces the workout of day 8 by that of day 5 in the stored table. What is given back must be
  // this choice, so the calendar is remembered after the change and not taken from the plan.
  stored.set(id, { ...stored.get(id)!, workoutId: on(5)[0]!.workoutId });
  const before = rider.calendar();
  await addTimeOff(7, 4);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  expect(on(8)).toEqual([]);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=false', {});
  expect(workouts()).toEqual(workouts(before));
});

it('does not offer to free time off during which the rider wants to train on, until that is asked for', async () => {
  await addTimeOff(7, 7);
  // The time off stays in the calendar, but without the group id, which tells the service that
  // training goes on. The offer after the failed ride must therefore delete nothing in these days.
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=true', { adaptAroundVacation: false });
  expect([workouts(), await pending()]).toEqual([workouts(planned), []]);
  expect(await rider.send('GET', 'v4/annotations?ids=away')).toMatchObject([{ PlannedActivityGroupId: null }]);
  await rider.ride(WATTS.fails, Answer.Intensity);
  expect(await status()).toMatchObject({ DeletedPlannedActivitiesRampTestDays: [], AdaptationType: 2 });

  await addTimeOff(21, 7);
  // The refusal holds for that one period: newly entered days 21 to 27 are offered to be freed as
  // usual.
  expect((await status()).DeletedPlannedActivitiesRampTestDays).toContain(on(22)[0]!.id);
  await addTimeOff(7, 7);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  expect([on(8), on(12)]).toEqual([[], []]);
});

it('time off also takes days to which the rider has moved workouts, and gives them back', async () => {
  const [past, coming] = [on(1)[0]!, on(8)[0]!];
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  // Puts two workouts on day 10, one from day 1, which is past when the time off is entered on day
  // 2, and one from day 8, which is still to come. They need different treatment once day 10 is
  // taken.
  for (const { id } of [past, coming]) stored.set(id, { ...stored.get(id)!, date: day(10) });
  goTo(2);
  const before = on(10);
  await addTimeOff(9, 4);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  // One whose own day is still to come goes back there.
  expect([on(10), on(1), on(8).map(({ id }) => id)]).toEqual([[], [], [coming.id]]);
  // Extends the time off to days 8 to 12, so that the second workout has lost its own day as well
  // and neither has a place left.
  await addTimeOff(8, 5);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  expect(on(8)).toEqual([]);
  await rider.ride(WATTS.fails, Answer.Intensity);
  await accept();
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=false', {});
  // Compares ids without regard to order, and not workouts, because the accepted failed ride may
  // have replaced what stands behind them.
  expect(new Set(on(10).map(({ id }) => id))).toEqual(new Set(before.map(({ id }) => id)));
});

it('cancelled time off brings back nothing that the rider has deleted', async () => {
  const [moved, other] = [on(1)[0]!, on(8)[0]!];
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  stored.set(moved.id, { ...moved, date: day(10) });
  goTo(2);
  const takeTimeOff = async () => {
    await addTimeOff(8, 4);
    await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
    await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=false', {});
  };
  await takeTimeOff();
  for (const { id } of [moved, other]) await rider.send('DELETE', `v3/plannedactivities?id=${id}`);
  const before = rider.calendar();
  // Runs the same time off and cancellation a second time. The first run shows that nothing gets
  // lost by it, and this one that the service does not bring back from the plan what was deleted
  // in between.
  await takeTimeOff();
  expect(workouts()).toEqual(workouts(before));
});

// The two numbers are the day on which the workout was completed and the day on which the time off
// begins and is entered. They differ in the last case, where the completed workout lies just
// before the time off.
it.each([
  ['on its day', 1, 1],
  ['a day early', 0, 0],
  ['on the day before', 0, 1],
])('cancelled time off brings back no workout that was completed %s and then deleted', async (_, done, reported) => {
  const [first] = on(1);
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  stored.set(first!.id, { ...stored.get(first!.id)!, date: day(done), isManualComplete: true });
  goTo(reported, 12);
  await addTimeOff(reported, 4);
  await follow();
  // A completed workout stays on its day even if time off covers it. It disappears only when the
  // rider deletes it, and the cancellation must respect that.
  expect(on(done).map(({ id }) => id)).toContain(first!.id);
  await remove(first!);
  goTo(1, 12);
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(planned.filter(({ id }) => id !== first!.id)));
});

it('what the rider has moved stays there when its own day becomes free, and when that is taken back', async () => {
  const [moved, other] = [on(8)[0]!, on(10)[0]!];
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  // This local version hides the shared helper of the same name within the test.
  const move = ({ id }: typeof moved, days: number) => stored.set(id, { ...stored.get(id)!, date: day(days) });
  move(moved, 7);
  move(other, 11);
  const before = rider.calendar();
  // Days 8 to 10 contain the own days of both workouts but neither of their new ones, days 7 and
  // 11. There is nothing to free, so nothing is offered and laying the plan changes nothing.
  await addTimeOff(8, 3);
  expect(await pending()).toEqual([]);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away', {});
  expect(workouts()).toEqual(workouts(before));

  goTo(7);
  // It still counts as training of the plan.
  await rider.ride(WATTS.fails, Answer.Sick);
  expect(await pending()).toContain(moved.id);
  await rider.send('PUT', 'v1/customplans/adapt/vacation/away/revert?isUpdate=false', {});
  expect(workouts()).toEqual(workouts(before));
});

it('time off on one of two exchanged training days leaves the other with its one workout', async () => {
  const [first, second] = [on(8)[0]!, on(10)[0]!];
  move(first, 10);
  move(second, 8);
  const before = rider.calendar();
  // Day 8 holds the workout that belongs to day 10. When day 8 is taken, it cannot go home, as day
  // 10 is occupied by the other one; it has to leave instead of making two workouts there.
  const withoutSecond = workouts(before.filter(({ id }) => id !== second.id));
  await addTimeOff(8, 1);
  await follow();
  expect(workouts()).toEqual(withoutSecond);
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(before));

  // Takes both days first and then gives day 10 back. The result must be the same as if only day 8
  // had been taken from the start, so the exchange has to be remembered while both workouts are
  // away.
  await addTimeOff(8, 3);
  await follow();
  await addTimeOff(8, 1);
  await follow('/revert?isUpdate=true');
  expect(workouts()).toEqual(withoutSecond);
  await addTimeOff(8, 3);
  await follow();
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(before));
});

it('a block that is saved during time off forgets what the rider had exchanged before', async () => {
  const [first, second] = [on(8)[0]!, on(10)[0]!];
  move(first, 10);
  move(second, 8);
  await addTimeOff(8, 1);
  await follow();
  const [{ id }] = await rider.send('GET', 'v1/customplans/current');
  const path = `v2/blueprint/custom-plan?customPlanId=${id}`;
  const { Input } = await rider.send('GET', path);
  // Saves the plan with unchanged settings from day 8 on, which lays this block anew. The second
  // workout is then on day 10 again, and only the first is missing, as its own day 8 is still
  // taken.
  await rider.send('PUT', path, { input: Input, editPhaseDate: day(8) });
  expect(workouts()).toEqual(workouts(planned.filter((each) => each.id !== first.id)));
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(planned));
});

// The numbers describe the time off that replaces days 8 to 11. That first period covers both the
// workout's own day 8 and day 11, to which it was moved; the second gives back one or the other,
// and the rider deletes the workout after that.
it.each([
  ['out of the way of time off', 8, 1],
  ['to a day that time off takes', 10, 2],
  ['to a day that time off gives back', 8, 2],
])('a workout that was moved %s, and then deleted, does not come back', async (_, from, days) => {
  const moved = on(8)[0]!;
  move(moved, 11);
  await addTimeOff(8, 4);
  await follow();
  await addTimeOff(from, days);
  await follow();
  await remove(moved);
  const left = planned.filter(({ id }) => id !== moved.id);
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(left));
});

it('a workout that time off sent back to its own day, and that was deleted there, does not come back', async () => {
  const moved = on(8)[0]!;
  move(moved, 11);
  await addTimeOff(11, 1);
  await follow();
  expect(on(8)).toMatchObject([{ id: moved.id }]);
  await remove(moved);
  // Takes day 8 again, first as part of days 8 to 11 and then alone. Each change lays the plan
  // anew, and none may treat the deleted workout as one that is merely waiting for its day.
  for (const days of [4, 1]) {
    await addTimeOff(8, days);
    await follow();
  }
  await cancelTimeOff();
  expect(workouts()).toEqual(workouts(planned.filter(({ id }) => id !== moved.id)));
});

it('a moved workout that was made easy after time off is hard again once its own day is taken too, and without it', async () => {
  move(on(15)[0]!, 16);
  const before = workouts();
  // Compares the workout on day 16 with the one remembered there before the time off, by its id in
  // the catalogue.
  const isAsBefore = () => on(16)[0]!.workoutId === before.find(([date]) => date === day(16))![1];
  await addTimeOff(7, 7);
  await follow();
  expect(isAsBefore()).toBe(false);
  // Extends the time off by two days to day 15, the workout's own day. The expectation is that it
  // stands on day 16 unchanged, although that day now follows the time off directly.
  await addTimeOff(7, 9);
  await follow();
  expect(isAsBefore()).toBe(true);
  await cancelTimeOff();
  expect(workouts()).toEqual(before);
});

it("a workout that was chosen in place of the plan's is back after its day had to be easy for a while", async () => {
  const { id } = on(15)[0]!;
  const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  stored.set(id, { ...stored.get(id)!, workoutId: on(5)[0]!.workoutId });
  const before = workouts();
  await addTimeOff(7, 7);
  await follow();
  // Sends the whole activity as it stands, including the easy workout it has for now, but names
  // only the notes as changed. The easy workout must not be taken for a choice of the rider, or
  // the chosen one could not return.
  await rider.send('PUT', 'v3/plannedactivities', {
    ...on(15)[0],
    duration: undefined,
    notes: 'Early',
    changedFields: ['notes'],
  });
  await cancelTimeOff();
  expect(workouts()).toEqual(before);
  expect(on(15)).toMatchObject([{ notes: 'Early' }]);
});

describe("a workout that was chosen in place of the plan's, before its training day was exchanged with another,", () => {
  let chosen: number | null;
  let exchangeBack: () => Promise<unknown>;
  beforeEach(async () => {
    const [tuesday, saturday] = [on(8)[0]!, on(5)[0]!];
    chosen = saturday.workoutId;
    const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
    stored.set(tuesday.id, { ...stored.get(tuesday.id)!, workoutId: chosen });
    const [plan] = await rider.send('GET', 'v1/customplans/current');
    const path = `v2/blueprint/custom-plan?customPlanId=${plan.id}`;
    const { Input } = await rider.send('GET', path);
    const ride = (weekday: number) => [{ day: weekday, activityType: ActivityType.Cycling }];
    // Exchanges weekdays 1 and 5, so the activity of day 8 moves to day 12 together with the
    // workout chosen for it. The last line of this hook checks that before the tests build on it.
    const DefaultTrainingDays = [[], ride(5), [], ride(3), [], ride(1), []];
    await rider.send('PUT', path, { input: { ...Input, DefaultTrainingDays } });
    exchangeBack = () => rider.send('PUT', path, { input: Input });
    expect(on(12)).toMatchObject([{ workoutId: chosen }]);
  });

  it('is back after time off that began before the former day had passed', async () => {
    await addTimeOff(12, 1);
    await follow();
    // On day 9 the former day 8 has passed, and the plan is laid once more while day 12 is still
    // taken. The choice must survive this even though its first place can no longer be filled.
    goTo(9);
    await follow();
    await cancelTimeOff();
    expect(on(12)).toMatchObject([{ workoutId: chosen }]);
  });

  it('stays when the days are exchanged back and the former one has passed', async () => {
    // Exchanging the days back on day 12 would send the workout to day 8, which is over. It has to
    // stay where it is, with the choice kept.
    goTo(12);
    await exchangeBack();
    expect(on(12)).toMatchObject([{ workoutId: chosen }]);
  });
});

it('a moved workout that had to become easy stays so when its own day has passed', async () => {
  move(on(15)[0]!, 18);
  await addTimeOff(7, 7);
  await follow();
  // Remembered only after the plan was laid around the time off, so it contains the easy workout.
  // Laying it again on day 16, when the workout's own day 15 is over, must give the same result.
  const before = workouts();
  goTo(16);
  await follow();
  expect(workouts()).toEqual(before);
});

it('what the rider notes on a moved run that had to become easy stays', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ discipline: CustomPlanDiscipline.OlympicTriathlon });
  const run = on(10).find(({ type }) => type === ActivityType.Running)!;
  move(run, 12, noor);
  const fields = { id: 'away', created: day(0), date: day(2), duration: '5.00:00:00' };
  await rider.send('PUT', 'v4/annotations', { ...fields, typeId: AnnotationTypes.Sickness });
  await follow();
  const { id, created, date } = run;
  // The date sent here is the one from before the move, day 10, because the run was read earlier.
  // As only the notes are named as changed, the run must stay on day 12.
  await rider.send('PUT', 'v3/plannedactivities', { id, created, date, notes: 'With Tom', changedFields: ['notes'] });
  await follow();
  expect(on(12)).toContainEqual(expect.objectContaining({ id, notes: 'With Tom' }));
});

it('a workout that was moved to the eve of a race returns there after cancelled time off', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ bEvents: [{ id: 'race', date: day(13), discipline: CustomPlanDiscipline.Criterium }] });
  move(on(10)[0]!, 12, noor);
  const before = workouts();
  await addTimeOff(12, 1);
  await follow();
  expect(on(12)).toEqual([]);
  await cancelTimeOff();
  expect(workouts()).toEqual(before);
});

it('time off on the day on which a plan is made is no reason for easier workouts', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  goTo(0, 11);
  // The time off is entered an hour after the plan was saved and covers days 3 to 9. Laying the
  // plan around it is all that is needed, with no step back offered on top.
  await addTimeOff(3, 7);
  await follow();
  expect(await pending()).toEqual([]);
});

it('an easy day after an illness leaves a swim out, but none that was moved, and gives back none that was deleted', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ discipline: CustomPlanDiscipline.OlympicTriathlon });
  const fallIll = async () => {
    const fields = { id: 'away', created: day(0), date: day(5), duration: '2.00:00:00' };
    await rider.send('PUT', 'v4/annotations', { ...fields, typeId: AnnotationTypes.Sickness });
    await follow();
  };
  const swim = on(7)[0]!;
  await fallIll();
  expect(on(7)).toEqual([]);
  await cancelTimeOff();
  expect(on(7)).toMatchObject([{ id: swim.id }]);

  // From here the swim has been placed on day 8 by the rider. Only a swim on the easy day that the
  // plan gave it may be left out, so this one has to survive both the illness and its
  // cancellation.
  move(swim, 8, noor);
  const before = workouts();
  await fallIll();
  expect(on(8)).toContainEqual(expect.objectContaining({ id: swim.id }));
  await cancelTimeOff();
  expect(workouts()).toEqual(before);

  await remove(swim);
  await fallIll();
  await cancelTimeOff();
  // Day 7 stays empty although the illness is cancelled, and day 8 holds just its own workout.
  expect([on(7), on(8).length]).toEqual([[], 1]);
});

it('a swim that the rider keeps on an easy day leaves when time off takes that day', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  await rider.savePlan({ discipline: CustomPlanDiscipline.OlympicTriathlon });
  goTo(1);
  const swim = on(7)[0]!;
  const fields = { id: 'ill', created: day(0), date: day(5), duration: '2.00:00:00', typeId: AnnotationTypes.Sickness };
  await rider.send('PUT', 'v4/annotations', fields);
  // Accepts the easy days but keeps the swim that would have been left out. That decision concerns
  // the easy day after the illness, so separate time off on day 7 still takes the swim away.
  await accept([swim.id]);
  expect(on(7)).toMatchObject([{ id: swim.id }]);
  await addTimeOff(7, 1);
  await follow();
  expect(on(7)).toEqual([]);
});

it('an opener stays where the rider has moved it when time off takes its day', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  const race = { id: 'race', date: day(13), discipline: CustomPlanDiscipline.RollingRoadRace };
  await rider.savePlan({ useOpeners: true, bEvents: [race] });
  const opener = on(12)[0]!;
  // Moves the opener from the eve of the race to day 11, so the time off on day 12 covers its own
  // day but not the workout. Both laying the plan and cancelling must leave it alone.
  move(opener, 11, noor);
  const before = workouts();
  await addTimeOff(12, 1);
  await follow();
  expect(workouts()).toEqual(before);
  await cancelTimeOff();
  expect(workouts()).toEqual(before);
});

it('a missed opener is no reason for easier workouts', async () => {
  rider = plannedRider(current.service, noor);
  goTo(0);
  const discipline = CustomPlanDiscipline.Criterium;
  await rider.savePlan({ discipline, useOpeners: true, bEvents: [{ id: 'race', date: day(13), discipline }] });
  // Deletes everything before day 12, so that the opener is the one workout left to be missed by
  // day 14.
  for (const each of rider.calendar().filter(({ date }) => date < day(12))) await remove(each);
  goTo(14);
  expect(await status()).toMatchObject({ PendingActivities: [] });
});

it.each([
  [350, { type: ActivityType.Cycling, zone: ProgressionId.Endurance }],
  [500, { type: ActivityType.Rest, workoutId: null }],
])('a ride of %i TSS eases the hard day after it', async (Tss, eased) => {
  goTo(0, 12);
  // The ride has no workout from the catalogue, so its stress is what counts. At 350 the next day
  // becomes an endurance ride, and at 500 a rest day without a workout.
  await rider.ride(WATTS.passes, undefined, { Tss, WorkoutId: null });
  await accept();
  expect(on(1)).toMatchObject([eased]);
  expect(await pending()).toEqual([]);
});

it('only an administrator can skip days', async () => {
  const skipWeek = async () => {
    const [{ id }] = await rider.send('GET', 'v1/customplans/current');
    return rider.send('PUT', `v1/customplans/${id}/skip/7`, {});
  };
  // The rider's send turns an error status into a rejected promise whose message contains it. The
  // same request succeeds below for the second rider, once that one has a plan of its own.
  await expect(skipWeek()).rejects.toThrow('403');
  goTo(0);
  rider = plannedRider(current.service, noor);
  await rider.savePlan();
  await skipWeek();
  // The first workout lies on day 1 by default, and skipping seven days moves it to day 8.
  expect(rider.calendar()[0]!.date).toBe(day(8));
});
