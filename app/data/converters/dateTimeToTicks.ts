import type { DateTime } from '@app/core/dates/DateTime';
import { millisecondsFromTicks, ticksFromMilliseconds } from '@app/core/dates/ticks';
import moment from 'moment';
import type { SqlValue } from '../connection/IDbConnection';

const WHOLE_NUMBER = /^-?\d+$/;

let epoch = moment.utc(0);

/** Most rows have several dates, and cloning a moment and setting its time costs a third of creating one. */
function utcAt(milliseconds: number): DateTime {
  if (epoch.locale() !== moment.locale()) epoch = moment.utc(0);
  return epoch.clone().milliseconds(milliseconds);
}

function toDateTime(stored: SqlValue): DateTime {
  // Some seeded rows hold ISO text without a zone, and columns declared as text give their ticks back as digits.
  if (typeof stored === 'string' && !WHOLE_NUMBER.test(stored)) return moment.utc(stored, moment.ISO_8601);
  return utcAt(millisecondsFromTicks(BigInt(stored!)));
}

/** The stored form of every date-time column that names no other. */
export const dateTimeToTicks = {
  to: toDateTime,
  from: (value: DateTime): bigint => ticksFromMilliseconds(value.valueOf()),
};
