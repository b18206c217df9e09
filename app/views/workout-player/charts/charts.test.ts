/*
 * Checks the charts from the inside out: first the generators that reduce seconds to segments,
 * then the column width, grid lines and interval windows, and last the painting itself. Rides are
 * written as short lists of values, and segments and strokes as "x,y x,y" texts, so that a case
 * can be read as a drawing. The painting tests use a scripted pen and an observable list, which
 * they change to see what the chart does in response.
 */
import type { RecordedTick } from '@app/player/figures/RecordedTick';
import { makeChartFrame } from '@app/widgets/charts/Chart';
import type { LinePen } from '@platform/canvas/Canvas';
import { observable, runInAction } from 'mobx';
import { describe, expect, test } from 'vitest';
import { getCurrentInterval, getYAxisTicks } from './chartGeometry';
import {
  createLineSeriesGenerator,
  createTargetLineSeriesGenerator,
  getTicksPerPixel,
  type Segment,
} from './lineSeries';
import { paintRide } from './paintRide';

/**
 * Power and both sides of the target are equal unless a right target is given, so a case for the
 * target line can use the same lists as one for power.
 */
function second(ticks: number, power: number | null, rightTargetPower = power): RecordedTick {
  return { ticks, power, leftTargetPower: power, rightTargetPower, cadence: null, heartRate: null, speed: null };
}

/** One value a second from tick 0. A hole in the list is a second that was skipped. */
function ride(values: readonly (number | null | undefined | readonly [number, number])[]): RecordedTick[] {
  // The index is the tick, so a hole leaves a jump in time: [100, 110, _, 120] gives ticks 0, 1
  // and 3. A pair such as [150, 200] is a second in which the target steps from 150 to 200.
  return values.flatMap((value, tick) => {
    if (value === undefined) return [];
    return typeof value === 'number' || value === null ? second(tick, value) : second(tick, ...value);
  });
}

const written = (segments: readonly Segment[]) => segments.map(({ from, to }) => `${from.x},${from.y} ${to.x},${to.y}`);
const _ = undefined;

describe('the line of a reading', () => {
  // In the averaging case two seconds share a column: 100 and 200 give 150 at 0, and 300 with null
  // gives 300 at 2. The 400 opens a third column that nothing has closed yet, so no segment
  // reaches it. In the last case ticks 4 and 5 are absent, the column number jumps from 1 to 3,
  // and the line starts afresh at 6.
  test.each([
    ['joins the seconds', 1, [100, 110, 120], ['0,100 1,110', '1,110 2,120']],
    ['breaks at a missing reading', 1, [100, null, 120, 130], ['2,120 3,130']],
    ['breaks where the rider skipped', 1, [100, 110, _, 120, 130], ['0,100 1,110', '3,120 4,130']],
    ['averages a column and holds back the newest', 2, [100, 200, 300, null, 400], ['0,150 2,300']],
    ['breaks at a column without readings', 2, [1, 1, null, null, 3, 3, 4, 4, 5], ['4,3 6,4']],
    ['breaks at a skipped column', 2, [1, 1, 2, 2, _, _, 4, 4, 5, 5, 6], ['0,1 2,2', '6,4 8,5']],
  ])('%s', (_name, ticksPerPixel, values, expected) => {
    expect(written(createLineSeriesGenerator(ticksPerPixel, 'power', 0)(ride(values)))).toEqual(expected);
  });
});

describe('the line of the target', () => {
  // Corners are sought within one column. The ramp therefore gets a segment of its own from 3,1 to
  // 4,2, though it has the same slope as the one that follows.
  test.each([
    ['steps at its exact second', 1, [150, [150, 200], 200], ['0,150 1,150', '1,150 1,200', '1,200 2,200']],
    ['does so inside a column', 5, [1, 1, [1, 2], 2, 2, 2], ['0,1 2,1', '2,1 2,2', '2,2 4,2']],
    ['is one segment for a flat or a ramp', 4, [1, 1, 1, 1, 2, 3, 4, 5, 6], ['0,1 3,1', '3,1 4,2', '4,2 7,5']],
    ['breaks at a missing target', 5, [1, 1, null, 2, 2, 2], ['0,1 1,1', '3,2 4,2']],
  ] as const)('%s', (_name, ticksPerPixel, values, expected) => {
    expect(written(createTargetLineSeriesGenerator(ticksPerPixel, 0)(ride(values)))).toEqual(expected);
  });
});

// 3600 / 411 is 8.76, rounded down to 8, so there can be a few more columns than points.
test.each([
  [411, 0, 1],
  [411, 411, 1],
  [411, 3600, 8],
])('%i points for %i seconds make columns of %i', (width, length, expected) => {
  expect(getTicksPerPixel(width, length)).toBe(expected);
});

