/*
 * Writes a week's totals and date range as text, for the eye and for screen readers. The total
 * formatters return the caller's fallback for null, so a caller can choose "-" or "0" to suit the
 * place.
 */
import type { DateTime, Duration } from '@app/core/dates/DateTime';

/**
 * `asHours` is the whole length and `minutes` the remainder within an hour: 26 h 5 min 59 s gives
 * 26 and 5, written "26:05".
 */
const hoursAndMinutes = (duration: Duration) => [Math.floor(duration.asHours()), duration.minutes()] as const;

/** Hours go on beyond 24, and seconds are cut off. */
export function formatWeekDuration(duration: Duration | null, fallback: string): string {
  // A duration of zero is an object and passes this check, so it gives "0:00" and not the
  // fallback.
  if (!duration) return fallback;
  const [hours, minutes] = hoursAndMinutes(duration);
  return `${hours}:${String(minutes).padStart(2, '0')}`;
}

export function formatWeekDurationForScreenReader(duration: Duration | null, fallback: string): string {
  if (!duration) return fallback;
  const [hours, minutes] = hoursAndMinutes(duration);
  // Whole hours leave out the minutes: "7 hours" and not "7 hours 0 minutes".
  return minutes ? `${hours} hours ${minutes} minutes` : `${hours} hours`;
}

export function formatWeekTss(tss: number | null, fallback: string): string {
  // The comparison with null keeps a real 0 as "0".
  return tss === null ? fallback : String(tss);
}

/** Each day is named in the language that it carries. */
export function buildRangeLabelForAccessibility(first: DateTime, last: DateTime): string {
  return `${first.format('MMMM Do')} through ${last.format('MMMM Do')}.`;
}
