/*
 * Checks the target and the interval length that are read from a small course at chosen times,
 * including its steps, its ramp and both ends.
 */
import { expect, it } from 'vitest';
import { findFtpPercentAtTime, findIntervalDurationAtTime } from './courseReadings';

/**
 * Two points at the same second form a step, here at 600 and 900. The first point lies at 30 so
 * that a time before it can be tested.
 */
const sparsePoints = [
  { seconds: 30, ftpPercent: 40 },
  { seconds: 600, ftpPercent: 40 },
  { seconds: 600, ftpPercent: 50 },
  { seconds: 900, ftpPercent: 100 },
  { seconds: 900, ftpPercent: 45 },
  { seconds: 1000, ftpPercent: 45 },
];
const interval = (name: string, start: number, end: number) => ({ name, start, end, isFake: false, isTest: false });

// At 750, halfway up the ramp from 50 to 100, the target is 75. The ramp is the only named
// interval, so the gaps around it count as intervals of 600 and 100 seconds.
it.each([
  ['before the first point', 0, 40, 600],
  ['just before a step', 599, 40, 600],
  ['at a step', 600, 50, 300],
  ['on a ramp', 750, 75, 300],
  ['at the end of a ramp', 900, 45, 100],
  ['past the end', 1000, 0, 100],
])('reads target and interval %s', (_, seconds, percent, length) => {
  expect(findFtpPercentAtTime(sparsePoints, seconds * 1000)).toBe(percent);
  // A file need not have an interval for the whole workout.
  for (const whole of [[], [interval('Workout', 0, 1000)]]) {
    const realIntervals = [interval('Ramp', 600, 900), ...whole];
    expect(findIntervalDurationAtTime({ sparsePoints, realIntervals }, seconds * 1000)).toBe(length * 1000);
  }
});

it('reads zeros from an empty course', () => {
  expect(findFtpPercentAtTime([], 0)).toBe(0);
  expect(findIntervalDurationAtTime({ sparsePoints: [], realIntervals: [] }, 0)).toBe(0);
});
