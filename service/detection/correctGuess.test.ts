/*
 * Checks through the service's own requests when an FTP still counts as the rider's guess, and how
 * workouts correct it. Each test starts from a guess of 160 W dated 30 days back; the helpers then
 * place FTPs and rides on the days before today and read the offer, either from the stored rides
 * or for a workout described in the request. A step is a factor of 1.15, so 160 leads to 184 or
 * 139. The last tests read levels and thresholds straight from the tables.
 */
import {
  CustomPlanExperienceLevel,
  FitnessThresholdSource as Source,
  ProgressionId,
  SurveyOptionKind as Answer,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { daysAgo, thresholdWorkout } from '@testing/detections';
import { plannedRider, WATTS } from '@testing/plannedRider';
import { sam, sentRide, serviceForEachTest } from '@testing/service';
import { beforeEach, expect, it } from 'vitest';
import { workoutCatalogue } from '../catalogue/workouts';
import { levelsOf } from '../levels/updateLevels';
import { thresholdsOf } from '../tables/measurements';

const { None, Easy, Moderate, Intensity, Sick } = Answer;
const { current } = serviceForEachTest();
const owner = () => ({ data: current.service.data, memberId: sam.member.Id });
let rider: ReturnType<typeof plannedRider>;

/**
 * The date decides which rides an FTP is judged by: workouts from before the latest change are
 * left out, so a test must date its rides after it.
 */
const enter = (Ftp: number, FtpSource: Source, daysBefore: number, more: object = {}) =>
  rider.send('PUT', 'v4/members', { Ftp, FtpSource, FtpUpdated: daysAgo(daysBefore), ...more });

beforeEach(async () => {
  rider = plannedRider(current.service, sam);
  await enter(160, Source.ManualOnboarding, 30, { DateOfBirth: '1992-03-04T00:00:00.000Z' });
});

/**
 * Power follows the answer unless it is given, so a workout called too intense is also a failed
 * one. A falsy answer sends no survey at all.
 */
async function ride(
  answer: Answer,
  daysBefore: number,
  WorkoutId: number | null = thresholdWorkout(3).id,
  watts = answer === Intensity ? WATTS.fails : WATTS.passes,
): Promise<void> {
  const [Id, MemberId, DateTime] = [crypto.randomUUID(), sam.member.Id, daysAgo(daysBefore)];
  await rider.send('PUT', 'v4/workoutrecords', sentRide({ Id, MemberId, DateTime, WorkoutId }, { watts }));
  if (answer) await rider.answerSurvey(Id, answer);
}

/** Six weeks of training with as few rides as count, and without workouts, in which a detection could find an FTP. */
async function train(): Promise<void> {
  // Eleven rides, 43 to 13 days ago. They end before the changes dated 12 days ago in the tests
  // below.
  for (let daysBefore = 43; daysBefore > 10; daysBefore -= 3) await ride(None, daysBefore, null);
}

/** The FTP that is offered after a workout that has not arrived yet. */
async function offerAfter(surveyResponse: Answer): Promise<number | undefined> {
  // The workout is described in the request and not uploaded here, so the service has to add it to
  // the stored rides as the latest one. Without an offer the result is undefined.
  const classificationType = surveyResponse === Intensity ? Outcome.Fail : Outcome.Pass;
  const workoutOutcomeModel = { classificationType, isCutShort: false, surveyResponse };
  const ridden = { workoutId: thresholdWorkout(4).id, projectedRungmarks: [], workoutOutcomeModel };
  return (await rider.send('POST', 'v1/kestrel/post-workout-detection', ridden)).detection?.detection.ftp;
}

// Three Easy in a row raise the guess and two Intensity lower it. Unanswered and Sick workouts
// neither count nor break a row. A Moderate one ends the row (1, 0, 1, 2 in the fourth case) but
// lets an offer already reached stand, as in the third; an Intensity cancels that offer, as in the
// last.
it.each([
  [[Easy, Easy], Easy, 184],
  [[Easy, None, Easy, Sick], Easy, 184],
  [[Easy, Easy, Easy], Moderate, 184],
  [[Easy, Moderate, Easy], Easy, undefined],
  [[Easy, Intensity], Intensity, 139],
  [[Intensity, Easy], Intensity, undefined],
  [[Easy, Easy, Easy], Intensity, undefined],
])('after workouts with the answers %j and %i, a guess of 160 W becomes %s', async (before, latest, ftp) => {
  // The first answer is the oldest, ten days back, so the list reads in the order ridden.
  for (const [position, answer] of before.entries()) await ride(answer, 10 - position);
  expect(await offerAfter(latest)).toBe(ftp);
});

it('keeps the offer for a rider who puts it off, and counts the workouts anew after a refusal', async () => {
  for (const daysBefore of [9, 7, 5, 3]) await ride(Easy, daysBefore);
  expect((await rider.send('GET', 'v1/kestrel/detection')).detection.ftp).toBe(184);
  await rider.send('POST', 'v1/kestrel/answer', { accepted: false, activityId: null });
  // Rides dated up to the refusal are skipped, which leaves one Easy workout of the three that are
  // needed.
  expect(await offerAfter(Easy)).toBeUndefined();
});

// The first three telling workouts after a step up are its trial, in which one failure is enough.
// After three Moderate rides the next is the fourth, so a single Intensity no longer suffices. The
// refusal does not restart the trial, because skipped workouts still take up their positions.
it('takes a step up back after the first workout that is too hard, and later needs two', async () => {
  await enter(184, Source.AcceptedAutoAiDetection, 12);
  expect(await offerAfter(Intensity)).toBe(160);
  for (const daysBefore of [9, 7, 5]) await ride(Moderate, daysBefore);
  expect(await offerAfter(Intensity)).toBeUndefined();
  await rider.send('POST', 'v1/kestrel/answer', { accepted: false, activityId: null });
  expect(await offerAfter(Intensity)).toBeUndefined();
});

// Going back means the previous value, 160, and not 163 / 1.15, which would be 142. The later rise
// starts from the present FTP: 163 * 1.15 = 187.45, rounded to 187.
it('takes a small rise back exactly, and steps on after it if that was not enough', async () => {
  await enter(163, Source.AcceptedAutoAiDetection, 12);
  expect(await offerAfter(Intensity)).toBe(160);
  for (const daysBefore of [9, 7, 5]) await ride(Easy, daysBefore);
  expect(await offerAfter(Easy)).toBe(187);
});

// The first ride is 43 days old, so six weeks have just passed, but the step was made on about the
// 38th day, within them, and can still be taken back.
it('takes back a step of the last days of the first six weeks', async () => {
  await ride(Moderate, 43);
  await enter(184, Source.AcceptedAutoAiDetection, 5);
  expect(await offerAfter(Intensity)).toBe(160);
});

// Five Easy answers would be more than enough for a rise. The Tempo workout is picked above level
// 5, so that its zone and not a low level is what rules it out.
it.each([
  ['Threshold', thresholdWorkout(1.5).id],
  [
    'Tempo',
    workoutCatalogue()
      .workouts.all()
      .find(({ progressionId, rungmark }) => progressionId === ProgressionId.Tempo && rungmark! > 5)!.id,
  ],
])('learns nothing from %s workouts that are easy for everybody', async (_, workoutId) => {
  for (const daysBefore of [11, 9, 7, 5]) await ride(Easy, daysBefore, workoutId);
  expect(await offerAfter(Easy)).toBeUndefined();
});

// Endurance rides are dropped before counting unless they show a lower FTP. The three Easy ones
// therefore offer nothing, while the two Intensity ones reach the limit of two.
it('learns from Endurance workouts only that the FTP is too high', async () => {
  const endurance = workoutCatalogue()
    .workouts.all()
    .find(({ progressionId, rungmark }) => progressionId === ProgressionId.Endurance && rungmark! < 3)!.id;
  for (const daysBefore of [11, 9, 7]) await ride(Easy, daysBefore, endurance);
  expect((await rider.send('GET', 'v1/kestrel/detection')).detection).toBeUndefined();
  for (const daysBefore of [5, 3]) await ride(Intensity, daysBefore, endurance);
  expect((await rider.send('GET', 'v1/kestrel/detection')).detection.ftp).toBe(139);
});

// 139 * 1.15 = 159.85 rounds to 160 again. The second change is dated after the three rides, so
// the next workout is the first of a new trial and one failure restores 139.
it('takes a step down back exactly, and once more if the FTP still is too hard', async () => {
  await enter(139, Source.AcceptedAutoAiDetection, 12);
  for (const daysBefore of [9, 7, 5]) await ride(Easy, daysBefore);
  expect(await offerAfter(Easy)).toBe(160);
  await enter(160, Source.AcceptedAutoAiDetection, 2);
  expect(await offerAfter(Intensity)).toBe(139);
});

// Each case settles the FTP in its own way. The rides that follow are four Easy workouts, which
// would raise a guess, so an undefined offer shows that it no longer is one.
it.each([
  [
    'a test finds another one, also if another device shows the first form then',
    async () => {
      await enter(170, Source.AcceptedRampTestResult, 14);
      await enter(171, Source.ManualOnboarding, 12);
    },
  ],
  ['a test finds just this one', () => enter(160, Source.AcceptedRampTestResult, 12)],
  ['the rider types another one', () => enter(170, Source.ManualProfile, 12)],
  ['a detection hardly lowers it', () => enter(157, Source.AcceptedAutoAiDetection, 12)],
  [
    'a detection takes a step up back',
    async () => {
      await enter(184, Source.AcceptedAutoAiDetection, 14);
      await enter(160, Source.AcceptedAutoAiDetection, 12);
    },
  ],
  ['the rider has trained for six weeks', train],
  [
    'these weeks are over, also if an estimate has moved it since',
    async () => {
      await train();
      await enter(175, Source.AcceptedAutoAiDetection, 12);
    },
  ],
])('an FTP is no guess any more once %s', async (_, find) => {
  await find();
  for (const daysBefore of [9, 7, 5]) await ride(Easy, daysBefore);
  expect(await offerAfter(Easy)).toBeUndefined();
});

// Sixty days have passed since the first ride, yet with no training in between the six weeks do
// not count as over, unlike after train().
it('an FTP stays a guess while nobody trains, also after a step', async () => {
  await ride(Moderate, 60);
  await enter(184, Source.AcceptedAutoAiDetection, 25);
  expect(await offerAfter(Intensity)).toBe(160);
});

const WARM_UP = 720;
/**
 * Two efforts of 280 seconds at 200 with 40 seconds at 50 between them. Two points at the same T
 * make the change abrupt.
 */
const TWO_EFFORTS = [
  [0, 200],
  [280, 200],
  [280, 50],
  [320, 50],
  [320, 200],
  [600, 200],
].map(([T, V]) => ({ T: WARM_UP + T!, V }));

// The second effort starts at 320, so second % 320 > 140 weakens the latter half of both efforts,
// and second > 300 covers the whole second one. Dropping every fourth second to 0 there averages
// 150, but must not be taken for a fading rider.
it.each<[string, (second: number) => number, number, number | undefined]>([
  ['falls off in each effort', (second) => (second % 320 > 140 ? 100 : 200), 160, 139],
  ['is lower in the second effort', (second) => (second > 300 ? 160 : 200), 160, 139],
  ['is missing in the second effort', (second) => (second > 300 ? 0 : 200), 160, 139],
  ['is low from the start, as by habit', () => 150, 160, undefined],
  [
    'is right but for seconds without pedalling',
    (second) => (second > 300 && second % 4 === 0 ? 0 : 200),
    160,
    undefined,
  ],
  ['falls off however low the FTP has become', (second) => (second > 300 ? 100 : 200), 110, undefined],
])('without an answer, a guess is changed rightly if the power %s', async (_, wattsAt, OriginalFtp, ftp) => {
  if (OriginalFtp < 160) await enter(OriginalFtp, Source.AcceptedAutoAiDetection, 12);
  // Two rides, because that many too hard workouts are needed to lower a guess that is not on
  // trial.
  for (const daysBefore of [9, 7]) {
    const ridden = sentRide({ DateTime: daysAgo(daysBefore), WorkoutId: thresholdWorkout(3).id, OriginalFtp });
    // The samples move by the warm-up so that they line up with the workout's points, while
    // wattsAt still counts from the start of the first effort.
    const DataList = ridden.Package.DataList.map((second) => ({
      ...second,
      _ticks: WARM_UP + second._ticks,
      Watts: wattsAt(second._ticks),
    }));
    const Package = { ...ridden.Package, WorkoutFilePoints: TWO_EFFORTS, DataList };
    const [Id, MemberId] = [crypto.randomUUID(), sam.member.Id];
    await rider.send('PUT', 'v4/workoutrecords', { ...ridden, Id, MemberId, Package });
  }
  expect((await rider.send('GET', 'v1/kestrel/detection')).detection?.ftp).toBe(ftp);
});

// The High experience lifts both zones to 4, above the 1.5 and 2 that the ride had shown. The
// test's 210 W is far above 160, and still the promised levels are not lowered for it.
it('what experience promises holds at the right FTP, whatever was ridden at the guess', async () => {
  const levelIn = (zone: ProgressionId) => levelsOf(owner()).get(zone)!.rungmark;
  const { SweetSpot, Threshold } = ProgressionId;
  await ride(Easy, 9, thresholdWorkout(2).id);
  expect([levelIn(SweetSpot), levelIn(Threshold)]).toEqual([1.5, 2]);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  expect([levelIn(SweetSpot), levelIn(Threshold)]).toEqual([4, 4]);
  expect(rider.firstHardWorkout().level).toBeGreaterThan(4);
  await enter(210, Source.AcceptedRampTestResult, 0);
  expect([levelIn(SweetSpot), levelIn(Threshold)]).toEqual([4, 4]);
});

// A test that confirms 160 W also confirms the level ridden at it, so 2 stands against the higher
// level that experience gives. At 165 W the ride was done at a wrong FTP, and experience decides
// with 4.
it.each([
  [5, 160, 2],
  [0, 160, 2],
  [5, 165, 4],
])('%i days after a test has found %i W, a plan begins Threshold at level %i', async (daysBefore, ftp, level) => {
  await ride(Moderate, 9, thresholdWorkout(2).id);
  await enter(ftp, Source.AcceptedRampTestResult, daysBefore);
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.High });
  expect(levelsOf(owner()).get(ProgressionId.Threshold)!.rungmark).toBe(level);
});

// A single threshold remains: the onboarding value from the setup replaces the account's first one
// and adds no second entry.
it('the first form corrects what the account was made with', async () => {
  const ids = (await rider.send('GET', 'v1/fitnessthresholds')).map(({ Id }: { Id: number }) => Id);
  expect(ids.map((id: number) => thresholdsOf(owner()).get(id)!.value)).toEqual([160]);
});
