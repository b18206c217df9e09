// What the scheduling forms hand in, and what it means for a planned activity.

import type { Duration } from '@app/core/dates/DateTime';
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import {
  type ActivityType,
  type CustomPlanDiscipline,
  type OpenType,
  type RacePriority,
  StressEstimateType,
} from '@app/core/enumerations';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { withoutAbsent } from '../entities/modelFields';
import type { PartialWorkout } from '../workouts/PartialWorkout';
import { convertDurationFieldsToDuration, convertIntensityToIntensityValue, type Intensity } from './effort';
import type { Schedule } from './hydrateEntity';

export type PlannedWorkout = Pick<PartialWorkout, 'id' | 'name' | 'duration' | 'tss'>;

export interface WorkoutFormValues extends Schedule {
  readonly workoutState: {
    readonly inside: PlannedWorkout | null;
    readonly outside: PlannedWorkout | null;
    readonly selection: 'inside' | 'outside' | 'group' | 'solo';
  };
  /** For an activity that has no workout yet: an open ride is turned back into one. */
  readonly workout?: PlannedWorkout | null;
  readonly plannedActivityName?: string | null;
  readonly plannedActivityDuration?: Duration | null;
  readonly openType?: OpenType;
}

/** A field that is absent leaves the stored value alone. The "actual" ones are those of a completed activity. */
export interface MiscActivityValues extends Schedule {
  readonly name?: string | null;
  readonly activityType?: ActivityType;
  readonly racePriority?: RacePriority | null;
  readonly discipline?: CustomPlanDiscipline | null;
  readonly openType?: OpenType | null;
  readonly description?: string | null;
  /** Null clears it. */
  readonly distance?: number | null;
  readonly durationHours?: number | null;
  readonly durationMinutes?: number | null;
  readonly durationSeconds?: number | null;
  readonly intensity?: Intensity | null;
  readonly stressEstimateType?: StressEstimateType | null;
  /** The TSS. It counts where no intensity is chosen. */
  readonly stressEstimateValue?: number | null;
  readonly actualDescription?: string | null;
  readonly actualDistance?: number | null;
  readonly actualDurationHours?: number | null;
  readonly actualDurationMinutes?: number | null;
  readonly actualDurationSeconds?: number | null;
  readonly actualIntensity?: Intensity | null;
  readonly actualStressEstimateType?: StressEstimateType | null;
  readonly actualStressEstimateValue?: number | null;
}

/** The fields that the form changes, apart from the schedule. */
export function changesOf(values: MiscActivityValues, stored?: DbPlannedActivity): Partial<DbPlannedActivity> {
  const planned = convertDurationFieldsToDuration(values.durationHours, values.durationMinutes, values.durationSeconds);
  const { actualDurationHours, actualDurationMinutes, actualDurationSeconds } = values;
  const actual = convertDurationFieldsToDuration(actualDurationHours, actualDurationMinutes, actualDurationSeconds);
  return withoutAbsent({
    name: values.name ?? undefined,
    type: values.activityType,
    racePriority: values.racePriority ?? undefined,
    discipline: values.discipline ?? undefined,
    openType: values.openType ?? undefined,
    notes: values.description ?? undefined,
    distance: values.distance,
    duration: changedDuration(planned, stored?.duration),
    stressEstimateType: values.stressEstimateType ?? undefined,
    stressEstimateValue: stressValue(values.stressEstimateType, values.intensity, values.stressEstimateValue),
    actualNotes: values.actualDescription ?? undefined,
    actualDistance: values.actualDistance,
    actualDuration: changedDuration(actual, stored?.actualDuration),
    actualStressEstimateType: values.actualStressEstimateType ?? undefined,
    actualStressEstimateValue: stressValue(
      values.actualStressEstimateType,
      values.actualIntensity,
      values.actualStressEstimateValue,
    ),
  });
}

/** The forms show a duration without its whole days, which must survive an edit of another field. */
function changedDuration(entered: Duration, stored: Duration | null | undefined): Duration | undefined {
  const shown = Math.floor(stored?.asSeconds() ?? 0) % SINGLE_DAY_DURATION;
  return entered.asSeconds() === 0 || entered.asSeconds() === shown ? undefined : entered;
}

function stressValue(type?: StressEstimateType | null, intensity?: Intensity | null, tss?: number | null) {
  const level = type === StressEstimateType.Tss ? undefined : convertIntensityToIntensityValue(intensity);
  return level ?? tss ?? undefined;
}
