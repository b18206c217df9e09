/*
 * Stores a date-time as ISO 8601 text in UTC and reads it back as a UTC moment.
 */
import type { DateTime } from '@app/core/dates/DateTime';
import moment from 'moment';
import type { ColumnConverter } from '../tables/DatabaseTable';

export const dateTimeToIsoString: ColumnConverter<DateTime> = {
  to: (stored) => moment.utc(stored as string, moment.ISO_8601),
  from: (value) => value.toISOString(),
};
