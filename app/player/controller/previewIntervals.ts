/*
 * Turns the points of a course into named segments for a preview and finds the segment that holds
 * a tick. makePreviewIntervals pairs the points, keeps the shortest interval for each start, and
 * cuts out the segments between its bounds. The index lookup expects previews in ascending order
 * without overlaps.
 */
import { groupify, paginate } from '@app/core/tools/collections';
import type { CourseData } from '@app/formats/workout-file/CourseReader';
import type { CourseInterval, CoursePoint } from '@app/formats/workout-file/WorkoutFile';

/** One straight segment of the course, named after its interval. */
export interface PreviewInterval {
  readonly name: string;
  readonly start: number;
  readonly end: number;
  /** The target at the start and at the end, as fractions of the FTP. */
  readonly ftpRange: readonly [number, number];
}

interface Segment {
  readonly from: CoursePoint;
  readonly to: CoursePoint;
}

export function makePreviewIntervals({ sparsePoints, intervals, isRampTest }: CourseData): PreviewInterval[] {
  // Each segment takes two points, so an odd count cannot be paired and gives no previews.
  if (sparsePoints.length % 2 !== 0) return [];
  const sparsePairs = [...paginate(sparsePoints, 2)].flatMap(([from, to]) => (from && to ? [{ from, to }] : []));
  // Where intervals nest, the rider is told of the innermost.
  const shown = [...groupify(intervals, ({ start }) => start).values()].map((sameStart) =>
    sameStart.reduce((shortest, each) => (each.end < shortest.end ? each : shortest)),
  );

  const nameOf = ({ name, isFake }: CourseInterval, index: number): string => {
    // Drops a trailing number, so "Sprint 3" becomes "Sprint".
    if (!isFake) return name.replace(/\s+\d+$/, '');
    // A fake interval is named by its position, but a lone one is neither first nor last in this
    // sense.
    if (shown.length > 1 && index === 0) return 'Warmup';
    if (shown.length > 1 && index === shown.length - 1 && !isRampTest) return 'Cooldown';
    return name === 'Warmup' || name === 'Cooldown' ? name : 'Rest';
  };
  return shown.flatMap((interval, index) =>
    getSparsePairsForInterval(sparsePairs, interval).map(({ from, to }) => ({
      name: nameOf(interval, index),
      start: from.seconds,
      end: to.seconds,
      ftpRange: [from.ftpPercent / 100, to.ftpPercent / 100] as const,
    })),
  );
}

function getSparsePairsForInterval(sparsePairs: readonly Segment[], { start, end }: CourseInterval): Segment[] {
  const first = sparsePairs.findIndex(({ from }) => from.seconds === start);
  const last = sparsePairs.findIndex(({ to }) => to.seconds === end);
  // Both bounds must fall exactly on segment bounds, otherwise the interval yields nothing.
  return first < 0 || last < 0 ? [] : sparsePairs.slice(first, last + 1);
}

/**
 * The end is exclusive: tick 60 belongs to the segment from 60 to 120, not to the one from 0 to
 * 60.
 */
export function previewIntervalIsCurrentByTick(tick: number, { start, end }: PreviewInterval): boolean {
  return start <= tick && tick < end;
}

/** Gives -1 when no preview holds the tick. */
export function previewIntervalIndexAtTick(previews: readonly PreviewInterval[], tick: number): number {
  const [first, last] = [previews.at(0), previews.at(-1)];
  if (!first || !last || tick < first.start || tick >= last.end) return -1;
  // Binary search. A tick in a gap between previews empties the range and gives -1.
  let [low, high] = [0, previews.length - 1];
  while (low <= high) {
    const middle = (low + high) >> 1;
    const preview = previews[middle]!;
    if (previewIntervalIsCurrentByTick(tick, preview)) return middle;
    if (tick < preview.start) high = middle - 1;
    else low = middle + 1;
  }
  return -1;
}
