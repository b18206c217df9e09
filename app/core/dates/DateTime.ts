import moment from 'moment-timezone';
import { clockCorrection } from './clock';

/**
 * An instant with the zone and language in which it is shown. Moments are mutable, so clone one before you change it.
 */
export type DateTime = moment.Moment;
export type Duration = moment.Duration;

/** Marks a `StoredDay`. It exists only for the compiler. */
export declare const storedDay: unique symbol;

type Instant = Exclude<moment.MomentInput, DateTime> | (DateTime & { readonly [storedDay]?: never });

type ComparedToInstant = (instant?: Instant, unit?: moment.unitOfTime.StartOf) => boolean;

/** The compiler refuses to compare it with a stored day, because that begins at another time for the rider. */
interface Now extends DateTime {
  clone(): Now;
  readonly add: ((amount: moment.DurationInputArg1, unit?: moment.DurationInputArg2) => Now) & DateTime['add'];
  readonly subtract: ((amount: moment.DurationInputArg1, unit?: moment.DurationInputArg2) => Now) &
    DateTime['subtract'];
  readonly isBefore: ComparedToInstant;
  readonly isAfter: ComparedToInstant;
  readonly isSame: ComparedToInstant;
  readonly isSameOrBefore: ComparedToInstant;
  readonly isSameOrAfter: ComparedToInstant;
  readonly diff: (instant: Instant, unit?: moment.unitOfTime.Diff, precise?: boolean) => number;
}

export function isDateTime(value: unknown): value is DateTime {
  return moment.isMoment(value);
}

export function isDuration(value: unknown): value is Duration {
  return moment.isDuration(value);
}

export function utcNow(): Now {
  return moment.utc();
}

export function getLocalNow(zone: string): Now {
  return moment.tz(zone);
}

export function fromMilliseconds(milliseconds: number): DateTime {
  return moment.utc(milliseconds);
}

/** For the time stamp of a reading, which holds what the device's clock showed. */
export function fromDeviceTime(milliseconds: number): DateTime {
  return moment.utc(milliseconds + clockCorrection());
}

export function durationOf(milliseconds: number): Duration {
  return moment.duration(milliseconds);
}

/** The same calendar date and time of day, as UTC. */
export function stripTimezone(dateTime: DateTime): DateTime {
  return dateTime.clone().utc(true);
}

/** The instant at which a clock in the zone shows what the text says by UTC. A date without a time means midnight. */
export function toLocalFromServerUtc(text: string, zone: string): DateTime {
  return moment.utc(text).tz(zone, true);
}
