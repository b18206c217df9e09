import type { Activity } from '@app/data/entities/Activity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { slot } from './slot';

export interface CalendarCompletedWorkoutDetailsProps {
  readonly workoutRecord: WorkoutRecord;
  /** All rides and planned activities of the ride's day, also those that the calendar does not show. */
  readonly workoutRecordIds: readonly string[];
  readonly plannedActivityIds: readonly string[];
}

/** The primary side panel of a completed ride. */
export const CalendarCompletedWorkoutDetails = slot<CalendarCompletedWorkoutDetailsProps>(
  'CalendarCompletedWorkoutDetails',
);

/** The primary side panel of a completed activity of another sport. */
export const CalendarCompletedActivityDetails = slot<{ readonly activity: Activity }>(
  'CalendarCompletedActivityDetails',
);
