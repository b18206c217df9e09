import { type DateTime, type Duration, durationOf } from '@app/core/dates/DateTime';
import moment from 'moment';
import type { SqlValue } from '../connection/IDbConnection';
import type { ColumnConverter } from '../tables/DatabaseTable';

export function nullableConverter<Value>(converter: ColumnConverter<Value>): ColumnConverter<Value | null> {
  return {
    to: (stored) => (stored === null || stored === undefined ? null : converter.to(stored)),
    from: (value) => (value === null || value === undefined ? null : converter.from(value)),
  };
}

export const dateTimeToIsoString: ColumnConverter<DateTime> = {
  to: (stored) => moment.utc(stored as string, moment.ISO_8601),
  from: (value) => value.toISOString(),
};

/** The stored form of every duration column that names no other. */
export const durationToMilliseconds = {
  to: (stored: SqlValue): Duration => durationOf(Number(stored)),
  from: (value: Duration): number => Math.round(value.asMilliseconds()),
};

export const nullableDurationToSeconds = nullableConverter<Duration>({
  to: (stored) => durationOf(Number(stored) * 1000),
  from: (value) => value.asSeconds(),
});

/** The form in which the date library writes itself into JSON. */
const DATE_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

/** The plans hold thousands of these, and the engine parses this form faster than the date library. */
function reviveDateTime(_key: string, value: unknown): unknown {
  return typeof value === 'string' && DATE_TIME.test(value) ? moment.utc(Date.parse(value)) : value;
}

/** Lists and records, as JSON text. */
export const objectToString: ColumnConverter<any> = {
  to: (stored) => JSON.parse(stored as string, reviveDateTime),
  from: (value) => JSON.stringify(value),
};

export const nullableObjectToString = nullableConverter(objectToString);
