/*
 * Checks the expansion of points into targets and the ratings drawn from them, with levels
 * compared to each other rather than to fixed numbers.
 */
import { ProgressionId } from '@app/core/enumerations';
import { expect, test } from 'vitest';
import { intensityFactorOf, levelsOf, targetsOf } from './rateCourse';

const steady = (percent: number, minutes: number) => Array<number>(minutes * 60).fill(percent);
const rounds = (count: number, ...round: number[][]) => Array.from({ length: count }, () => round.flat()).flat();

test('targets follow ramps and steps, second by second', () => {
  const points = [
    [0, 50],
    [4, 90],
    [4, 100],
    [6, 100],
  ].map(([seconds, ftpPercent]) => ({ seconds: seconds!, ftpPercent: ftpPercent! }));
  // The ramp rises by 10 a second and its end point adds no value, because second 4 already
  // belongs to the next step.
  expect(targetsOf(points)).toEqual([50, 60, 70, 80, 100, 100]);
});

test('hard and easy in turn cost more than their average', () => {
  expect(intensityFactorOf(steady(100, 60))).toBeCloseTo(1);
  // The average is only 90, which would give 0.9.
  expect(intensityFactorOf(rounds(6, steady(120, 5), steady(60, 5)))).toBeGreaterThan(0.98);
});

test('a level grows with time, with power and with shorter rests', () => {
  const level = (targets: number[]) => levelsOf(targets).get(ProgressionId.Threshold)!;
  const base = level(rounds(3, steady(97, 8), steady(50, 5)));
  expect(level(rounds(4, steady(97, 8), steady(50, 5)))).toBeGreaterThan(base);
  expect(level(rounds(3, steady(100, 8), steady(50, 5)))).toBeGreaterThan(base);
  expect(level(rounds(3, steady(97, 8), steady(50, 2)))).toBeGreaterThan(base);
  // The same 24 minutes of work as the base, without rests.
  expect(level(rounds(1, steady(97, 24)))).toBeGreaterThan(base);
});
