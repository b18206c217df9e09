import type { DateTime } from '@app/core/dates/DateTime';
import { type StoredDay, toStoredDay } from '@app/core/dates/StoredDay';
import moment from 'moment';

/** A text without an offset is UTC. Anything but a date-time text throws. */
export function parseInstant(text: string): DateTime {
  const instant = moment.utc(text, moment.ISO_8601);
  if (typeof text !== 'string' || !instant.isValid()) throw new Error(`"${text}" is not a date-time`);
  return instant;
}

/** A day of the calendar. Anything but a date-time text throws. */
export function parseStoredDay(text: string): StoredDay {
  return toStoredDay(parseInstant(text));
}

/** Converts a field of a model, unless the model lacks it. */
export function ifPresent<Sent, Value>(sent: Sent | undefined, convert: (sent: Sent) => Value): Value | undefined {
  return sent === undefined ? undefined : convert(sent);
}

/** A property that is present but undefined would be stored as null. */
export function withoutAbsent<Fields extends object>(fields: Fields): Partial<Fields> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Partial<Fields>;
}
