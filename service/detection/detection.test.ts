/*
 * Checks FTP detection through requests to the service: whether it is available, what it estimates
 * from stored rides, what it offers straight after a workout, and what switching it on or off does
 * to a plan's ramp tests. Rides are uploaded with dates counted back from now, and many tests
 * change one fact and ask again, so their steps build on each other. Ten completed workouts are
 * the entry ticket, which is why most setups upload that many before looking at an estimate. The
 * numeric reasons are the values that the responses carry.
 */
import {
  AnnotationTypes,
  FitnessThresholdSource,
  FtpEvaluationMode,
  ProgressionId,
  SurveyOptionKind as Answer,
  SurveyWorkoutType,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { isTestId } from '@app/core/training/workoutIds';
import {
  changeRider,
  daysAgo,
  ownerOn,
  planRampTest,
  thresholdWorkout,
  trainForDetection,
  uploadRide,
} from '@testing/detections';
import { plannedRider } from '@testing/plannedRider';
import { sentRide, serviceForEachTest } from '@testing/service';
import moment from 'moment-timezone';
import { describe, expect, it, vi } from 'vitest';
import { annotationsOf, readAnnotation } from '../calendar/annotations';
import { surveyOptions } from '../catalogue/surveyOptions';
import { customPlansOf } from '../plans/CustomPlan';
import { plannedActivitiesOf } from '../tables/PlannedActivity';

// Many tests upload ten or more rides one after the other, and each upload is a request of its
// own.
vi.setConfig({ testTimeout: 60_000 });

const { current, call, read } = serviceForEachTest();
const check = () => read('v1/kestrel/detection');

describe('the check', () => {
  // Several reasons apply at once here, and the first one checked is told: date of birth, then
  // weight, then the number of workouts, then the waits. So the first rider gets 1 despite the
  // weight of 0, and the last gets 2 although the FTP changed yesterday. Leap days put 12 * 365
  // days a little short of twelve years.
  it.each([
    [{ DateOfBirth: null, WeightKg: 0 }, 1],
    [{ DateOfBirth: daysAgo(12 * 365) }, 1],
    [{ WeightKg: 22 }, 5],
    [{ WeightKg: 227 }, 5],
    [{ FtpUpdated: daysAgo(1) }, 2],
  ])('refuses a rider with %o and no rides for reason %i', async (changes, reason) => {
    changeRider(current.service, changes);
    expect(await check()).toMatchObject({ hasSufficientRides: false, details: { reason } });
  });

  // The first two count, since a workout ridden to its end at too low a power is still completed.
  // The one cut off after 200 seconds, the free ride and the one from before the long break do
  // not.
  it('counts only recent workouts that were ridden to their end', async () => {
    await uploadRide(current.service);
    await uploadRide(current.service, {}, { watts: 150 });
    await uploadRide(current.service, {}, { seconds: 200 });
    await uploadRide(current.service, { WorkoutId: null });
    await uploadRide(current.service, { DateTime: daysAgo(85) });
    expect((await check()).details.additionalData).toEqual({ currentCount: 2, requiredCount: 10 });
    // A classification from today without a stored ride counts as a workout under way, which makes
    // three.
    await call('POST', 'v1/classifications', { id: 'still-uploading', package: sentRide().Package });
    expect((await check()).details.additionalData).toMatchObject({ currentCount: 3 });
  });

  // The second and fourth cases have the same ten workouts. The free rides are not counted
  // themselves, but they bridge the eight weeks, so no long break cuts off what came before.
  it.each([
    ['every ten days until yesterday', 10, 1, [], undefined],
    ['every other day until eight weeks ago, and free rides since', 2, 56, [40, 20, 1], undefined],
    ['every other day until three weeks ago', 2, 21, [], 9],
    ['every other day until eight weeks ago', 2, 56, [], 0],
  ])('tells how many of ten workouts count that were ridden %s', async (_, step, last, free, currentCount) => {
    for (const days of free) await uploadRide(current.service, { DateTime: daysAgo(days), WorkoutId: null });
    for (let count = 0; count < 10; count++)
      await uploadRide(current.service, { DateTime: daysAgo(last + step * count) });
    const { detection, details } = await check();
    // Either a detection or details must come back, not both: the first element has to equal the
    // absence of the second.
    expect([Boolean(detection), details?.additionalData.currentCount]).toEqual([!details, currentCount]);
  });

  // The ride of today leaves a gap of 17 days after the races, and they raise nothing. The ride
  // nine days ago splits it into gaps of 8 and 9 days, and the races count again, up to the limit
  // of a tenth: 245 * 1.1 = 269.5, rounded to 270.
  it('after weeks without a ride, what was ridden before them raises nothing', async () => {
    const race = (days: number) =>
      uploadRide(current.service, { DateTime: daysAgo(days) }, { watts: 300, seconds: 1200 });
    for (let count = 0; count < 10; count++) await race(17 + count);
    await uploadRide(current.service);
    expect((await check()).detection.ftp).toBe(245);
    await uploadRide(current.service, { DateTime: daysAgo(9) });
    expect((await check()).detection.ftp).toBe(270);
  });

  // The wait ends at midnight in the member's time zone and not 28 times 24 hours later. Changed
  // 27 days ago, the FTP is free at the start of tomorrow; changed 28 days ago, it has been free
  // since last midnight, whatever the hour of the change.
  it("waits until the start of the member's 28th day after an FTP change, and after an answer", async () => {
    await trainForDetection(current.service);
    const dayIn = (days: number) => moment.tz('Europe/Berlin').add(days, 'days');
    changeRider(current.service, { FtpUpdated: dayIn(-27).toISOString() });
    const waiting = (reason: number, days: number) => ({
      hasSufficientRides: true,
      details: { reason, additionalData: { nextKestrelAvailability: dayIn(days).startOf('day').toISOString() } },
    });
    expect(await check()).toEqual(waiting(3, 1));

    changeRider(current.service, { FtpUpdated: dayIn(-28).toISOString() });
    const { detection } = await check();
    expect(detection.ftp).toBe(260);
    // Six percent more cost 1.2 levels.
    expect(detection.projectedLevels).toContainEqual({
      id: ProgressionId.Threshold,
      value: expect.closeTo(thresholdWorkout(3).rungmark! - 1.2),
    });
    // An answer starts the same wait even when it is a refusal, now with reason 4 and the full 28
    // days.
    await call('POST', 'v1/kestrel/answer', { accepted: false });
    expect(await check()).toEqual(waiting(4, 28));
  });

  // Putting the old value back must restore the whole former answer, so the wait runs from when
  // 245 W was first set and not from either of the two late entries.
  it('does not wait after an FTP that was mistyped and put back', async () => {
    await trainForDetection(current.service);
    const before = await check();
    await call('PUT', 'v4/members', { Ftp: 255, FtpUpdated: daysAgo(0.01) });
    expect(await check()).toMatchObject({ details: { reason: 3 } });
    await call('PUT', 'v4/members', { Ftp: 245, FtpUpdated: daysAgo(0) });
    expect(await check()).toEqual(before);
  });

  /** Nine easy workouts within five weeks, and one in question. */
  async function estimateAfter(fields: object, effort = {}): Promise<number> {
    // The days run 1, 5, 9 up to 33, and the ride below is the tenth workout that a detection
    // needs.
    for (let count = 0; count < 9; count++)
      await uploadRide(current.service, { WorkoutId: thresholdWorkout(2).id, DateTime: daysAgo(1 + 4 * count) });
    // The fixed id lets a later survey answer refer to this ride. The fields come last, so a case
    // can also move its date.
    await uploadRide(current.service, { Id: 'last', DateTime: daysAgo(0.5), ...fields }, effort);
    return (await check()).detection.ftp;
  }

  // Works on the ride that estimateAfter has uploaded, so that must run first. Each call answers
  // for the same ride again, and the estimate follows the newest answer.
  async function estimateAfterAnswer(answer: Answer): Promise<number> {
    const type = SurveyWorkoutType.ThresholdPass;
    const { id: surveyOptionId } = surveyOptions.all().find((each) => each.type === type && each.kind === answer)!;
    await call('PUT', 'v1/surveyresponses', { id: 'last', created: daysAgo(0.5), surveyOptionId, type });
    return (await check()).detection.ftp;
  }

  it('raises the FTP by how a hard workout felt', async () => {
    const workout = thresholdWorkout(8);
    // One percent for each level between the workout and the level the rider is taken to manage.
    // For a workout at level 8, Easy gives 245 * 1.06 = 259.7, so 260, and Hard gives 245 * 1.01,
    // so 247. Without an answer the ride is valued like Hard.
    const shown = (levelAtFtp: number) => Math.round(245 * (1 + (workout.rungmark! - levelAtFtp) / 100));
    expect(await estimateAfter({ WorkoutId: workout.id })).toBe(shown(7));
    const answers = [Answer.Easy, Answer.Moderate, Answer.Hard, Answer.VeryHard, Answer.AllOut, Answer.Intensity];
    const estimates = [];
    for (const answer of [...answers, Answer.Sick]) estimates.push(await estimateAfterAnswer(answer));
    expect(estimates).toEqual([shown(2), shown(4), shown(7), 245, 245, 245, 245]);
  });

  // The first row is the yardstick: 400 W for 1200 seconds would raise the FTP far more than a
  // tenth, but stops at 270. The others change one thing each, and the same 245 as without that
  // effort must remain.
  it.each<[string, object, object, number]>([
    ['raises it by a tenth at most', {}, { watts: 400, seconds: 1200 }, 270],
    ['ignores a short effort', {}, { watts: 400, seconds: 1100 }, 245],
    ['ignores an excluded ride', { ExcludeFromKestrel: true }, { watts: 400, seconds: 1200 }, 245],
    ['ignores an old ride', { DateTime: daysAgo(43) }, { watts: 400, seconds: 1200 }, 245],
    ['ignores readings that no rider reaches', {}, { watts: 65_535, seconds: 1200 }, 245],
  ])('%s', async (_, fields, effort, ftp) => {
    expect(await estimateAfter(fields, effort)).toBe(ftp);
  });

  it('lowers it when a workout for everybody was too intense', async () => {
    await estimateAfter({ WorkoutId: thresholdWorkout(2).id }, { watts: 150 });
    expect(await estimateAfterAnswer(Answer.Intensity)).toBe(238);
  });

  it('counts no ride from before the last change, and raises nothing after an illness or a failure', async () => {
    expect(await estimateAfter({ WorkoutId: thresholdWorkout(8).id })).toBeGreaterThan(245);
    // The second argument is the number of days since the last day of illness. Five days ending 13
    // days ago therefore begin 17 days ago. The fixed id makes the second call replace the first
    // illness.
    const illness = (daysOff: number, end: number) => {
      const date = `${daysAgo(end + daysOff - 1).slice(0, 10)}T00:00:00.000Z`;
      const fields = { id: 'ill', created: date, date, duration: `${daysOff}.00:00:00` };
      return call('PUT', 'v4/annotations', { ...fields, typeId: AnnotationTypes.Sickness });
    };
    await illness(5, 13);
    expect((await check()).detection.ftp).toBe(245);
    // Four days off do not hold back a rise, five do.
    await illness(4, 13);
    expect((await check()).detection.ftp).toBeGreaterThan(245);

    // The newest workout decides: a failure blocks the rise, and the next success, ridden a little
    // later, releases it.
    await uploadRide(current.service, { DateTime: daysAgo(0.1) }, { watts: 150 });
    expect((await check()).detection.ftp).toBe(245);
    await uploadRide(current.service, { DateTime: daysAgo(0.05) });
    expect((await check()).detection.ftp).toBeGreaterThan(245);

    // The strong ride is 35 days old and lifts the estimate to its limit. Once the FTP change is
    // dated 30 days ago, the ride lies before it and no longer counts.
    await uploadRide(current.service, { DateTime: daysAgo(35) }, { watts: 300, seconds: 1200 });
    expect((await check()).detection.ftp).toBe(270);
    changeRider(current.service, { FtpUpdated: daysAgo(30) });
    expect((await check()).detection.ftp).toBeLessThan(260);
  });
});

describe('after a workout', () => {
  const { Fail } = Outcome;
  const { Intensity } = Answer;
  // The case in which an offer is due; each row below overrides just what it is about.
  const PLAIN = { ftpAge: 40, level: 3, workout: 3, isSpecialty: false, isOff: false, isBeginner: false, outcome: {} };
  const offer = (reason: number, ftp: number) => ({ detection: { reason, detection: { ftp } } });
  const none = (detectionUnavailableReason: number) => ({ detectionUnavailableReason });
  const tooIntense = { isBeginner: true, workout: 1, outcome: { classificationType: Fail, surveyResponse: Intensity } };

  // The workout is described in the request and not uploaded. The given outcome is laid over a
  // passed workout, so a row names the differences alone.
  async function checkAfter(workout: number, level: number, outcome: object) {
    const { body } = await call('POST', 'v1/kestrel/post-workout-detection', {
      workoutId: thresholdWorkout(workout).id,
      projectedRungmarks: [{ id: ProgressionId.Threshold, value: level }],
      workoutOutcomeModel: { classificationType: Outcome.Pass, isCutShort: false, surveyResponse: 2, ...outcome },
    });
    return body;
  }

  // The top level shortens the usual wait of 28 days: after 10 days there is an offer, after 5
  // there is none. A failure leads to a lower FTP if an easy workout was also called too intense;
  // at level 5 the same answer gives no offer. The specialty phase has its own reasons, and at the
  // top level it offers a smaller step, 250 instead of 260.
  it.each<[string, Partial<typeof PLAIN>, object]>([
    ['it is time', {}, offer(0, 260)],
    ['switched off', { isOff: true }, none(5)],
    ['cut short', { outcome: { isCutShort: true } }, none(1)],
    ['too early', { ftpAge: 10 }, { ...none(0), details: { reason: 3 } }],
    ['early at the top level', { ftpAge: 10, level: 9.5 }, offer(1, 260)],
    ['at the top level in the first week', { ftpAge: 5, level: 9.5 }, none(0)],
    ['a hard workout failed', { workout: 8, outcome: { classificationType: Fail } }, none(3)],
    ['one out of reach was too intense', { workout: 5, outcome: tooIntense.outcome }, none(3)],
    ['an easy one failed', { workout: 2, outcome: { classificationType: Fail } }, none(2)],
    ['the easiest was too intense', tooIntense, offer(2, 240)],
    [
      'an easy one was given up as too intense',
      { workout: 2, outcome: { ...tooIntense.outcome, isCutShort: true } },
      offer(2, 240),
    ],
    ['the easiest was too intense in the first week', { ...tooIntense, ftpAge: 5 }, none(5)],
    ['time in the specialty phase', { isSpecialty: true }, offer(4, 260)],
    ['early in the specialty phase', { isSpecialty: true, ftpAge: 10 }, none(4)],
    ['the top level in the specialty phase', { isSpecialty: true, level: 9.7 }, offer(3, 250)],
  ])('%s', async (_, changes, expected) => {
    const { service } = current;
    const { ftpAge, level, workout, isSpecialty, isOff, isBeginner, outcome } = { ...PLAIN, ...changes };
    // A beginner has ten workouts at level 1, so that the failed one at level 1 is within reach
    // and its failure points to the FTP.
    if (isBeginner)
      for (let count = 0; count < 10; count++) await uploadRide(service, { WorkoutId: thresholdWorkout(1).id });
    else await trainForDetection(service);
    changeRider(service, { FtpUpdated: daysAgo(ftpAge) });
    if (isOff) await call('PUT', 'v1/membersettings', { id: 'autoKestrelDetection', value: false });
    if (isSpecialty) {
      const date = daysAgo(7);
      const phase = {
        typeId: AnnotationTypes.CustomPlanBlock,
        title: 'Specialty Phase',
        plannedActivityGroupId: 'plan',
      };
      const annotation = readAnnotation({ id: 'phase', created: date, date, duration: '', ...phase });
      // The phase goes straight into the table, so the updated time has to be added by hand. The
      // planned test shares its group id, which ties both to one plan.
      annotationsOf(ownerOn(service)).set('phase', { ...annotation, updated: date });
      planRampTest(service, 'later', 7, { plannedActivityGroupId: 'plan' });
    }
    expect(await checkAfter(workout, level, outcome)).toMatchObject(expected);
  });

  it.each<[string, number, number, object, object]>([
    ['three weeks confirms no FTP', 3, 40, {}, none(5)],
    ['eight weeks lowers the FTP of before once more, if it was too intense', 8, 70, tooIntense.outcome, offer(2, 235)],
    ['eight weeks leaves an FTP that was entered the day before', 8, 1, tooIntense.outcome, none(5)],
  ])('the first workout after %s', async (_, weeks, days, outcome, expected) => {
    // The ten rides end 22 or 57 days ago, and one ride today ends the break.
    for (let count = 0; count < 10; count++)
      await uploadRide(current.service, { DateTime: daysAgo(7 * weeks + 1 + count) });
    await uploadRide(current.service, { WorkoutId: thresholdWorkout(1).id });
    changeRider(current.service, { FtpUpdated: daysAgo(days) });
    if (weeks === 8) {
      // The FTP was already lowered from 245 to 240 today. For one that dates from before the
      // break, another step to 235 may follow at once; one entered yesterday, after the break, is
      // left alone.
      const FtpSource = FitnessThresholdSource.FailedWorkoutDecrease;
      await call('PUT', 'v4/members', { Ftp: 240, FtpSource, FtpUpdated: daysAgo(0.1) });
    }
    expect(await checkAfter(1, 1, outcome)).toMatchObject(expected);
  });
});

describe('switching automatic detection', () => {
  async function withPlan() {
    const rider = plannedRider(current.service);
    await rider.savePlan();
    const turn = async (enabled: boolean) => (await call('PUT', 'v1/kestrel/automatic', { enabled })).body;
    // Looks at the workout ids and not at the plan, so tests that the rider has planned are found
    // too.
    const tests = () => rider.calendar().filter(({ workoutId }) => isTestId(workoutId));
    const mode = () => customPlansOf(ownerOn(current.service)).all()[0]!.input.ftpEvaluationMode;
    return { turn, tests, mode };
  }

  it('gives ramp tests to a plan that never had any, takes them away, and leaves the rider their own', async () => {
    const { turn, tests, mode } = await withPlan();
    const { Activities } = await turn(false);
    const planned = tests().map(({ id }) => id);
    expect(planned.length).toBeGreaterThan(1);
    // The lists must have the same length, so the response reports the new tests and no other
    // activity.
    expect(Activities.AddedOrModified).toMatchObject(planned.map((Id) => ({ Id })));
    expect(mode()).toBe(FtpEvaluationMode.Testing);

    planRampTest(current.service, 'own', 200);
    await turn(true);
    expect([tests().map(({ id }) => id), mode()]).toEqual([['own'], FtpEvaluationMode.Automatic]);
    await turn(false);
    // The tests come back under the ids they had before, next to the rider's own, which neither
    // switch has touched.
    expect(tests().map(({ id }) => id)).toEqual([...planned, 'own']);
  });

  it('puts back a test that a detection has replaced', async () => {
    const { turn, tests } = await withPlan();
    await turn(false);
    const test = tests().at(-1)!;
    // Swapping the workout under the same id imitates a detection that has taken the test's place.
    // Automatic detection is already off, so switching it off again has to repair the plan and not
    // just skip an unchanged setting.
    plannedActivitiesOf(ownerOn(current.service)).set(test.id, { ...test, workoutId: thresholdWorkout(3).id });
    await turn(false);
    expect(tests().at(-1)).toMatchObject({ id: test.id, date: test.date });
  });
});
