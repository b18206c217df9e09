/*
 * Builds courses from one small workout and asks them for targets, texts and extendable stretches
 * at chosen seconds. It covers new rides, ramp tests before and after the cool-down is added, and
 * rides restored with their extensions, and also checks the fillers between intervals.
 */
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { expect, test } from 'vitest';
import { foldInFakes } from './courseIntervals';
import { makeCourseFromRideFile, makeCourseFromWorkoutFile } from './makeCourse';
import { makeCourseReaderFromData } from './makeCourseReaderFromData';
import type { CourseInterval, CoursePoint, WorkoutText } from './WorkoutFile';

type Pair = readonly [number, number];
const points = (...pairs: Pair[]): CoursePoint[] => pairs.map(([seconds, ftpPercent]) => ({ seconds, ftpPercent }));
const interval = (name: string, start: number, end: number): CourseInterval => ({
  name,
  start,
  end,
  isFake: false,
  isTest: false,
});
const text = (startTicks: number, words: string, rampTestCooldownOffset: number | null = null): WorkoutText => ({
  startTicks,
  durationTicks: 10,
  text: words,
  rampTestCooldownOffset,
});
const file = {
  sparsePoints: points([0, 50], [60, 100], [60, 100], [120, 100], [120, 50], [300, 50]),
  realIntervals: [interval('Effort', 60, 120), interval('Workout', 0, 300)],
  trainerModes: [],
  workoutTexts: [text(0, 'Easy'), text(60, 'Go')],
  cooldownTextStart: null,
};

test('fillers cover what no interval covers, and the whole workout comes first', () => {
  // The whole workout is recognised in any letter case. Its span does not count as covered;
  // otherwise its end at 300 would leave no room for fillers.
  const intervals = [interval('B', 120, 180), interval('WORKOUT', 0, 300), interval('A', 0, 60)];
  const folded = foldInFakes(intervals, points([0, 50], [300, 50]));
  expect(folded.map(({ name, start, end }) => [name, start, end])).toEqual([
    ['WORKOUT', 0, 300],
    ['A', 0, 60],
    ['Fake', 60, 120],
    ['B', 120, 180],
    ['Fake', 180, 300],
  ]);
  expect(foldInFakes(intervals, [])).toEqual([]);
});

// Second 30 is halfway up the ramp from 50 to 100, hence 75. Only the step at 120 has two
// different sides, and outside the course there is no target.
test.each([
  [-1, null, null],
  [0, 50, 50],
  [30, 75, 75],
  [60, 100, 100],
  [119, 100, 100],
  [120, 100, 50],
  [300, 50, 50],
  [301, null, null],
])('at second %d the target is %d, then %d percent', (tick, left, right) => {
  const target = makeCourseFromWorkoutFile(file, 7, 200).targetPowerAtTickUnrounded(tick);
  expect(target).toEqual({
    leftPercent: left,
    rightPercent: right,
    leftWatts: left && left * 2,
    rightWatts: right && right * 2,
  });
});

test('the rider may extend the time before the first and after the last effort', () => {
  const course = makeCourseFromWorkoutFile(file, 7, 200, [{ text: 'Tranquilo' }]);
  // `map` calls these methods detached from the course and passes an index as well, so they must
  // work without `this` and take only the tick. `targetPowerAtTickUnrounded` could not be used
  // this way: the index would land in `points`.
  expect([59, 60].map(course.isInExtendableWarmupInterval)).toEqual([true, false]);
  expect([119, 120].map(course.isInExtendableCooldownInterval)).toEqual([false, true]);
  // Only the first text has a translation, so the second keeps its own words. A text of 10 seconds
  // starting at 0 is gone at second 10.
  expect([0, 10, 60].map(course.workoutTextAtTick)).toEqual(['Tranquilo', null, 'Go']);
  expect([course.lastTick, course.isFreeRide]).toEqual([300, false]);
  const free = { ...file, sparsePoints: points([0, 0], [600, 0]) };
  expect(makeCourseFromWorkoutFile(free, 7, 200).isFreeRide).toBe(true);
});

test('a ramp test has no end before its cool-down, whose texts follow it', () => {
  // Spin belongs to the cool-down because its offset is set. Its `startTicks` of 300 plays no
  // part, so nothing shows at 300 while there is no cool-down.
  const test = { ...file, workoutTexts: [text(60, 'Go'), text(300, 'Spin', 0)] };
  const course = makeCourseFromWorkoutFile(test, RAMP_TEST_ID, 200);
  expect([course.lastTick, course.lastTickToDisplay, course.workoutTextAtTick(300)]).toEqual([undefined, 300, null]);

  const sparsePoints = points([200, 40], [500, 30]);
  const rampTestCooldown = { cooldownFtp: 200, sparsePoints, interval: interval('Cooldown', 200, 500) };
  const ended = makeCourseReaderFromData({
    ...course,
    sparsePoints: [...points([0, 46], [200, 60]), ...sparsePoints],
    rampTestCooldown,
  });
  expect([ended.lastTick, ended.workoutTextAtTick(60), ended.workoutTextAtTick(200)]).toEqual([500, 'Go', 'Spin']);
  expect([199, 200].map(ended.isInExtendableCooldownInterval)).toEqual([false, true]);
});

test('the texts of a resumed ride move with its longer warm-up, and not with its longer cool-down', () => {
  const extendIntervals = [
    { start: 60, duration: 30, applied: true, undo: false },
    { start: 330, duration: 60, applied: true, undo: false },
  ];
  const courseIntervalData = [interval('Workout', 0, 390), interval('Effort', 90, 150)];
  const ride = { sparseCourseData: points([0, 50], [390, 50]), courseIntervalData, extendIntervals };
  const workoutTexts = [...file.workoutTexts, text(280, 'Well done')];
  const course = makeCourseFromRideFile({ ...file, workoutTexts }, 7, ride, 200);
  // The first extension moves Go from 60 to 90 and Well done from 280 to 310. The second starts at
  // 330, after Effort has ended at 150, and is left out; otherwise Well done would move on to 370.
  expect([60, 90, 310, 370].map(course.workoutTextAtTick)).toEqual([null, 'Go', 'Well done', null]);
});
