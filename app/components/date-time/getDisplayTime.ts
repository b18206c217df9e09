import { type Duration, durationOf, isDuration } from '@app/core/dates/DateTime';
import moment from 'moment';

export interface TwelveHourTime {
  /** From 1 to 12. */
  readonly hour: number;
  readonly minute: number;
  readonly half: 'AM' | 'PM';
}

/** A missing time of day counts as midnight. */
export function toTwelveHours(duration: Duration | null | undefined): TwelveHourTime {
  const time = isDuration(duration) ? duration : durationOf(0);
  return { hour: time.hours() % 12 || 12, minute: time.minutes(), half: time.hours() < 12 ? 'AM' : 'PM' };
}

export function toDuration({ hour, minute, half }: TwelveHourTime): Duration {
  return moment.duration({ hours: (hour % 12) + (half === 'PM' ? 12 : 0), minutes: minute });
}

/** A time of day as the time picker writes it: "12:05 AM". */
export function getDisplayTime(duration: Duration | null | undefined): string {
  const { hour, minute, half } = toTwelveHours(duration);
  return `${hour}:${String(minute).padStart(2, '0')} ${half}`;
}
