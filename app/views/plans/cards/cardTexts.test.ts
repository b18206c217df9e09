import moment from 'moment';
import { expect, it } from 'vitest';
import { formatDistances, formatDurationDisplay, formatDurationRangeDisplay } from './cardTexts';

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

it('writes both ends of a range, even when they are equal', () => {
  const hour = moment.duration(1, 'hour');
  expect(formatDurationRangeDisplay(hour, hour)).toBe('1 hr - 1 hr');
});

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
