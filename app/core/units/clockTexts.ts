import type { Duration } from '../dates/DateTime';
import { millisecondsToSeconds, secondsToMilliseconds } from './conversions';

export type ClockFormat = 'hh:mm:ss' | 'mm:ss' | 'HH:mm';

/** Writes elapsed time with leading zeros. The first unit never wraps: 75 minutes in "mm:ss" are "75:00". */
export function formatClock(milliseconds: number, format: ClockFormat): string {
  const seconds = Math.max(0, Math.floor(millisecondsToSeconds(milliseconds)));
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const units = {
    'hh:mm:ss': [hours, minutes % 60, seconds % 60],
    'mm:ss': [minutes, seconds % 60],
    'HH:mm': [hours, minutes % 60],
  }[format];
  return units.map((unit) => String(unit).padStart(2, '0')).join(':');
}

const withoutLeadingZero = (seconds: number, format: ClockFormat) =>
  formatClock(secondsToMilliseconds(Math.round(seconds)), format).replace(/^0/, '');

/** "4:10" */
export const secondsAsMinutes = (seconds: number): string => withoutLeadingZero(seconds, 'mm:ss');

/** "0:04:10" */
export const secondsAsHours = (seconds: number): string => withoutLeadingZero(seconds, 'hh:mm:ss');

/**
 * As in "00:45:00". The hours are always included, because "00:45" on the axis of a long ride's chart means 45 minutes.
 */
export const durationAsTime = (duration: Duration): string => formatClock(duration.asMilliseconds(), 'hh:mm:ss');
