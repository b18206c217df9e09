// A chart is never handed raw seconds. The generators here reduce a ride to about one point for each pixel column, and
// give each segment once, so that the work of a second does not grow with the ride.

import { isFloatEqual, mean } from '@app/core/tools/numbers';
import type { RecordedTick } from '@app/player/figures/RecordedTick';

/** Seconds of the ride, and a reading. */
export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Segment {
  readonly from: Point;
  readonly to: Point;
}

/** Takes the whole list of recorded seconds and returns the segments that are new since its last call. */
export type LineSeriesGenerator = (recorded: readonly RecordedTick[]) => Segment[];

/** The points of a line in the order of time. Null breaks the line. */
type Path = (Point | null)[];

export function getTicksPerPixel(width: number, length: number): number {
  return length <= width ? 1 : Math.floor(length / width);
}

export function convertTickToPixel(ticksPerPixel: number, tick: number): number {
  return Math.max(0, Math.floor(tick / ticksPerPixel));
}

export function getOffsetTick(ticksPerPixel: number, tick: number): number {
  return tick - (tick % ticksPerPixel);
}

export function getFirstTickOnPixel(ticksPerPixel: number, tick: number): number {
  return Math.max(0, getOffsetTick(ticksPerPixel, tick));
}

/** Each column is drawn as the mean of its readings. A column without any leaves a gap. */
export function createLineSeriesGenerator(
  ticksPerPixel: number,
  reading: 'power' | 'cadence' | 'heartRate',
  startIndex: number,
): LineSeriesGenerator {
  return createGenerator(ticksPerPixel, startIndex, (column) => {
    const values = column.map((second) => second[reading]).filter((value) => value !== null);
    if (values.length === 0) return [null];
    return [{ x: column[0]!.ticks, y: mean(values) }];
  });
}

/** The target is never averaged: a step keeps its exact second, however many seconds share a column. */
export function createTargetLineSeriesGenerator(ticksPerPixel: number, startIndex: number): LineSeriesGenerator {
  return createGenerator(ticksPerPixel, startIndex, (column) => onlyCorners(column.flatMap(targetPath)));
}

function createGenerator(
  ticksPerPixel: number,
  startIndex: number,
  pathOf: (column: readonly RecordedTick[]) => Path,
): LineSeriesGenerator {
  let nextIndex = startIndex;
  let openPixel = 0;
  let openColumn: RecordedTick[] = [];
  let lastPoint: Point | null = null;

  return (recorded) => {
    const segments: Segment[] = [];
    const closeColumn = () => {
      if (openColumn.length === 0) return;
      for (const point of pathOf(openColumn)) {
        if (lastPoint && point) segments.push({ from: lastPoint, to: point });
        lastPoint = point;
      }
      openColumn = [];
    };

    for (const second of recorded.slice(nextIndex)) {
      const pixel = convertTickToPixel(ticksPerPixel, second.ticks);
      if (pixel > openPixel) closeColumn();
      // The rider has skipped a part of the workout.
      if (pixel > openPixel + 1) lastPoint = null;
      openPixel = pixel;
      openColumn.push(second);
      // A column of one second is complete at once. A wider one waits for the first second of the next.
      if (ticksPerPixel === 1) closeColumn();
      nextIndex++;
    }
    return segments;
  };
}

function targetPath({ ticks: x, leftTargetPower: left, rightTargetPower: right }: RecordedTick): Path {
  if (left === null || right === null) return [null];
  return (left === right ? [left] : [left, right]).map((y) => ({ x, y }));
}

/** Leaves out the points in the middle of a straight stretch. */
function onlyCorners(path: Path): Path {
  return path.filter((point, index) => {
    const [before, after] = [path[index - 1], path[index + 1]];
    return !point || !before || !after || !isFloatEqual(getSlope(before, point), getSlope(point, after));
  });
}

function getSlope(from: Point, to: Point): number {
  return (to.y - from.y) / (to.x - from.x);
}
