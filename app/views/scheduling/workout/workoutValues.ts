// The values of the form that schedules or edits a workout, which may be turned into an open ride and back.

import type { Duration } from '@app/core/dates/DateTime';
import { OpenType, RideType } from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { Schedule } from '@app/domain/scheduling/hydrateEntity';
import type { WorkoutFormValues } from '@app/domain/scheduling/schedulingForms';
import type { Workout } from '@app/domain/workouts/Workout';
import type { WorkoutState } from '@app/widgets/workout-details/WorkoutDetailsService';

export interface ScheduleWorkoutFormValues extends Schedule {
  /** An open ride keeps the workouts that it had, so that it can be turned back into one. */
  readonly workoutState: WorkoutState;
  /** These two count only for an open ride. */
  readonly plannedActivityName?: string;
  readonly plannedActivityDuration?: Duration;
}

type Selection = WorkoutState['selection'];

export const SELECTION_OF: Record<RideType, Selection> = {
  [RideType.VLIndoor]: 'inside',
  [RideType.VLOutdoor]: 'outside',
  [RideType.GroupRide]: 'group',
  [RideType.SoloRide]: 'solo',
};

export const RIDE_TYPE_OF: Record<Selection, RideType> = {
  inside: RideType.VLIndoor,
  outside: RideType.VLOutdoor,
  group: RideType.GroupRide,
  solo: RideType.SoloRide,
};

/** Null for an open ride. */
export function chosenWorkout({ selection, inside, outside }: WorkoutState): Workout | null {
  if (selection === 'inside') return inside;
  return selection === 'outside' ? outside : null;
}

export function isSeriesOnly(values: ScheduleWorkoutFormValues, initial: ScheduleWorkoutFormValues): boolean {
  return sameValues({ ...values, recurrence: initial.recurrence }, initial);
}

/** Where the rider has left the workout alone, another device may have planned another one meanwhile, and it stays. */
export function toUpdate(
  values: ScheduleWorkoutFormValues,
  edited: PlannedActivity,
  isWorkoutChanged: boolean,
): WorkoutFormValues {
  const { selection } = values.workoutState;
  const workout = chosenWorkout(values.workoutState);
  const withoutWorkout = { ...values, workoutState: { selection, inside: null, outside: null } };
  if (!isWorkoutChanged) return withoutWorkout;
  if (!workout) {
    const openType = selection === 'group' ? OpenType.GroupRide : OpenType.SoloRide;
    return { ...withoutWorkout, openType };
  }
  // An open ride that is turned back into its workout must also get the workout's name and duration again.
  const restored = edited.isOpenRide ? workout : null;
  return {
    ...values,
    workout,
    openType: OpenType.None,
    plannedActivityName: restored?.name,
    plannedActivityDuration: restored?.duration,
  };
}
