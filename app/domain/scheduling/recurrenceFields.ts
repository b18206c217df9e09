// A repeat rule as the forms hold it, and its way to and from the stored one.

import { type DateTime } from '@app/core/dates/DateTime';
import { isoWeekdaysOf, weekdayFlag } from '@app/core/dates/recurrence';
import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { RecurType } from '@app/core/enumerations';
import type { PlannedActivity } from '../calendar/PlannedActivity';

export enum IsoWeekday {
  Monday = 1,
  Tuesday,
  Wednesday,
  Thursday,
  Friday,
  Saturday,
  Sunday,
}

export enum EndCriteria {
  Never,
  OnDate,
  AfterOccurrences,
}

export const DEFAULT_RECUR_OCCURRENCES = 1;
export const DEFAULT_RECUR_CUSTOM_EVERY_COUNT = 1;

export interface RecurrenceFields {
  /** Never a combined kind: `Custom` goes with `recurCustomType`. */
  readonly recurType: RecurType;
  readonly recurEndCriteria?: EndCriteria;
  /**
   * Holds a day under the other criteria too, so that a form has one to offer. It takes effect
   * with `OnDate` alone.
   */
  readonly recurEndDate?: StoredDay;
  /** The number of occurrences in the whole series, also when a later one is being edited. */
  readonly recurOccurrences?: number;
  readonly recurCustomType?: RecurType;
  readonly recurCustomEveryCount?: number;
  readonly recurCustomWeekdays?: readonly IsoWeekday[];
}

export const NO_REPEAT: RecurrenceFields = { recurType: RecurType.NoRepeat };

export function convertDateToIsoWeekday(date: DateTime): IsoWeekday {
  return date.isoWeekday();
}

/** The sum of the days' `WeekDays` flags. */
export function normalizeIsoWeekdays(weekdays: readonly IsoWeekday[]): number {
  return weekdays.reduce<number>((mask, weekday) => mask | weekdayFlag(weekday), 0);
}

/**
 * The zone matters for one case only: a custom rule without weekdays, which is offered today's
 * weekday as the member sees it.
 */
export function getRecurrenceFieldsFromPlannedActivity(
  activity: Pick<PlannedActivity, 'calendarRecurrence' | 'date'>,
  zone: string,
): RecurrenceFields {
  if (!activity.calendarRecurrence) return NO_REPEAT;
  const { endDate, occurrences, recurEvery, recurType, isCustom, weekDays } = activity.calendarRecurrence;
  // A count of occurrences wins over an end date. A series that has both is shown as ending after
  // its occurrences.
  const endsOn = occurrences === null ? endDate : null;
  const otherwise = endsOn ? EndCriteria.OnDate : EndCriteria.Never;
  const end = {
    recurEndCriteria: occurrences === null ? otherwise : EndCriteria.AfterOccurrences,
    recurEndDate: endsOn ?? activity.date,
    recurOccurrences: occurrences ?? DEFAULT_RECUR_OCCURRENCES,
  };
  if (!isCustom) return { recurType, ...end };
  // A stored custom kind is `Custom` plus the plain kind, so the subtraction gives back what
  // `getNormalizedActivityData` has added.
  return {
    recurType: RecurType.Custom,
    recurCustomType: recurType - RecurType.Custom,
    recurCustomEveryCount: recurEvery,
    recurCustomWeekdays: weekDays ? isoWeekdaysOf(weekDays) : [convertDateToIsoWeekday(todayOf({ timezoneId: zone }))],
    ...end,
  };
}

/** The stored rule of a series that begins with the activity on the date. Count and step are at least 1. */
export function getNormalizedActivityData(
  fields: RecurrenceFields,
  date: DateTime,
  activity: Pick<PlannedActivity, 'recurrenceIndex'>,
) {
  const { recurType, recurEndCriteria, recurCustomType = RecurType.Daily } = fields;
  const isCustom = recurType === RecurType.Custom;
  // A single activity has a null index and counts as the first occurrence.
  const earlier = Math.max(activity.recurrenceIndex ?? 0, 0);
  // The form counts the whole series, but the new one begins here. Of 5 occurrences, the one at
  // index 2 leaves 3. With a total of 2 it leaves 0, which `atLeastOne` raises to 1, so the edited
  // occurrence itself remains.
  const left = (fields.recurOccurrences ?? DEFAULT_RECUR_OCCURRENCES) - earlier;
  const step = fields.recurCustomEveryCount ?? DEFAULT_RECUR_CUSTOM_EVERY_COUNT;
  const normalizedRecurType: RecurType = isCustom ? RecurType.Custom + recurCustomType : recurType;
  // Chosen weekdays count in a custom weekly rule. Any other kind takes the weekday of its start,
  // and so follows when the start moves.
  const weekdays =
    normalizedRecurType === RecurType.CustomWeekly ? (fields.recurCustomWeekdays ?? []) : [date.isoWeekday()];
  // Values that belong to another criterion are dropped here: an end date left over in the form
  // becomes null when the series ends after a count.
  return {
    normalizedRecurEndDate: recurEndCriteria === EndCriteria.OnDate ? (fields.recurEndDate ?? null) : null,
    normalizedOccurrences: recurEndCriteria === EndCriteria.AfterOccurrences ? atLeastOne(left) : null,
    recurCustomEveryCount: isCustom ? atLeastOne(step) : 1,
    normalizedRecurType,
    normalizedWeekdays: normalizeIsoWeekdays(weekdays),
  };
}

/**
 * Rounds down, so 2.7 gives 2. The comparison is false for NaN as well, which gives 1 like 0 and
 * negative numbers.
 */
const atLeastOne = (count: number) => (count >= 1 ? Math.floor(count) : 1);
