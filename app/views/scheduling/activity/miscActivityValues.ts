// The values of the form for an activity without a workout, and how they depend on each other.

import { type DurationParts, toDurationParts } from '@app/components/date-time/DurationInput';
import type { FormErrors } from '@app/components/forms/useForm';
import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { ActivityType, OpenType, RacePriority, StressEstimateType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import {
  convertDurationFieldsToDuration,
  convertIntensityToIntensityValue,
  getIntensityAndTssFromStressEstimateValues,
  type Intensity,
} from '@app/domain/scheduling/effort';
import type { Schedule } from '@app/domain/scheduling/hydrateEntity';
import { NO_REPEAT, type RecurrenceFields } from '@app/domain/scheduling/recurrenceFields';
import type { MiscActivityValues } from '@app/domain/scheduling/schedulingForms';

export interface MiscFormValues extends Schedule {
  readonly name: string;
  readonly activityType: ActivityType;
  readonly racePriority: RacePriority;
  /** False for a leg or a stage, whose priority is that of its event. */
  readonly isNonTriathlonEvent: boolean;
  readonly openType: OpenType;
  /** The distance of a swim, in meters or yards. Other sports keep what they have. */
  readonly distance: number | null;
  readonly durationHours: number | null;
  readonly durationMinutes: number | null;
  readonly durationSeconds: number | null;
  readonly intensity: Intensity | undefined;
  readonly stressEstimateType: StressEstimateType;
  /** The TSS, also where a level is chosen. */
  readonly stressEstimateValue: number | undefined;
  readonly description: string;
}

const MOST_TSS = 9999;

const durationFields = ({ hours, minutes, seconds }: DurationParts) => ({
  durationHours: hours,
  durationMinutes: minutes,
  durationSeconds: seconds,
});

export function durationIn({ durationHours, durationMinutes, durationSeconds }: MiscFormValues): Duration {
  return convertDurationFieldsToDuration(durationHours, durationMinutes, durationSeconds);
}

export function newActivityValues(date: DateTime, activityType: ActivityType): MiscFormValues {
  const isSwim = activityType === ActivityType.Swimming;
  return {
    name: '',
    activityType,
    date: toStoredDay(date),
    timeOfDay: null,
    recurrence: NO_REPEAT,
    racePriority: RacePriority.None,
    isNonTriathlonEvent: true,
    openType: activityType === ActivityType.Cycling ? OpenType.SoloRide : OpenType.None,
    distance: isSwim ? null : 0,
    ...durationFields(toDurationParts(null)),
    ...effortFields(isSwim ? { intensity: 'custom', tss: 0 } : {}),
    description: '',
  };
}

/** The intensity and the TSS that the rider entered for a completed activity, if there are any. */
export function actualEffortOf(activity: PlannedActivity) {
  const { actualDuration: duration, actualStressEstimateType, actualStressEstimateValue, type } = activity;
  if (!activity.isManualComplete || !duration || !actualStressEstimateType || actualStressEstimateValue === null) {
    return null;
  }
  const actual = { stressEstimateType: actualStressEstimateType, stressEstimateValue: actualStressEstimateValue };
  return getIntensityAndTssFromStressEstimateValues({ ...actual, duration, type });
}

/** A completed activity shows its actual values, and the planned ones where it has none. */
export function getInitialFormValuesFromPlannedActivity(
  activity: PlannedActivity,
  recurrence: RecurrenceFields,
): MiscFormValues {
  const done = activity.isManualComplete ? activity : null;
  const { intensity, tss } = actualEffortOf(activity) ?? getIntensityAndTssFromStressEstimateValues(activity);
  // A matched plan displays the duration of its ride, which saving must not write over the planned one.
  const planned = activity.workoutRecordId ? activity.duration : activity.displayDuration;
  const duration = [done?.actualDuration, planned].find((each) => each?.asSeconds());
  return {
    name: activity.name,
    activityType: activity.type,
    date: activity.date,
    timeOfDay: activity.displayedTimeOfDay,
    recurrence,
    racePriority: activity.racePriority,
    isNonTriathlonEvent: !activity.plannedActivityGroupId,
    openType: activity.openType,
    distance: done?.actualDistance || activity.distance,
    ...durationFields(toDurationParts(duration ?? activity.duration)),
    ...effortFields({ intensity, tss }),
    description: done?.actualNotes ?? activity.notes ?? '',
  };
}

export function effortFields({ intensity, tss }: { intensity?: Intensity; tss?: number }) {
  const stressEstimateType = intensity === 'custom' ? StressEstimateType.Tss : StressEstimateType.Uir;
  return { intensity, stressEstimateType, stressEstimateValue: tss };
}

/** The TSS of a chosen level follows the duration. */
export function withDuration(values: MiscFormValues, parts: DurationParts): MiscFormValues {
  const changed = { ...values, ...durationFields(parts) };
  const duration = durationIn(changed);
  const level = convertIntensityToIntensityValue(values.intensity);
  if (level) return { ...changed, stressEstimateValue: estimateTss(level, duration) };
  const isEmptySwim = values.activityType === ActivityType.Swimming && duration.asSeconds() === 0;
  return isEmptySwim ? { ...changed, stressEstimateValue: 0 } : changed;
}

export function validateMiscActivity(values: MiscFormValues): FormErrors<MiscFormValues> {
  const needsIntensity = !values.intensity && values.activityType !== ActivityType.Swimming;
  return {
    name: values.name.trim() ? undefined : tStr('You must enter a name'),
    durationHours: durationIn(values).asSeconds() > 0 ? undefined : tStr('You must set a duration'),
    intensity: needsIntensity ? tStr('You must set an intensity') : undefined,
    stressEstimateValue: tssError(values.stressEstimateValue),
  };
}

function tssError(tss: number | undefined): string | undefined {
  if (tss === undefined) return tStr('Enter TSS value or select an intensity');
  if (tss < 0) return tStr('TSS must be a positive value');
  return tss > MOST_TSS ? tStr('TSS must be less than 10000') : undefined;
}

/** What the rider enters for a completed activity is what was done. The plan stays as it was. */
export function asActualValues(values: MiscFormValues): MiscActivityValues {
  const { name, date, timeOfDay, recurrence, racePriority, openType } = values;
  return {
    name,
    date,
    timeOfDay,
    recurrence,
    racePriority,
    openType,
    actualDistance: values.distance,
    actualDurationHours: values.durationHours,
    actualDurationMinutes: values.durationMinutes,
    actualDurationSeconds: values.durationSeconds,
    actualIntensity: values.intensity,
    actualStressEstimateType: values.stressEstimateType,
    actualStressEstimateValue: values.stressEstimateValue,
    actualDescription: values.description,
  };
}
