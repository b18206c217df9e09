import { type Duration, durationOf } from '@app/core/dates/DateTime';
import type { SqlValue } from '../connection/IDbConnection';

/** The stored form of every duration column that names no other. */
export const durationToMilliseconds = {
  to: (stored: SqlValue): Duration => durationOf(Number(stored)),
  from: (value: Duration): number => Math.round(value.asMilliseconds()),
};
