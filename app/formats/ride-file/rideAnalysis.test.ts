/*
 * Runs short artificial rides through summarizeRide and IntervalProcessor and compares the saved
 * figures with fixed values. The last two tests cover the intensity conversion and the gradient on
 * their own.
 */
import { expect, test } from 'vitest';
import { makeCourseReaderFromData } from '../workout-file/makeCourseReaderFromData';
import { emptyDataPoint, type WorkoutDataPoint } from './CyclingData';
import { IntervalProcessor } from './IntervalProcessor';
import { computeAverageGradient, mapCourseDataFtpToOriginalIntensity, summarizeRide } from './rideAnalysis';

/** The summaries of a flat minute at FTP 200: the whole workout first, then its first 20 seconds. */
function summarize(readingsAt: (tick: number) => Partial<WorkoutDataPoint>, { lastTick = 60, intensity = 100 } = {}) {
  // The filler is there to show that it gets no summary: the tests expect the workout and the
  // opener only.
  const course = makeCourseReaderFromData({
    sparsePoints: [0, 60].map((seconds) => ({ seconds, ftpPercent: intensity })),
    intervals: [
      { name: 'Workout', start: 0, end: 60, isFake: false, isTest: false },
      { name: 'Opener', start: 0, end: 20, isFake: false, isTest: false },
      { name: 'Fake', start: 20, end: 60, isFake: true, isTest: false },
    ],
    basedOnFtp: 200,
    trainerModes: [],
    workoutTexts: [],
    isRampTest: false,
    workoutId: 1,
    intensity,
  });
  // One point for each tick from 0 through lastTick, so a full minute has 61.
  const workoutData = Array.from({ length: lastTick + 1 }, (_, tick) => ({
    ...emptyDataPoint(tick),
    ...readingsAt(tick),
  }));
  const recorded = {
    sparseCourseData: course.sparsePoints,
    courseIntervalData: [],
    extendIntervals: [],
    intervalData: [],
  };
  return summarizeRide({ ...recorded, workoutData }, course, 200).intervalData;
}

test('normalized power counts the first 29 seconds of a ride as nothing', () => {
  // The rolling value is 0 up to tick 28 and 200 watts from tick 29 on. Of the 60 seconds 32
  // count, and 200 × (32 / 60) ** 0.25 is 170.9, cut to 170. The opener ends at tick 20, before
  // any value exists.
  expect(summarize((tick) => ({ power: tick ? 200 : null }))).toMatchObject([
    { kilojoules: 12, averagePower: 200, normalizedPower: 170, intensityFactor: 0.85, trainingStressScore: 1 },
    { kilojoules: 4, averagePower: 200, normalizedPower: 0, trainingStressScore: 0 },
  ]);
});

test.each([
  ['saved five seconds into the interval', (tick: number) => tick > 65],
  ['with a drop-out in the interval', (tick: number) => tick > 65 && tick < 75],
])('a steady ride %s has its own power as the normalized power', (_, isMissing) => {
  const empty = { cadence: null, heartRate: null, speed: null, targetPower: null, originalTargetPower: null };
  // In the first case only ticks 61 to 65 have power. Dividing their fourth powers by all 60
  // seconds instead of the 5 readings would give 107.
  const seconds = Array.from({ length: 121 }, (_second, tick) => ({ ...empty, watts: isMissing(tick) ? null : 200 }));
  expect(new IntervalProcessor({ ftp: 200 }, seconds).buildSummaryStats(60, 120).normalizedPower).toBe(200);
});

test('an interval leaves out the point at its start, and cadence leaves out coasting', () => {
  // Counting the 2000 watts of tick 0 would lift the opener's average to 190, and counting the
  // zeros would halve its cadence.
  const [, opener] = summarize((tick) => ({ power: tick ? 100 : 2000, cadence: tick % 2 ? 90 : 0, heartRate: 140 }));
  expect(opener).toMatchObject({ averagePower: 100, averageCadence: 90, averageHeartRate: 140 });
});

test('a ride that ended early is averaged over the seconds that were ridden', () => {
  // The 30 seconds after the last point are not active. Divided by the full 60, the average power
  // would be 90.
  const [workout] = summarize(() => ({ power: 180, targetPower: 200 }), { lastTick: 30 });
  expect(workout).toMatchObject({ averagePower: 180, averageTargetPower: 200, kilojoules: 5 });
});

test('a ride without power has no power figures, and keeps its original target apart from the raised one', () => {
  // The course stands at 110 percent of FTP 200, so scaling it back gives 200 watts beside the
  // recorded 220.
  const [workout] = summarize(() => ({ targetPower: 220 }), { intensity: 110 });
  expect(workout).toMatchObject({ averagePower: 0, normalizedPower: 0, trainingStressScore: 0, kilojoules: 0 });
  expect(workout).toMatchObject({ averageTargetPower: 220, averageOriginalTargetPower: 200 });
});

test('every whole percent survives a change of intensity and the way back', () => {
  const percents = Array.from({ length: 200 }, (_, percent) => percent);
  // The comparison is exact, so a result a hair below the whole number fails.
  const raised = percents.map((percent) => ({ seconds: 0, ftpPercent: percent * 1.01 }));
  expect(mapCourseDataFtpToOriginalIntensity(raised, 101).map(({ ftpPercent }) => ftpPercent)).toEqual(percents);
});

test('a gradient needs both elevations', () => {
  // The second pair starts at elevation 0, which is taken as unknown.
  expect([computeAverageGradient(100, 110, 1000), computeAverageGradient(0, 10, 1000)]).toEqual([1, undefined]);
});
