/*
 * Turns a recurrence rule into one translated sentence and supplies the weekday labels used in it.
 * The summary function first gathers the numbers, the end date and the weekday list into one set
 * of values. It then picks a table by whether the rule is custom, a row by the recurrence type,
 * and a wording by how the rule ends. Custom rules can also have a step, such as every 3 weeks, so
 * their wordings depend on two numbers. A rule without a row gives an empty string.
 */
import type { DateFormatter } from '@app/components/translation/useDateFormatter';
import { RecurType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { EndCriteria, type IsoWeekday, type RecurrenceFields } from '@app/domain/scheduling/recurrenceFields';

type Dates = Pick<DateFormatter, 'withLocale' | 'localeData'>;

/** Monday first. */
export function recurrenceWeekdays(dates: Dates): { value: IsoWeekday; label: string }[] {
  const sundayFirst = dates.localeData().weekdaysMin();
  // The locale data lists Sunday first, while ISO weekdays run from Monday as 1 to Sunday as 7.
  // Index 0 gives value 1 with the label at 1, Monday; index 6 gives value 7 with the label at 7 %
  // 7 = 0, Sunday.
  return sundayFirst.map((_, index) => ({ value: index + 1, label: sundayFirst[(index + 1) % 7]! }));
}

/** The rule in one line, as "Repeats every 2 weeks (Mo, We, Fr)". */
export function recurrenceSummary(rule: RecurrenceFields, dates: Dates): string {
  const { recurOccurrences = 1, recurCustomEveryCount = 1, recurEndDate, recurCustomWeekdays } = rule;
  // Filtering the full week, not mapping the rule's own list, keeps the labels in Monday-first
  // order without duplicates: [5, 1] still reads as "Mo, Fr". A rule without weekdays matches
  // none, which leaves the label empty.
  const weekdays = recurrenceWeekdays(dates).filter(({ value }) => recurCustomWeekdays?.includes(value));
  const values: Values = {
    recurOccurrences,
    recurCustomEveryCount,
    // The end is a day, not an instant: in the member's time zone it could read as the day before.
    recurEndDateFormatted: recurEndDate ? dates.withLocale(recurEndDate, 'L') : '',
    selectedCustomRecurrencesLabel: weekdays.map(({ label }) => label).join(', '),
  };
  const isCustom = rule.recurType === RecurType.Custom;
  // A custom rule without a custom type falls back to NoRepeat. Neither table has a row for that
  // type, so the lookup gives undefined and the summary is empty.
  const summaries = isCustom ? CUSTOM[rule.recurCustomType ?? RecurType.NoRepeat] : PRESETS[rule.recurType];
  if (!summaries) return '';
  if (rule.recurEndCriteria === EndCriteria.OnDate) return summaries.until(values);
  // Any criterion other than a date or a count, also a missing one, reads as endless. The counted
  // wording is therefore reached only for AfterOccurrences.
  if (rule.recurEndCriteria !== EndCriteria.AfterOccurrences) return summaries.endless(values);
  return summaries.counted(values);
}

type Values = {
  readonly recurOccurrences: number;
  readonly recurCustomEveryCount: number;
  readonly recurEndDateFormatted: string;
  readonly selectedCustomRecurrencesLabel: string;
};

/**
 * Partial, because types without a row are legitimate; callers must handle undefined. A type that
 * does have a row must supply all three endings.
 */
type Summaries = Partial<Record<RecurType, Record<'endless' | 'until' | 'counted', (values: Values) => string>>>;

// Each summary is a whole sentence, so that it can be translated.

const PRESETS: Summaries = {
  [RecurType.Daily]: {
    endless: () => tStr('Repeats daily'),
    until: (values) => tStr({ id: 'Repeats daily until {recurEndDateFormatted}', values }),
    // The plural form is chosen inside the message, so each language applies its own plural rules:
    // 1 gives "Repeats daily once", 3 gives "Repeats daily 3 times".
    counted: (values) =>
      tStr({
        id: '{recurOccurrences, plural, one {Repeats daily once} other {Repeats daily {recurOccurrences} times}}',
        values,
      }),
  },
  [RecurType.Weekly]: {
    endless: () => tStr('Repeats weekly'),
    until: (values) => tStr({ id: 'Repeats weekly until {recurEndDateFormatted}', values }),
    counted: (values) =>
      tStr({
        id: '{recurOccurrences, plural, one {Repeats weekly once} other {Repeats weekly {recurOccurrences} times}}',
        values,
      }),
  },
  [RecurType.Monthly]: {
    endless: () => tStr('Repeats monthly'),
    until: (values) => tStr({ id: 'Repeats monthly until {recurEndDateFormatted}', values }),
    counted: (values) =>
      tStr({
        id: '{recurOccurrences, plural, one {Repeats monthly once} other {Repeats monthly {recurOccurrences} times}}',
        values,
      }),
  },
};

const CUSTOM: Summaries = {
  [RecurType.Daily]: {
    // Here the plural depends on the step, not on the number of occurrences: 1 reads "Repeats
    // daily", 3 reads "Repeats every 3 days".
    endless: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats daily} other {Repeats every {recurCustomEveryCount} days}}',
        values,
      }),
    until: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats daily until {recurEndDateFormatted}} other {Repeats every {recurCustomEveryCount} days until {recurEndDateFormatted}}}',
        values,
      }),
    // Step and count both change the wording, which takes four whole sentences. Their order in the
    // list must match the tuple that byStepAndCount takes apart, as the compiler sees only four
    // strings.
    counted: (values) =>
      byStepAndCount(values, [
        tStr({ id: 'Repeats daily once', values }),
        tStr({ id: 'Repeats daily {recurOccurrences} times', values }),
        tStr({ id: 'Repeats every {recurCustomEveryCount} days once', values }),
        tStr({ id: 'Repeats every {recurCustomEveryCount} days {recurOccurrences} times', values }),
      ]),
  },
  [RecurType.Weekly]: {
    endless: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats weekly ({selectedCustomRecurrencesLabel})} other {Repeats every {recurCustomEveryCount} weeks ({selectedCustomRecurrencesLabel})}}',
        values,
      }),
    until: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats weekly until {recurEndDateFormatted} ({selectedCustomRecurrencesLabel})} other {Repeats every {recurCustomEveryCount} weeks until {recurEndDateFormatted} ({selectedCustomRecurrencesLabel})}}',
        values,
      }),
    counted: (values) =>
      byStepAndCount(values, [
        tStr({ id: 'Repeats weekly once ({selectedCustomRecurrencesLabel})', values }),
        tStr({ id: 'Repeats weekly {recurOccurrences} times ({selectedCustomRecurrencesLabel})', values }),
        tStr({ id: 'Repeats every {recurCustomEveryCount} weeks once ({selectedCustomRecurrencesLabel})', values }),
        tStr({
          id: 'Repeats every {recurCustomEveryCount} weeks {recurOccurrences} times ({selectedCustomRecurrencesLabel})',
          values,
        }),
      ]),
  },
  [RecurType.Monthly]: {
    endless: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats monthly} other {Repeats every {recurCustomEveryCount} months}}',
        values,
      }),
    until: (values) =>
      tStr({
        id: '{recurCustomEveryCount, plural, one {Repeats monthly until {recurEndDateFormatted}} other {Repeats every {recurCustomEveryCount} months until {recurEndDateFormatted}}}',
        values,
      }),
    counted: (values) =>
      byStepAndCount(values, [
        tStr({ id: 'Repeats monthly once', values }),
        tStr({ id: 'Repeats monthly {recurOccurrences} times', values }),
        tStr({ id: 'Repeats every {recurCustomEveryCount} months once', values }),
        tStr({ id: 'Repeats every {recurCustomEveryCount} months {recurOccurrences} times', values }),
      ]),
  },
};

function byStepAndCount(values: Values, [once, times, steppedOnce, steppedTimes]: [string, string, string, string]) {
  // Compares with exactly 1, because the "once" sentences contain no count. A step of 2 with a
  // count of 1 picks the third sentence, "Repeats every 2 weeks once (Mo)"; a step of 1 with a
  // count of 5 picks the second.
  const isOnce = values.recurOccurrences === 1;
  if (values.recurCustomEveryCount === 1) return isOnce ? once : times;
  return isOnce ? steppedOnce : steppedTimes;
}
