/*
 * Works out the summaries that are kept with a ride. The course is first scaled back to 100
 * percent, then the recorded points are laid into an array with one entry per second, which
 * IntervalProcessor evaluates interval by interval. Original targets come from the scaled course,
 * while the other readings are taken as recorded.
 */
import { roundDecimal } from '@app/core/tools/numbers';
import type { CourseReader } from '../workout-file/CourseReader';
import type { CoursePoint } from '../workout-file/WorkoutFile';
import type { CyclingData, IntervalSummary } from './CyclingData';
import { IntervalProcessor, type RideDataEntry } from './IntervalProcessor';

/**
 * One object serves all seconds without a point, so entries must be replaced, not modified. Its
 * nulls keep such seconds out of the averages.
 */
const NOT_RIDDEN: RideDataEntry = {
  watts: null,
  cadence: null,
  heartRate: null,
  speed: null,
  targetPower: null,
  originalTargetPower: null,
};

/** A recorded ride as it is kept: with the course as it was finally ridden, at 100 percent, and every summary. */
export function summarizeRide(recorded: CyclingData, course: CourseReader, ftp: number): CyclingData {
  const { sparsePoints, intensity } = course;
  const points = intensity === 100 ? sparsePoints : mapCourseDataFtpToOriginalIntensity(sparsePoints, intensity);
  return {
    ...recorded,
    sparseCourseData: points,
    courseIntervalData: course.intervals,
    intervalData: calculateIntervalSummaries(recorded, course, ftp, points),
  };
}

/** The result is rounded because the reader cuts fractions off: 56.99999999999999 would be read back as 56. */
export function mapCourseDataFtpToOriginalIntensity(points: readonly CoursePoint[], intensity: number): CoursePoint[] {
  // The outer rounding is needed as well: 100 * 0.57 alone gives 56.99999999999999.
  return points.map(({ seconds, ftpPercent }) => ({
    seconds,
    ftpPercent: roundDecimal(100 * roundDecimal(ftpPercent / intensity, 10), 10),
  }));
}

/** One summary for each interval of the course that is not a filler. */
export function calculateIntervalSummaries(
  { sparseCourseData, workoutData }: Pick<CyclingData, 'sparseCourseData' | 'workoutData'>,
  course: CourseReader,
  ftp: number,
  originalPoints: readonly CoursePoint[] = course.sparsePoints,
): IntervalSummary[] {
  // Both lists must be in ascending order, as only their last elements are looked at. If both are
  // empty the array is empty too, and the IntervalProcessor constructor throws.
  const lastTick = Math.max(sparseCourseData.at(-1)?.seconds ?? -1, workoutData.at(-1)?.ticks ?? -1);
  const entries = Array.from({ length: lastTick + 1 }, () => NOT_RIDDEN);
  for (const { ticks, power, cadence, heartRate, speed, targetPower } of workoutData) {
    const originalTargetPower = course.targetPowerAtTickUnrounded(ticks, originalPoints).rightWatts;
    // The index has to be the tick, because buildSummaryStats cuts its range out by tick.
    entries[ticks] = { watts: power, cadence, heartRate, speed, targetPower, originalTargetPower };
  }
  const processor = new IntervalProcessor({ ftp }, entries);
  return course.intervals
    .filter(({ isFake }) => !isFake)
    .map((interval) => {
      // The second at the start belongs to the interval before: 0–20 covers ticks 1 to 20, and
      // 20–60 covers 21 to 60.
      const stats = processor.buildSummaryStats(interval.start, interval.end);
      return {
        ...interval,
        kilojoules: stats.kJ,
        averageCadence: stats.averageCadence,
        averageHeartRate: stats.averageHeartRate,
        averagePower: stats.averagePower,
        averageTargetPower: stats.averageWorkoutPower,
        averageOriginalTargetPower: stats.averageOriginalTargetPower,
        normalizedPower: stats.normalizedPower,
        trainingStressScore: stats.tss,
        intensityFactor: stats.iF,
        distance: 0,
      };
    });
}

/** In percent. An elevation of exactly 0 counts as missing. */
export function computeAverageGradient(
  startElevation: number | null | undefined,
  endElevation: number | null | undefined,
  distance: number | null | undefined,
): number | undefined {
  // A distance of 0 also ends here, before the division.
  if (!startElevation || !endElevation || !distance) return undefined;
  // Rounds to two decimals: a rise of 5 over 300 gives 166.67, then 167, then 1.67.
  return Math.round(((endElevation - startElevation) / distance) * 10_000) / 100;
}
