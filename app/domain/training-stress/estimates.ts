import { type DateTime, type Duration, durationOf, utcNow } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';

/** The work of a ride in kilojoules, rounded as it is shown. */
export function calculateKj(averageFtpPercent: number, ftp: number): number {
  return Math.round((averageFtpPercent * ftp) / 100);
}

/** An event that is not the main one lies within the last week before `date`, and never in the past. */
export function calculateNonARaceEventMinStartDate(date: DateTime): DateTime {
  const weekBefore = date.clone().subtract(1, 'week');
  const now = utcNow();
  return weekBefore.isAfter(now) ? weekBefore : now;
}

const SECONDS_PER_METRE: { readonly [type in ActivityType]?: number } = {
  [ActivityType.Swimming]: 1.2,
  [ActivityType.Cycling]: 0.14,
  [ActivityType.Running]: 0.42,
};

/** How long a distance takes most athletes in a sport; zero for sports that are not part of a triathlon. */
export function estimateTriathlonLegDuration(activityType: ActivityType): (distance: number) => Duration {
  const secondsPerMetre = SECONDS_PER_METRE[activityType] ?? 0;
  return (distance) => durationOf(distance * secondsPerMetre * 1000);
}

export const estimateTriathlonSwimDuration = estimateTriathlonLegDuration(ActivityType.Swimming);
export const estimateTriathlonCyclingDuration = estimateTriathlonLegDuration(ActivityType.Cycling);
export const estimateTriathlonRunDuration = estimateTriathlonLegDuration(ActivityType.Running);
export const estimateDurationFromSwimDistance = estimateTriathlonSwimDuration;
