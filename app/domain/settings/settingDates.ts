import { type DateTime, utcNow } from '@app/core/dates/DateTime';

/** Stands for "never" in settings that hold a date. */
export const epochZeroZulu = '1970-01-01T00:00:00.000Z';

export const daysMs = (days: number): number => days * 86_400_000;

export const daysAgoDate = (days: number): DateTime => utcNow().subtract(daysMs(days), 'milliseconds');
