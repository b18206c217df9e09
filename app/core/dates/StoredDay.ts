import moment from 'moment-timezone';
import { displayTimeZone } from '../translation/activeLanguage';
import { type DateTime, stripTimezone, toLocalFromServerUtc } from './DateTime';
import { DATE_ID_FORMAT } from './days';

declare const storedDay: unique symbol;
type DayUnit = 'day' | 'days' | 'week' | 'weeks' | 'month' | 'months' | 'year' | 'years';
type InDays = (amount: number, unit: DayUnit) => StoredDay;

/**
 * A day of the calendar, stored as midnight UTC of that day, wherever the rider is. Only the functions of this file and
 * the columns of the database make one, so an instant cannot take its place, nor be compared with it.
 */
export interface StoredDay extends DateTime {
  readonly [storedDay]: true;
  clone(): StoredDay;
  readonly add: InDays & DateTime['add'];
  readonly subtract: InDays & DateTime['subtract'];
  readonly startOf: ((unit: 'day' | 'isoWeek' | 'week' | 'month' | 'year') => StoredDay) & DateTime['startOf'];
  isBefore(day: StoredDay, unit?: DayUnit): boolean;
  isAfter(day: StoredDay, unit?: DayUnit): boolean;
  isSame(day: StoredDay, unit?: DayUnit | 'isoWeek'): boolean;
  isSameOrBefore(day: StoredDay, unit?: DayUnit): boolean;
  isSameOrAfter(day: StoredDay, unit?: DayUnit): boolean;
  isBetween(from: StoredDay, to: StoredDay, unit?: DayUnit | null, inclusivity?: '()' | '[)' | '(]' | '[]'): boolean;
  diff(day: StoredDay, unit?: DayUnit, precise?: boolean): number;
  readonly locale: ((name: string) => StoredDay) & DateTime['locale'];
}

/** The day that the date shows in its own zone. */
export function toStoredDay(date: DateTime): StoredDay {
  return stripTimezone(date).startOf('day') as StoredDay;
}

/** Today where the member is, which may be another day than on the device or by UTC. */
export function todayOf({ timezoneId }: { readonly timezoneId: string }): StoredDay {
  return toStoredDay(moment.tz(timezoneId));
}

/** Today in the zone that the rider's dates are shown in. */
export function storedToday(): StoredDay {
  const zone = displayTimeZone();
  return toStoredDay(zone ? moment.tz(zone) : moment());
}

/** The day that the text begins with, such as "2024-06-07". A time and an offset behind it are ignored. */
export function parseDay(text: string): StoredDay {
  return toStoredDay(moment.parseZone(text));
}

/** Names a day, the same in every language: "2024-06-07". */
export function dayIdOf(day: StoredDay): string {
  return day.clone().utc().locale('en').format(DATE_ID_FORMAT);
}

/** The start of Monday in the date's own zone, whatever day the language begins its weeks with. */
export function getStartOfWeek<Date extends DateTime>(date: Date): Date {
  return date.clone().startOf('isoWeek') as Date;
}

export function earliestOf(...days: readonly StoredDay[]): StoredDay {
  return moment.min(...days) as StoredDay;
}

export function latestOf(...days: readonly StoredDay[]): StoredDay {
  return moment.max(...days) as StoredDay;
}

/** The instant at which the stored day begins in the zone. */
export function startOfDayIn(day: StoredDay, zone: string): DateTime {
  return toLocalFromServerUtc(dayIdOf(day), zone);
}
