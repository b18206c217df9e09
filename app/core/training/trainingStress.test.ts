/*
 * Pins the stress score at the borders of its tapers, and the results for levels and durations
 * outside the usual range.
 */
import { expect, test } from 'vitest';
import { durationOf } from '../dates/DateTime';
import { calculateIntensity, estimateTss, estimateTssFromIntensity } from './trainingStress';

const minutes = (count: number) => durationOf(count * 60_000);

// One second past the hour the score falls from 100 to 95. At exactly 90 minutes the second taper
// already applies: 150 * 0.95 = 142.5, rounded to 143.
test.each([
  [1, 30, 50],
  [1, 60, 100],
  [1, 60 + 1 / 60, 95],
  [1, 90 - 1 / 60, 135],
  [1, 90, 143],
  [1, 120, 187],
  [1, 15 * 60, 825],
  [0.75, 60, 56],
  [0.75, 120, 105],
  [0.55, 60, 30],
])('an intensity factor of %d for %d minutes is a stress of %d', (intensityFactor, length, tss) => {
  expect(estimateTssFromIntensity(intensityFactor, minutes(length))).toBe(tss);
});

test('only the ten levels of intensity give a stress', () => {
  expect([7, 0, 11, 2.5, NaN, null].map((level) => estimateTss(level, minutes(60)))).toEqual([72, 0, 0, 0, 0, 0]);
});

test('intensity relates the factor to what can be held for so long', () => {
  expect(calculateIntensity(1, minutes(60))).toBeCloseTo(101.58, 2);
  // Zero to a negative power is Infinity in JavaScript, and dividing by that gives 0.
  expect(calculateIntensity(1, minutes(0))).toBe(0);
});
