/*
 * Checks that percentage, sign and colour agree for the same change.
 */
import { expect, test } from 'vitest';
import { getFtpChangePercentage, getFtpChangeSign, getPercentageChangeColor } from './ftpChange';

// Math.round takes halves upwards, so one watt from 400 is 0.3 up but -0.2 down.
test.each([
  [250, 262, 4.8, '+', 'green'],
  [400, 401, 0.3, '+', 'green'],
  [400, 399, -0.2, '-', 'grey10'],
  [3000, 3001, 0, '±', 'grey10'],
  [0, 200, Infinity, '+', 'green'],
  [0, 0, NaN, '±', 'grey10'],
])('from %d to %d W is %d %%', (from, to, percentage, sign, color) => {
  expect(getFtpChangePercentage(from, to)).toBe(percentage);
  expect(getFtpChangeSign(from, to)).toBe(sign);
  expect(getPercentageChangeColor(from, to)).toBe(color);
});
