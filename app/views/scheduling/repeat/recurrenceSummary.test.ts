/*
 * Checks the sentence that sums up a repeat rule, one table row per rule. The small builders below
 * supply the endings and custom steps, which the rows combine by spreading.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import { RecurType } from '@app/core/enumerations';
import { EndCriteria, type RecurrenceFields } from '@app/domain/scheduling/recurrenceFields';
import moment from 'moment-timezone';
import { expect, it } from 'vitest';
import { recurrenceSummary } from './recurrenceSummary';

const { Daily, Weekly, Monthly, Custom, NoRepeat } = RecurType;
/**
 * A plain replacement for the date formatter, tied to English weekday names so that the expected
 * texts are fixed.
 */
const dates = {
  withLocale: (date: moment.Moment, format?: string) => date.format(format),
  localeData: () => moment.localeData('en'),
};
const after = (recurOccurrences: number) => ({ recurEndCriteria: EndCriteria.AfterOccurrences, recurOccurrences });
const until = { recurEndCriteria: EndCriteria.OnDate, recurEndDate: parseDay('2024-06-07') };
/**
 * The days are out of order on purpose: 7, 1, 3 must read Mo, We, Su. Rules in days or months
 * carry them too and must not mention them.
 */
const every = (recurCustomEveryCount: number, recurCustomType: RecurType) => ({
  recurType: Custom,
  recurCustomType,
  recurCustomEveryCount,
  recurCustomWeekdays: [7, 1, 3],
});

// A custom step of 1 reads like the plain kind, "weekly" and not "every 1 weeks", and a count of 1
// reads "once".
it.each<[string, RecurrenceFields]>([
  ['', { recurType: NoRepeat }],
  ['', { recurType: Custom }],
  ['Repeats daily once', { recurType: Daily, ...after(1) }],
  ['Repeats weekly 8 times', { recurType: Weekly, ...after(8) }],
  ['Repeats monthly until 06/07/2024', { recurType: Monthly, ...until }],
  ['Repeats every 2 weeks (Mo, We, Su)', every(2, Weekly)],
  ['Repeats weekly until 06/07/2024 (Mo, We, Su)', { ...every(1, Weekly), ...until }],
  ['Repeats every 3 days once', { ...every(3, Daily), ...after(1) }],
  ['Repeats monthly 5 times', { ...every(1, Monthly), ...after(5) }],
])('reads "%s"', (summary, rule) => {
  expect(recurrenceSummary(rule, dates)).toBe(summary);
});
