// The days of a repeating activity. The web service matches rides with occurrences, so it counts them with this code too.

import { RecurType, type WeekDays } from '../enumerations';
import { BY_UTC, latestOf, parseDay, type StoredDay, todayOf } from './StoredDay';

export interface RepeatRule {
  readonly startDate: StoredDay;
  readonly endDate: StoredDay | null;
  /** How many positions the series has, the excluded ones among them. Null or 0 sets no limit. */
  readonly occurrences: number | null;
  readonly recurEvery: number;
  readonly recurType: RecurType;
  /** A sum of `WeekDays`. */
  readonly weekDays: number;
  readonly excludedIndices: readonly number[];
}

export interface Occurrence {
  /** The position in the series, from 0. */
  readonly index: number;
  readonly date: StoredDay;
}

const FIRST_YEAR = 1900;
const LAST_DAY = parseDay('9999-12-31');
/** As many as an occurrence's id can tell apart: more than eleven years of days. */
const MOST_POSITIONS = 4095;
const ISO_WEEKDAYS = [1, 2, 3, 4, 5, 6, 7];

/** Monday is 1 and Sunday 7. */
export const weekdayFlag = (isoWeekday: number): WeekDays => 1 << (isoWeekday - 1);

export function isoWeekdaysOf(weekDays: number): number[] {
  return ISO_WEEKDAYS.filter((weekday) => weekDays & weekdayFlag(weekday));
}

/** The first is on the start date, whatever its weekday. A series without an end date reaches a year ahead. */
export function occurrencesOf(rule: RepeatRule): Occurrence[] {
  if (rule.startDate.year() < FIRST_YEAR) return [];
  const lastDate = rule.endDate ?? todayOf(BY_UTC).add(1, 'year');
  const positions = Math.min(rule.occurrences || Infinity, MOST_POSITIONS);
  const excluded = new Set(rule.excludedIndices);
  const found: Occurrence[] = [];
  let date: StoredDay | null = rule.startDate.clone();
  for (let index = 0; index < positions && date?.isSameOrBefore(lastDate, 'day'); index++) {
    if (!excluded.has(index)) found.push({ index, date });
    date = nextDate(date, index, rule);
  }
  return found;
}

/**
 * The positions of a rule whose occurrences were deleted, moved or done in the series that it follows from the position
 * `first` on. With a new rhythm, the rule plans every day again.
 */
export function positionsLeft(old: RepeatRule, rule: RepeatRule, first = 0): number[] {
  const { recurType, recurEvery, weekDays, excludedIndices: left } = old;
  if (left.length === 0 || recurType !== rule.recurType || recurEvery !== rule.recurEvery) return [];
  if (recurType !== RecurType.CustomWeekly || (isOnOneWeekday(old, first) && isOnOneWeekday(rule)))
    return left.filter((index) => index >= first).map((index) => index - first);
  if (weekDays !== rule.weekDays) return [];
  // Several chosen weekdays do not move with the start, so later occurrences keep their days, but not their positions.
  const days = occurrencesOf({ ...old, excludedIndices: [], occurrences: Math.max(...left) + 1, endDate: LAST_DAY })
    .filter(({ index }) => index !== first && left.includes(index))
    .map(({ date }) => date);
  const endDate = latestOf(rule.startDate, ...days);
  return occurrencesOf({ ...rule, excludedIndices: [], occurrences: null, endDate })
    .filter(({ index, date }) => (index === 0 ? left.includes(first) : days.some((day) => day.isSame(date))))
    .map(({ index }) => index);
}

/** The start of a series may be on any weekday, and only its later days are on the chosen ones. */
const isOnOneWeekday = ({ weekDays, startDate }: RepeatRule, from = 0) =>
  from > 0 ? isoWeekdaysOf(weekDays).length === 1 : weekDays === weekdayFlag(startDate.isoWeekday());

function nextDate(date: StoredDay, index: number, rule: RepeatRule): StoredDay | null {
  const { startDate, recurType, recurEvery, weekDays } = rule;
  if (recurType & RecurType.Daily) return date.clone().add(recurEvery, 'days');
  if (recurType & RecurType.Weekly) return date.clone().add(getNextWeekdayDiff(weekDays, date, recurEvery), 'days');
  // Counted from the start, so that the 31st falls on each month's own last day.
  return recurType & RecurType.Monthly ? startDate.clone().add(recurEvery * (index + 1), 'months') : null;
}

/** The days until the next selected weekday of the date's week, or else the first of the week `weeks` later. */
function getNextWeekdayDiff(weekDays: number, date: StoredDay, weeks: number): number {
  const today = date.isoWeekday();
  const selected = isoWeekdaysOf(weekDays);
  return (selected.find((weekday) => weekday > today) ?? (selected[0] ?? today) + 7 * weeks) - today;
}

/**
 * A GUID that differs from the series' own in its last three digits. An occurrence keeps it when it leaves the series,
 * so two devices, or a device and the web service, that take out the same occurrence make one activity of it.
 */
export function occurrenceId(recurrenceId: string, index: number): string {
  const digits = Number.parseInt(recurrenceId.slice(-3), 16) ^ (index + 1);
  return recurrenceId.slice(0, -3) + digits.toString(16).padStart(3, '0');
}

/**
 * The ids that a series begun by the planned activity may have, so that every device finds one from the other. A new
 * series gets the first. The second is that of older ones, whose occurrences could have the ids of another part's. Both
 * differ from the activity's in the first eight digits, because the last three tell the occurrences of a series apart.
 */
export function idsOfSeriesFrom(activityId: string): readonly [string, string] {
  const withDigits = (digits: number) => (digits >>> 0).toString(16).padStart(8, '0') + activityId.slice(8);
  return [withDigits(hashOf(activityId)), withDigits(Number.parseInt(activityId.slice(0, 8), 16) + 1)];
}

/** 32 bits, by FNV-1a. */
function hashOf(text: string): number {
  let hash = 0x811c9dc5;
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), 0x01000193);
  return hash;
}
