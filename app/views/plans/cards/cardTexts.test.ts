/*
 * Pins down how durations and distances are written on the cards, including the inputs that give a
 * shortened or empty text.
 */
import moment from 'moment';
import { expect, it } from 'vitest';
import { formatDistances, formatDurationDisplay, formatDurationRangeDisplay } from './cardTexts';

// Seconds are dropped, not rounded, and hours() leaves whole days out, so 25 hours read as 1 hr.
it.each([
  ['PT45M', '45 min'],
  ['PT90M', '1 hr 30 min'],
  ['PT2H', '2 hrs'],
  ['PT1H40S', '1 hr'],
  ['PT30S', '0 min'],
  ['PT25H', '1 hr'],
])('writes %s as %s', (duration, text) => {
  expect(formatDurationDisplay(moment.duration(duration))).toBe(text);
});

it.each([
  ['PT45M', 'PT90M', '45 min - 1 hr 30 min'],
  ['PT30M', 'PT30M40S', '30 min'],
])('writes %s to %s as "%s"', (min, max, text) => {
  expect(formatDurationRangeDisplay({ min: moment.duration(min), max: moment.duration(max) })).toBe(text);
});

// The larger end picks the unit: 1500 turns 800 into 0.8 as well. A maximum of 0 leaves one
// figure, a minimum of 0 leaves nothing.
it.each([
  [800, 800, '800m'],
  [400, 800, '400-800m'],
  [800, 1500, '0.8-1.5km'],
  [2000, 2000, '2.0km'],
  [1250, 0, '1.25km'],
  [0, 1500, ''],
])('writes %d to %d metres as "%s"', (min, max, text) => {
  expect(formatDistances(min, max)).toBe(text);
});

it('gives the ends of a range of metres apart, in one unit', () => {
  expect(formatDistances(800, 1500, false)).toEqual({ min: '0.8', max: '1.5', uom: 'km' });
  expect(formatDistances(1500, 0, false, 'm')).toEqual({ min: '1500', max: '', uom: 'm' });
});
