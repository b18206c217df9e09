// How long and how hard an activity is, as the forms say it and as it is stored.

import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { ActivityType, StressEstimateType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';

/** The levels 1 to 10. */
export const INTENSITY_KEYS = [
  'recovery',
  'easy',
  'smooth',
  'moderate',
  'tempo',
  'uncomfortable',
  'hard',
  'very-hard',
  'race-pace',
  'all-out',
] as const;

/** With "custom", the rider types the TSS. */
export type Intensity = (typeof INTENSITY_KEYS)[number] | 'custom';

/**
 * Parts that are null or undefined count as zero, so an empty form gives a duration of zero and
 * not an absent one. The sum is in milliseconds: 1 hour and 30 minutes give 1000 * (3600 + 1800) =
 * 5,400,000.
 */
export function convertDurationFieldsToDuration(
  hours?: number | null,
  minutes?: number | null,
  seconds?: number | null,
): Duration {
  return durationOf(1000 * (3600 * (hours ?? 0) + 60 * (minutes ?? 0) + (seconds ?? 0)));
}

export function convertIntensityToIntensityValue(intensity: Intensity | null | undefined): number | undefined {
  // `findIndex` gives -1 for "custom", null and undefined. Adding 1 makes that 0, which `||` turns
  // into undefined, while "hard" at index 6 becomes 7.
  return INTENSITY_KEYS.findIndex((key) => key === intensity) + 1 || undefined;
}

export function convertIntensityValueToIntensity(value: number): Intensity | undefined {
  // The inverse of the lookup above: 7 reads index 6, "hard". A value outside 1 to 10 reads beyond
  // the array and gives undefined.
  return INTENSITY_KEYS[value - 1];
}

export function getIntensityAndTssFromStressEstimateValues({
  stressEstimateType,
  stressEstimateValue: value,
  duration,
  type,
}: Pick<DbPlannedActivity, 'stressEstimateType' | 'stressEstimateValue' | 'duration' | 'type'>): {
  intensity: Intensity | undefined;
  tss: number;
} {
  if (stressEstimateType === StressEstimateType.Tss) return { intensity: 'custom', tss: value };
  if (stressEstimateType === StressEstimateType.Uir) {
    return { intensity: convertIntensityValueToIntensity(value), tss: estimateTss(value, duration) };
  }
  // An estimate of any other type holds no effort. A swim then starts from a typed TSS of 0, and
  // other activities start with no level chosen.
  return { intensity: type === ActivityType.Swimming ? 'custom' : undefined, tss: 0 };
}

/** The value is undefined when the form has none yet. */
export function convertTssAndIntensityToStressValueType(effort: { intensity?: Intensity; tss?: number }) {
  return effort.intensity === 'custom'
    ? { stressEstimateType: StressEstimateType.Tss, stressEstimateValue: effort.tss }
    : {
        stressEstimateType: StressEstimateType.Uir,
        stressEstimateValue: convertIntensityToIntensityValue(effort.intensity),
      };
}
