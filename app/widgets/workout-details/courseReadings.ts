import { millisecondsToSeconds, secondsToMilliseconds } from '@app/core/units/conversions';
import { foldInFakes, isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import type { CoursePoint, ParsedWorkoutFile } from '@app/formats/workout-file/WorkoutFile';

// Times are milliseconds from the start of the workout, as on a chart.

/** At a step the new level applies. From the last point on there is no target. */
export function findFtpPercentAtTime(points: readonly CoursePoint[], time: number): number {
  const seconds = millisecondsToSeconds(time);
  const index = points.findIndex((point) => point.seconds > seconds);
  const next = points[index];
  const previous = points[index - 1];
  if (!next || !previous) return next?.ftpPercent ?? 0;
  const share = (seconds - previous.seconds) / (next.seconds - previous.seconds);
  return previous.ftpPercent + (next.ftpPercent - previous.ftpPercent) * share;
}

/** The length of the interval, or of the gap between two, at this time. After the end, that of the last interval. */
export function findIntervalDurationAtTime(
  { realIntervals, sparsePoints }: Pick<ParsedWorkoutFile, 'realIntervals' | 'sparsePoints'>,
  time: number,
): number {
  const seconds = millisecondsToSeconds(time);
  const intervals = foldInFakes(realIntervals, sparsePoints).filter((interval) => !isWorkoutInterval(interval));
  const interval = intervals.find(({ start, end }) => start <= seconds && seconds < end) ?? intervals.at(-1);
  return interval ? secondsToMilliseconds(interval.end - interval.start) : 0;
}
