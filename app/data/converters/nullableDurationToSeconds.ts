/*
 * Stores a duration as seconds, fractions included (1500 ms becomes 1.5), and null as null.
 */
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { nullableConverter } from './nullableConverter';

export const nullableDurationToSeconds = nullableConverter<Duration>({
  to: (stored) => durationOf(Number(stored) * 1000),
  from: (value) => value.asSeconds(),
});
