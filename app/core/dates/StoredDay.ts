import moment from 'moment-timezone';
import { type DateTime, type storedDay, stripTimezone, toLocalFromServerUtc } from './DateTime';
import { DATE_ID_FORMAT } from './days';
import { displayTimeZone } from './displayTimeZone';

type DayUnit = 'day' | 'days' | 'week' | 'weeks' | 'month' | 'months' | 'year' | 'years';
type InDays = (amount: number, unit: DayUnit) => StoredDay;
type ComparedToDay = (day: StoredDay, unit?: DayUnit | 'isoWeek') => boolean;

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
  readonly isBefore: ComparedToDay;
  readonly isAfter: ComparedToDay;
  readonly isSame: ComparedToDay;
  readonly isSameOrBefore: ComparedToDay;
  readonly isSameOrAfter: ComparedToDay;
  readonly isBetween: (
    from: StoredDay,
    to: StoredDay,
    unit?: DayUnit | null,
    ends?: '()' | '[)' | '(]' | '[]',
  ) => boolean;
  readonly diff: (day: StoredDay, unit?: DayUnit, precise?: boolean) => number;
  readonly locale: ((name: string) => StoredDay) & DateTime['locale'];
}

/** The day that the date shows in its own zone. */
export function toStoredDay(date: DateTime): StoredDay {
  return stripTimezone(date).startOf('day') as StoredDay;
}

/** For what the web service counts by the days of UTC. */
export const BY_UTC = { timezoneId: 'UTC' };

/**
 * Today where the member is, which may be another day than on the device or by UTC. Code that knows no member gets the
 * day in the zone that the rider's dates are shown in, which is the same in the running application.
 */
export function todayOf(member?: { readonly timezoneId: string }): StoredDay {
  const zone = member?.timezoneId ?? displayTimeZone();
  return toStoredDay(zone ? moment.tz(zone) : moment());
}

/** The day that the text begins with, such as "2024-06-07". A time and an offset behind it are ignored. */
export function parseDay(text: string): StoredDay {
  return moment.utc(text, DATE_ID_FORMAT) as StoredDay;
}

/** Names a day, the same in every language: "2024-06-07". */
export function dayIdOf(day: StoredDay): string {
  return day.toISOString().slice(0, DATE_ID_FORMAT.length);
}

/** The Monday of the day's week, whatever day the language begins its weeks with. */
export function getStartOfWeek(day: StoredDay): StoredDay {
  return day.clone().startOf('isoWeek');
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
