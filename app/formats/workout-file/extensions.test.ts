/*
 * Runs an extension of 30 seconds at second 60, and its undo, through the functions that rebuild
 * course points and intervals. Further tests cover which extensions remain after a series of undos
 * and how intervals are sorted into length filters.
 */
import { expect, test } from 'vitest';
import {
  regenerateCourseDataWithExtension,
  regenerateCourseIntervalDataWithExtension,
  removeIntervalExtendUndoPairs,
} from './extensions';
import { getFilterIntervalData } from './intervalLengths';

type Pairs = readonly (readonly [number, number])[];
const extend = { start: 60, duration: 30, applied: false, undo: false };
const undo = { ...extend, undo: true };

// In the flat case the point at 60 itself moves to 90. After a ramp it stays, and a flat pair from
// 60 to 90 is put in, which the undo cuts out again.
test.each<[string, Pairs, Pairs]>([
  [
    'a flat segment grows',
    [
      [0, 100],
      [60, 100],
      [60, 50],
      [120, 50],
    ],
    [
      [0, 100],
      [90, 100],
      [90, 50],
      [150, 50],
    ],
  ],
  [
    'a ramp is held at its end',
    [
      [0, 50],
      [60, 100],
      [60, 100],
      [120, 100],
    ],
    [
      [0, 50],
      [60, 100],
      [60, 100],
      [90, 100],
      [90, 100],
      [150, 100],
    ],
  ],
])('%s, and the undo brings it back', (_, given, extended) => {
  const points = given.map(([seconds, ftpPercent]) => ({ seconds, ftpPercent }));
  const result = regenerateCourseDataWithExtension(points, extend);
  expect(result.map(({ seconds, ftpPercent }) => [seconds, ftpPercent])).toEqual(extended);
  expect(regenerateCourseDataWithExtension(result, undo)).toEqual(points);
  expect(regenerateCourseDataWithExtension(points, { ...extend, applied: true })).toEqual(points);
  // The last point lies at 120, so no point is left to extend at 121.
  expect(() => regenerateCourseDataWithExtension(points, { ...extend, start: 121 })).toThrow(
    'No course found after append',
  );
});

test('the interval that ends where the extension begins grows, later ones move', () => {
  const intervals = [
    [0, 30],
    [0, 60],
    [60, 120],
  ].map(([start, end]) => ({ start: start!, end: end!, name: '', isFake: false, isTest: false }));
  const result = regenerateCourseIntervalDataWithExtension(intervals, extend);
  expect(result.map(({ start, end }) => [start, end])).toEqual([
    [0, 30],
    [0, 90],
    [90, 150],
  ]);
});

test('an undo takes back the latest extension that stands', () => {
  const last = { ...extend, start: 500 };
  // The first two undos empty the list and the third has nothing to take back, so it must not
  // affect the extension added later.
  expect(removeIntervalExtendUndoPairs([extend, { ...extend, start: 90 }, undo, undo, undo, last])).toEqual([last]);
});

test('an interval stands for one length only', () => {
  const flags = (...lengths: number[]) =>
    Object.values(getFilterIntervalData(lengths.map((end) => ({ start: 0, end }))));
  expect(flags(30)).toEqual([true, false, false, false]);
  // 30 seconds fits both burst and short, as the ranges include their ends; the second one moves
  // on because burst is taken.
  expect(flags(30, 30)).toEqual([true, true, false, false]);
  expect(flags(45, 400)).toEqual([false, true, true, false]);
  expect(flags(3600)).toEqual([false, false, false, true]);
});
