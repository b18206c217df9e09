// A day of the calendar is stored as midnight UTC of that day, wherever the rider is.

import { type DateTime, getLocalNow, stripTimezone, toLocalFromServerUtc } from '@app/core/dates/DateTime';
import { DATE_ID_FORMAT } from '@app/core/dates/days';
import { displayTimeZone } from '@app/core/translation/activeLanguage';
import moment from 'moment';

/** The calendar holds no repeating activity outside of these dates. */
export const FIRST_DATE: DateTime = moment([1971, 10, 3]);
export const MAX_DATE: DateTime = moment([2200, 0, 1]);

/** The day that the date shows in its own zone, as it would be stored. */
export function toStoredDay(date: DateTime): DateTime {
  return stripTimezone(date).startOf('day');
}

export function dayIdOf(storedDay: DateTime): string {
  return storedDay.clone().utc().format(DATE_ID_FORMAT);
}

/** The start of Monday in the date's own zone, whatever day the language begins its weeks with. */
export function getStartOfWeek(date: DateTime): DateTime {
  return date.clone().startOf('isoWeek');
}

/** Today in the zone that the rider's dates are shown in, as it would be stored. */
export function storedToday(): DateTime {
  const zone = displayTimeZone();
  return toStoredDay(zone ? getLocalNow(zone) : moment());
}

/** The instant at which the stored day begins in the zone. */
export function startOfDayIn(storedDay: DateTime, zone: string): DateTime {
  return toLocalFromServerUtc(dayIdOf(storedDay), zone);
}

/** The date and time that the text spells, as UTC. An offset in the text is ignored. */
export function parseWallClock(text: string): DateTime {
  return stripTimezone(moment.parseZone(text));
}
