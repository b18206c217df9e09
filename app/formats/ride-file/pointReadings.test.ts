/*
 * Pins how a second finds its recorded point across gaps, and how grades are averaged.
 */
import { expect, it } from 'vitest';
import { calculateGrade, indexAtSecond } from './pointReadings';

it('finds the point of a second by its tick', () => {
  // Second 30 meets tick 60, too far off, while second 0 accepts tick 1.
  const points = [1, 2, 60, 61].map((ticks) => ({ ticks }));
  expect([0, 1, 2, 30, 60, 61, 62].map((second) => indexAtSecond(points, second))).toEqual([0, 0, 1, -1, 2, 3, -1]);
});

it.each([
  ['a steady climb', [100, 101, 102, 103, 104], 2, 5],
  ['the first point', [100, 101, 103, 150], 0, 7.5],
  ['a jump of the altimeter, which counts as flat', [100, 101, 110, 111, 112], 2, 3.75],
  ['a single point', [100], 0, null],
])('gives the grade of %s', (_, altitudes, index, grade) => {
  // Steps of 20 make a rise of 1 a grade of 5 percent.
  const points = altitudes.map((altitude, step) => ({ altitude, distance: 20 * step }));
  expect(calculateGrade(points, index)).toEqual(grade && expect.closeTo(grade));
});
