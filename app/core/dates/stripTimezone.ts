import type { DateTime } from './DateTime';

/** The same calendar date and time of day, as UTC. */
export function stripTimezone(dateTime: DateTime): DateTime {
  return dateTime.clone().utc(true);
}
