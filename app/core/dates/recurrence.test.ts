/*
 * Checks how a repeat rule becomes dated occurrences, which excluded positions carry over when a
 * series starts anew from one of its days, and that each occurrence has its own id. The rows state
 * only what differs from a default rule of Monday, Wednesday and Friday with five occurrences.
 * Positions count from 0 at the start day, and exclusions and ids both refer to them.
 */
import { expect, it } from 'vitest';
import { RecurType, WeekDays } from '../enumerations';
import { occurrenceId, occurrencesOf, positionsLeft, type RepeatRule } from './recurrence';
import { parseDay } from './StoredDay';

const { Monday, Wednesday, Friday, Sunday } = WeekDays;

function ruleFrom(start: string, rule: Partial<RepeatRule>): RepeatRule {
  // The chosen weekdays are one number, the sum of their values, and 0 means that none is chosen.
  const weekly = { recurType: RecurType.CustomWeekly, recurEvery: 1, weekDays: Monday + Wednesday + Friday };
  // The row's rule is spread last, so it can replace any default, even the 5 occurrences with
  // null.
  return { ...weekly, startDate: parseDay(start), endDate: null, occurrences: 5, excludedIndices: [], ...rule };
}

const expand = (start: string, rule: Partial<RepeatRule>) => occurrencesOf(ruleFrom(start, rule));

// The start day counts even if its weekday is not chosen: Tuesday 01-02 is the first of two. Weeks
// run from Monday to Sunday, so every second week from Sunday 01-07 goes on at Monday 01-15. An
// exclusion uses up its place: without position 2, which is 01-03, five daily occurrences leave
// four. The end day itself is included.
it.each<[string, string, Partial<RepeatRule>, string]>([
  ['on three weekdays', '2024-01-03', {}, '01-03 01-05 01-08 01-10 01-12'],
  ['every second week', '2024-01-03', { recurEvery: 2 }, '01-03 01-05 01-15 01-17 01-19'],
  ['with Sunday as the end of the week', '2024-01-01', { weekDays: Monday + Sunday }, '01-01 01-07 01-08 01-14 01-15'],
  ['from a Sunday', '2024-01-07', { weekDays: Monday + Wednesday, recurEvery: 2 }, '01-07 01-15 01-17 01-29 01-31'],
  ['from a day that is not selected', '2024-01-02', { occurrences: 2 }, '01-02 01-03'],
  ['without weekdays', '2024-01-07', { weekDays: 0, recurEvery: 3, occurrences: 3 }, '01-07 01-28 02-18'],
  ['monthly from the 31st', '2024-01-31', { recurType: RecurType.Monthly }, '01-31 02-29 03-31 04-30 05-31'],
  [
    'counting exclusions',
    '2024-01-01',
    { recurType: RecurType.Daily, excludedIndices: [2] },
    '01-01 01-02 01-04 01-05',
  ],
  ['until a day', '2024-01-01', { endDate: parseDay('2024-01-05') }, '01-01 01-03 01-05'],
  ['that ends before it starts', '2024-01-01', { endDate: parseDay('2023-12-31') }, ''],
  ['that does not repeat', '2024-01-01', { recurType: RecurType.NoRepeat }, '01-01'],
  ['from 1899', '1899-12-31', {}, ''],
])('a series %s', (_, start, rule, days) => {
  expect(
    expand(start, rule)
      .map(({ date }) => date.format('MM-DD'))
      .join(' '),
  ).toBe(days);
});

it.each<[string, string, Partial<RepeatRule>, number[]]>([
  ['the same day', '2024-01-10', {}, [0, 1, 5]],
  ['a free day before it', '2024-01-09', {}, [0, 2, 6]],
  ['a free day after it', '2024-01-11', {}, [0, 1, 5]],
  ['another chosen day', '2024-01-15', {}, [0, 3]],
  ['a free day, with an earlier end', '2024-01-11', { occurrences: 2 }, [0, 1, 5]],
  ['the same day, every second week', '2024-01-10', { recurEvery: 2 }, []],
  ['the same day, with other weekdays', '2024-01-10', { weekDays: Wednesday + Friday }, []],
])('what has left a series on three weekdays stays away when its fifth day moves to %s', (_, start, change, left) => {
  // The old positions 2, 4, 5 and 9 are 01-05, 01-10, 01-12 and 01-22. Moving position 4 to
  // Tuesday 01-09 makes it 0, then 01-10 is 1, 01-12 is 2 and 01-22 is 6, hence 0, 2, 6. Days
  // before the new start drop out, but position 9 is kept although it lies after the end day.
  // Another interval or other weekdays keep nothing.
  const old = ruleFrom('2024-01-01', { excludedIndices: [2, 4, 5, 9], endDate: parseDay('2024-01-12') });
  expect(positionsLeft(old, ruleFrom(start, change), 4)).toEqual(left);
});

it('an endless series goes on for eleven years of days, each with a GUID of its own', () => {
  const series = crypto.randomUUID();
  const endless = expand('2000-01-01', { recurType: RecurType.Daily, occurrences: null });
  expect(endless.at(-1)!.date.year()).toBe(2011);
  const ids = endless.map(({ index }) => occurrenceId(series, index));
  // The id of the series is in the set too, so the size is one more than the count only if no
  // occurrence repeats it or another occurrence's id.
  expect(new Set([series, ...ids]).size).toBe(endless.length + 1);
  for (const id of ids) expect(id).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);
});
