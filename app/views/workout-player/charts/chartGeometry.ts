import type { CourseReader } from '@app/formats/workout-file/CourseReader';

/** The interval chart shows this share of the interval's length before and after it. */
const INTERVAL_CHART_INSET = 0.08;
const AXIS_DIVISIONS = 4;

/** In seconds. */
export type Span = readonly [start: number, end: number];

export interface IntervalWindows {
  /** What the chart shows: the interval and its margins. */
  readonly chart: Span;
  readonly interval: Span;
}

/** The interval that holds the tick, and of two the later one. Where there is none, the whole course stands in. */
export function getCurrentInterval(
  { intervals, lastTickToDisplay }: Pick<CourseReader, 'intervals' | 'lastTickToDisplay'>,
  tick: number,
): IntervalWindows {
  // The first interval spans the whole workout.
  const current = intervals.findLast(({ start, end }, index) => index > 0 && start <= tick && tick <= end);
  const { start, end } = current ?? { start: 0, end: lastTickToDisplay };
  const margin = Math.floor(INTERVAL_CHART_INSET * (end - start));
  return { chart: [Math.max(0, start - margin), Math.min(lastTickToDisplay, end + margin)], interval: [start, end] };
}

/** The watts at which a chart has its grid lines. The chart ends at twice the FTP. */
export function getYAxisTicks(courseFtp: number): number[] {
  const yMax = 2 * courseFtp;
  const step = yMax <= 250 ? 50 : 100;
  const roundedMax = Math.ceil(yMax / step) * step;
  return Array.from({ length: AXIS_DIVISIONS }, (_, index) =>
    Math.round(((index + 1) * roundedMax) / AXIS_DIVISIONS),
  ).filter((watts) => watts > 0 && watts <= yMax);
}
