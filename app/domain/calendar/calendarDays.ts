// A day of the calendar is stored as midnight UTC of that day, wherever the rider is.

import { type DateTime, stripTimezone, toLocalFromServerUtc } from '@app/core/dates/DateTime';
import { DATE_ID_FORMAT } from '@app/core/dates/days';
import moment from 'moment';

export function dayIdOf(storedDay: DateTime): string {
  return storedDay.clone().utc().format(DATE_ID_FORMAT);
}

/** The device's today, as it would be stored. */
export function storedToday(): DateTime {
  return stripTimezone(moment()).startOf('day');
}

/** The instant at which the stored day begins in the zone. */
export function startOfDayIn(storedDay: DateTime, zone: string): DateTime {
  return toLocalFromServerUtc(dayIdOf(storedDay), zone);
}
