/*
 * Pins the text forms of durations in both directions, parsing and formatting, including which
 * texts are refused.
 */
import { expect, it } from 'vitest';
import { durationOf } from './DateTime';
import { ApiTimeSpanFormat, formatDuration, parseTimeSpan, TIME_OF_DAY_FORMAT } from './timeSpan';

// A colon ends the days only if two more follow: "07:30" is 7.5 hours, "01:12:00:00.000" is 36.
it.each([
  ['00:45:00', 2700],
  ['07:30', 27_000],
  ['1.02:03:04.5', 93_784.5],
  ['-00:00:01', -1],
  ['01:12:00:00.000', 129_600],
  ['', 0],
])('reads "%s" as %d seconds', (text, seconds) => {
  expect(parseTimeSpan(text).asSeconds()).toBe(seconds);
});

it.each(['soon', '90', '<html>', '1:2:3:4:5'])('refuses "%s"', (text) => {
  expect(() => parseTimeSpan(text)).toThrow('not a time span');
});

it('writes time spans and times of day', () => {
  expect(formatDuration(durationOf(5_400_000), ApiTimeSpanFormat)).toBe('00:01:30:00.000');
  // Days never roll over into months, and milliseconds are padded to three digits.
  expect(formatDuration(durationOf(45 * 86_400_000 + 7), ApiTimeSpanFormat)).toBe('45:00:00:00.007');
  expect(formatDuration(durationOf(27_000_000), TIME_OF_DAY_FORMAT)).toBe('07:30:00');
});
