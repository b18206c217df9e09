import {
  AnnotationTypes,
  FtpEvaluationMode,
  ProgressionId,
  SurveyOptionKind,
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
import { serviceForEachTest } from '@testing/service';
import moment from 'moment-timezone';
import { describe, expect, it, vi } from 'vitest';
import { annotationsOf, readAnnotation } from '../calendar/annotations';
import { plannedActivitiesOf } from '../calendar/PlannedActivity';
import { customPlansOf } from '../plans/CustomPlan';

vi.setConfig({ testTimeout: 60_000 });

const { current, call, read } = serviceForEachTest();
const check = () => read('v1/kestrel/detection');

describe('the check', () => {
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

  it('counts only recent workouts that were ridden to their end', async () => {
    await uploadRide(current.service);
    await uploadRide(current.service, {}, { watts: 150 });
    await uploadRide(current.service, {}, { seconds: 200 });
    await uploadRide(current.service, { WorkoutId: null });
    await uploadRide(current.service, { DateTime: daysAgo(85) });
    expect((await check()).details.additionalData).toEqual({ currentCount: 2, requiredCount: 10 });
  });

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
    await call('POST', 'v1/kestrel/answer', { accepted: false });
    expect(await check()).toEqual(waiting(4, 28));
  });

  it.each([
    ['keeps the FTP without a failure', {}, {}, 245],
    ['lowers it after a failure, to what was passed', {}, { watts: 150 }, 240],
    [
      'raises it for a hard workout',
      { WorkoutId: thresholdWorkout(8).id },
      {},
      Math.round(245 * (0.96 + thresholdWorkout(8).rungmark! / 100)),
    ],
    ['raises it by a tenth at most', {}, { watts: 400, seconds: 1200 }, 270],
    ['ignores a short effort', {}, { watts: 400, seconds: 1100 }, 245],
    ['ignores an excluded ride', { ExcludeFromKestrel: true }, { watts: 400, seconds: 1200 }, 245],
    ['ignores an old ride', { DateTime: daysAgo(43) }, { watts: 400, seconds: 1200 }, 245],
  ])('%s', async (_, fields, effort, ftp) => {
    for (let count = 0; count < 9; count++) await uploadRide(current.service, { WorkoutId: thresholdWorkout(2).id });
    await uploadRide(current.service, fields, effort);
    expect((await check()).detection.ftp).toBe(ftp);
  });
});

describe('after a workout', () => {
  const { Fail } = Outcome;
  const { Intensity } = SurveyOptionKind;
  const PLAIN = { ftpAge: 40, level: 3, workout: 3, isSpecialty: false, isOff: false, isBeginner: false, outcome: {} };
  const offer = (reason: number, ftp: number) => ({ detection: { reason, detection: { ftp } } });
  const none = (detectionUnavailableReason: number) => ({ detectionUnavailableReason });
  const tooIntense = { isBeginner: true, workout: 1, outcome: { classificationType: Fail, surveyResponse: Intensity } };

  it.each<[string, Partial<typeof PLAIN>, object]>([
    ['it is time', {}, offer(0, 260)],
    ['switched off', { isOff: true }, none(5)],
    ['cut short', { outcome: { isCutShort: true } }, none(1)],
    ['too early', { ftpAge: 10 }, { ...none(0), details: { reason: 3 } }],
    ['early at the top level', { ftpAge: 10, level: 9.5 }, offer(1, 260)],
    ['at the top level in the first week', { ftpAge: 5, level: 9.5 }, none(0)],
    ['a hard workout failed', { workout: 8, outcome: { classificationType: Fail } }, none(3)],
    ['an easy one failed', { workout: 2, outcome: { classificationType: Fail } }, none(2)],
    ['the easiest was too intense', tooIntense, offer(2, 240)],
    ['the easiest was too intense in the first week', { ...tooIntense, ftpAge: 5 }, none(5)],
    ['time in the specialty phase', { isSpecialty: true }, offer(4, 260)],
    ['early in the specialty phase', { isSpecialty: true, ftpAge: 10 }, none(4)],
    ['the top level in the specialty phase', { isSpecialty: true, level: 9.7 }, offer(3, 250)],
  ])('%s', async (_, changes, expected) => {
    const { service } = current;
    const { ftpAge, level, workout, isSpecialty, isOff, isBeginner, outcome } = { ...PLAIN, ...changes };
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
      annotationsOf(ownerOn(service)).set('phase', { ...annotation, updated: date });
      planRampTest(service, 'later', 7, { plannedActivityGroupId: 'plan' });
    }
    const { body } = await call('POST', 'v1/kestrel/post-workout-detection', {
      workoutId: thresholdWorkout(workout).id,
      projectedRungmarks: [{ id: ProgressionId.Threshold, value: level }],
      workoutOutcomeModel: { classificationType: Outcome.Pass, isCutShort: false, surveyResponse: 2, ...outcome },
    });
    expect(body).toMatchObject(expected);
  });
});

describe('switching automatic detection', () => {
  async function withPlan() {
    const rider = plannedRider(current.service);
    await rider.savePlan();
    const turn = async (enabled: boolean) => (await call('PUT', 'v1/kestrel/automatic', { enabled })).body;
    const tests = () => rider.calendar().filter(({ workoutId }) => isTestId(workoutId));
    const mode = () => customPlansOf(ownerOn(current.service)).all()[0]!.input.ftpEvaluationMode;
    return { turn, tests, mode };
  }

  it('gives ramp tests to a plan that never had any, takes them away, and leaves the rider their own', async () => {
    const { turn, tests, mode } = await withPlan();
    const { Activities } = await turn(false);
    const planned = tests().map(({ id }) => id);
    expect(planned.length).toBeGreaterThan(1);
    expect(Activities.AddedOrModified).toMatchObject(planned.map((Id) => ({ Id })));
    expect(mode()).toBe(FtpEvaluationMode.Testing);

    planRampTest(current.service, 'own', 200);
    await turn(true);
    expect([tests().map(({ id }) => id), mode()]).toEqual([['own'], FtpEvaluationMode.Automatic]);
    await turn(false);
    expect(tests().map(({ id }) => id)).toEqual([...planned, 'own']);
  });

  it('puts back a test that a detection has replaced', async () => {
    const { turn, tests } = await withPlan();
    await turn(false);
    const test = tests().at(-1)!;
    plannedActivitiesOf(ownerOn(current.service)).set(test.id, { ...test, workoutId: thresholdWorkout(3).id });
    await turn(false);
    expect(tests().at(-1)).toMatchObject({ id: test.id, date: test.date });
  });
});
