import moment from 'moment-timezone';
import type { DateTime } from './DateTime';

/** When a clock in the zone shows the date and time that the text spells; a day without a time begins at midnight. */
export function toLocalFromServerUtc(text: string, zone: string): DateTime {
  return moment.parseZone(text).tz(zone, true);
}
