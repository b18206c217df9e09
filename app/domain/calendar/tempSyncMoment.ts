import type { DateTime } from '@app/core/dates/DateTime';
import moment from 'moment';

/** The `updated` of a calendar row that the web service has not confirmed yet. Synchronisation leaves such a row alone. */
export const TEMP_SYNC_MOMENT: DateTime = moment([2099, 0, 1]);

/** The stamp is midnight on the device, and the device may have changed its time zone since the row was written. */
export function isTempSyncMoment(updated: DateTime): boolean {
  return Math.abs(updated.diff(moment.utc([2099, 0, 1]), 'days', true)) <= 1;
}
