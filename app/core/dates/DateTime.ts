import moment from 'moment-timezone';

/**
 * An instant with the zone and language in which it is shown. Moments are mutable, so clone one before you change it.
 */
export type DateTime = moment.Moment;
export type Duration = moment.Duration;

export function isDateTime(value: unknown): value is DateTime {
  return moment.isMoment(value);
}

export function isDuration(value: unknown): value is Duration {
  return moment.isDuration(value);
}

export function utcNow(): DateTime {
  return moment.utc();
}

export function getLocalNow(zone: string): DateTime {
  return moment.tz(zone);
}

export function fromMilliseconds(milliseconds: number): DateTime {
  return moment.utc(milliseconds);
}

export function durationOf(milliseconds: number): Duration {
  return moment.duration(milliseconds);
}

/** The same calendar date and time of day, as UTC. */
export function stripTimezone(dateTime: DateTime): DateTime {
  return dateTime.clone().utc(true);
}

/** The instant at which a clock in the zone shows the text's date and time. A date without a time means midnight. */
export function toLocalFromServerUtc(text: string, zone: string): DateTime {
  return moment.parseZone(text).tz(zone, true);
}
