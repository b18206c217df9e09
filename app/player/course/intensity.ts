import { roundDecimal } from '@app/core/tools/numbers';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { makeCourseReaderFromData } from '@app/formats/workout-file/makeCourseReaderFromData';

/** The intensity is in percent, as is that of the given course. */
export function atIntensity(course: CourseReader, intensity: number): CourseReader {
  const factor = intensity / course.intensity;
  const sparsePoints = course.sparsePoints.map(({ seconds, ftpPercent }) => ({
    seconds,
    ftpPercent: roundDecimal(ftpPercent * factor, 10),
  }));
  return makeCourseReaderFromData({ ...course, sparsePoints, intensity });
}

/**
 * The intensity at which a ride ended, which its file does not name. The targets are recorded in whole watts, so it takes
 * several seconds to tell it. The course is that of the file, at 100 percent.
 */
export function lastIntensity(course: CourseReader, recorded: readonly WorkoutDataPoint[]): number {
  let [least, most] = [0, Infinity];
  for (const { ticks, targetPower } of recorded.toReversed()) {
    const planned = course.targetPowerAtTickUnrounded(ticks).rightWatts;
    if (!planned || targetPower === null) continue;
    const low = (100 * (targetPower - 0.5)) / planned;
    const high = (100 * (targetPower + 0.5)) / planned;
    if (low > most || high < least) break;
    [least, most] = [Math.max(least, low), Math.min(most, high)];
  }
  return least <= 100 && most >= 100 ? 100 : Math.round((least + most) / 2);
}
