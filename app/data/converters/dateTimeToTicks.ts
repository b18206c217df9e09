import moment from 'moment';
import { type DateTime, fromMilliseconds } from '@app/core/dates/DateTime';
import { millisecondsFromTicks, ticksFromMilliseconds } from '@app/core/dates/ticks';
import type { SqlValue } from '../connection/IDbConnection';

const WHOLE_NUMBER = /^-?\d+$/;

function toDateTime(stored: SqlValue): DateTime {
  // Some seeded rows hold ISO text without a zone, and columns declared as text give their ticks back as digits.
  if (typeof stored === 'string' && !WHOLE_NUMBER.test(stored)) return moment.utc(stored, moment.ISO_8601);
  return fromMilliseconds(millisecondsFromTicks(BigInt(stored!)));
}

/** The stored form of every date-time column that names no other. */
export const dateTimeToTicks = {
  to: toDateTime,
  from: (value: DateTime): bigint => ticksFromMilliseconds(value.valueOf()),
};