// For 120 the chart ends at 240, which rounds up to 250 in steps of 50. Its quarters are 62.5,
// 125, 187.5 and 250; the last lies above 240 and is dropped. For 130 the end is 260, so the step
// is 100 and the quarters are those of 300.
test.each([
  [200, [100, 200, 300, 400]],
  [250, [125, 250, 375, 500]],
  [120, [63, 125, 188]],
  [130, [75, 150, 225]],
  [0, []],
])('the grid for an FTP of %i', (ftp, expected) => {
  expect(getYAxisTicks(ftp)).toEqual(expected);
});

// Margins are 8% of the interval: 48 for 600 seconds, 24 for 300. What would fall outside the
// course is cut off, so 924 becomes 900.
test.each([
  ['the first interval has no margin before it', 3, 599, { chart: [0, 648], interval: [0, 600] }],
  ['a boundary belongs to the later interval', 3, 600, { chart: [576, 900], interval: [600, 900] }],
  ['a course without intervals is shown whole', 1, 600, { chart: [0, 900], interval: [0, 900] }],
])('%s', (_name, count, tick, expected) => {
  const intervals = [
    { start: 0, end: 900 },
    { start: 0, end: 600 },
    { start: 600, end: 900 },
  ].map((interval) => ({ ...interval, name: '', isFake: false, isTest: false }));
  expect(getCurrentInterval({ intervals: intervals.slice(0, count), lastTickToDisplay: 900 }, tick)).toEqual(expected);
});

describe('painting', () => {
  /** A chart of 100 by 400 points with one point for each watt. It lists the strokes that are on its canvas. */
  function paint(recorded: readonly RecordedTick[], from: number, to: number) {
    // Clearing empties this same array, so a test that holds on to it sees what is on the canvas
    // now.
    const strokes: string[] = [];
    let place = '';
    // Heights are turned over, so the texts read in watts from the bottom. A stroke is noted when
    // its line is drawn, which leaves beginPath and stroke with nothing to do.
    const pen: LinePen = {
      strokeStyle: '',
      lineWidth: 1,
      lineCap: 'butt',
      lineJoin: 'miter',
      beginPath() {},
      stroke() {},
      clearRect: () => void (strokes.length = 0),
      moveTo: (x, y) => void (place = `${Math.round(x)},${Math.round(400 - y)}`),
      lineTo(x, y) {
        // Kept before moveTo overwrites the place with the end of the line.
        const start = place;
        this.moveTo(x, y);
        strokes.push(`${start} ${place}`);
      },
    };
    const time = { from: 1000 * from, to: 1000 * to };
    const frame = makeChartFrame({ time, ftp: 200, width: 100, height: 400, xAxisHeight: 0 });
    return { strokes, stop: paintRide(pen, frame, recorded, ['target', 'power']) };
  }
  // Only the list is observable; the seconds in it stay plain objects.
  const observed = (seconds: RecordedTick[]) => observable.array(seconds, { deep: false });

  test('a ride painted second by second is the ride painted at once, as after a reload', () => {
    const seconds = ride(Array.from({ length: 700 }, (_value, tick) => (tick % 97 < 9 ? null : 100 + (tick % 53))));
    const recorded = observed([]);
    const live = paint(recorded, 0, 700);
    // Each second gets an action of its own, so the chart can react to every one separately.
    for (const each of seconds) runInAction(() => recorded.push(each));
    expect(live.strokes.length).toBeGreaterThan(100);
    // Sorted, because only the set of lines has to agree and not the order in which they were
    // drawn.
    expect(live.strokes.toSorted()).toEqual(paint(observed(seconds), 0, 700).strokes.toSorted());
  });

  test('seconds that are ridden again replace their lines, even when the list keeps its length', () => {
    const recorded = observed(ride([100, 110, 120]));
    const { strokes } = paint(recorded, 0, 100);
    // One second out and one in: the length stays 3, so it cannot reveal the change.
    runInAction(() => recorded.splice(2, 1, second(2, 300)));
    // Target and power are equal here and draw the same lines, which the sets merge.
    expect(new Set(strokes)).toEqual(new Set(['0,100 1,110', '1,110 2,300']));
    runInAction(() => recorded.splice(1));
    // One second is left, and a single point makes no line.
    expect(strokes).toEqual([]);
  });

  test("an interval's chart begins with the second before it, and keeps a sprint on the canvas", () => {
    const { strokes } = paint(observed(ride([10, 20, 30, 40, 900])), 3, 103);
    // Second 2 lies one point left of the edge, at -1. The 900 watts exceed the chart's 400 and
    // are drawn at 399.
    expect(strokes.slice(-2)).toEqual(['-1,30 0,40', '0,40 1,399']);
    expect(strokes).toHaveLength(4);
  });

  test('nothing is painted once it has been stopped', () => {
    const recorded = observed(ride([100]));
    const { strokes, stop } = paint(recorded, 0, 100);
    stop();
    // Had painting gone on, this second point would have given a line from 0,100 to 1,100.
    runInAction(() => recorded.push(second(1, 100)));
    expect(strokes).toEqual([]);
  });
});
