/*
 * Checks what the display derives from one small course at a given tick: the preview segments, the
 * time left and the targets. The course is built from a handful of points for an FTP of 201, and
 * each case gets a fresh display that stands still at its tick.
 */
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { expect, test } from 'vitest';
import { IntervalTracker } from '../figures/liveIntervals';
import { RideDisplay } from './RideDisplay';

/**
 * Each pair is seconds and percent of FTP. Two pairs at one second make a step, as from 50 to 90 %
 * at 60; different values at different seconds make a ramp, as from 90 to 100 % until 90.
 */
const sparsePoints = '0:50 60:50 60:90 90:100 90:110 120:110 120:40 150:40 150:120 180:120 180:30 240:30'
  .split(' ')
  .map((point) => point.split(':').map(Number))
  .map(([seconds = 0, ftpPercent = 0]) => ({ seconds, ftpPercent }));
const realIntervals = [
  { start: 0, end: 240, name: 'Workout' },
  { start: 60, end: 120, name: 'Over 1' },
  { start: 150, end: 180, name: '2x20' },
].map((interval) => ({ ...interval, isFake: false, isTest: false }));
const file = { sparsePoints, realIntervals, trainerModes: [], workoutTexts: [], cooldownTextStart: null };
const course = makeCourseFromWorkoutFile(file, 1, 201);

const displayAt = (tick: number) =>
  new RideDisplay({
    course,
    tickToDisplay: tick,
    currentIntervalSummary: new IntervalTracker(course, []).summaryAt(tick),
  });

test('each straight segment is previewed under the name of its interval', () => {
  const display = displayAt(90);
  expect(display.previewIntervals.map(({ name }) => name)).toEqual([
    'Warmup',
    'Over',
    'Over',
    'Rest',
    '2x20',
    'Cooldown',
  ]);
  expect(display.previewIntervals[1]).toEqual({ name: 'Over', start: 60, end: 90, ftpRange: [0.9, 1] });
  expect(display.futurePreviewIntervals(2).map(({ start }) => start)).toEqual([120, 150]);
  expect(display.previewIntervals.filter((each) => display.previewIntervalIsExpired(each))).toHaveLength(2);
  expect(display.previewIntervals.filter((each) => display.previewIntervalIsCurrent(each))).toHaveLength(1);
});

// 90 % of 201 is 180.9 and shows as 181; 110 % is 221.1 and shows as 221. The last segment starts
// at 180, so nothing follows it.
test.each([
  [0, { ticksUntilNextPreview: 60, nextTargetPower: 181 }],
  [89, { ticksUntilNextPreview: 1, nextTargetPower: 221 }],
  [180, { ticksUntilNextPreview: null, nextTargetPower: null }],
])('what comes next at tick %i', (tick, expected) => expect(displayAt(tick)).toMatchObject(expected));

// At tick 60 the step has two targets, 101 watts before it and 181 after it.
test.each([
  [0, { currentPreviewIntervalIndex: 0, displayedTicksLeftInInterval: 60, isNextIntervalIncrease: true }],
  [60, { targetPowerSameAsRedIve: { leftWatts: 101, rightWatts: 181 }, isNextIntervalIncrease: false }],
  [179, { currentPreviewIntervalIndex: 4, displayedTicksLeftInInterval: 1, isOnLastInterval: false }],
  [240, { currentPreviewInterval: null, displayedTicksLeftInInterval: 0, remainingTicks: 0, isOnLastInterval: true }],
])('at tick %i', (tick, expected) => expect(displayAt(tick)).toMatchObject(expected));
