import moment from 'moment';

/** An instant with the zone and language in which it is shown. Moments change in place: hand on a copy. */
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

export function fromMilliseconds(milliseconds: number): DateTime {
  return moment.utc(milliseconds);
}

export function durationOf(milliseconds: number): Duration {
  return moment.duration(milliseconds);
}
