import type { DateTime } from '@app/core/dates/DateTime';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import type { Workout } from '@app/domain/workouts/Workout';
import type { WorkoutPlayerWorkoutIdParams } from '@app/navigation/routes';
import { slot } from './slot';

/** The keys under which these panels are opened. */
export const WORKOUT_DETAILS_KEY = 'WorkoutDetailsView';
export const SCHEDULE_WORKOUT_KEY = 'ScheduleWorkoutFormView';

export type WorkoutDetailsSubject =
  | { readonly type: 'workout'; readonly workout: Workout }
  | { readonly type: 'plannedActivity'; readonly plannedActivity: PlannedActivity };

/** What choosing an alternate does: it is scheduled, or it replaces the planned workout. */
export type WorkoutDetailsVariantType = 'schedule' | 'replace-original';

export type WorkoutDetailsProps = WorkoutDetailsSubject & {
  readonly footerType: 'schedule-and-load' | 'back-and-schedule' | 'back-only' | 'planned-workout' | 'none';
  readonly variantType?: WorkoutDetailsVariantType;
  /** The day on which the workout would be scheduled. */
  readonly date?: DateTime;
  readonly isSuggestion?: boolean;
  readonly activityDifficulty?: ActivityDifficultyRating;
};

export type MockRideOptions = WorkoutPlayerWorkoutIdParams['shouldMockRide'];

/** The side panel of one workout or planned activity. `WorkoutDetailsService` holds what it shows. */
export const WorkoutDetails = slot<WorkoutDetailsProps>('WorkoutDetails');

/** The library as a side panel, to pick a workout for a day. */
export const CalendarWorkouts = slot<{ readonly date: DateTime }>('CalendarWorkouts');

export interface ScheduleWorkoutProps {
  /** Today, if none is given. */
  readonly date?: DateTime;
  readonly variantType?: 'default' | 'alternate';
  readonly onSchedule?: () => void;
}

/** The form that schedules the workout which is selected in the details. */
export const ScheduleWorkout = slot<ScheduleWorkoutProps>('ScheduleWorkout');

/** The "Alternates" tab of the details. */
export const WorkoutAlternates = slot<{ readonly workout: Workout }>('WorkoutAlternates', null);

export interface PlannedActivityCompletionProps {
  readonly plannedActivity: PlannedActivity;
  /** Receives the saved activity, which for an occurrence of a series is a new one. */
  readonly onUpdate: (saved: PlannedActivity) => Promise<void> | void;
}

/** The switch that marks a planned outside workout as completed. */
export const PlannedActivityCompletion = slot<PlannedActivityCompletionProps>('PlannedActivityCompletion', null);

export interface PlannedMiscDetailsContainerProps extends PlannedActivityCompletionProps {
  readonly activityDifficulty?: ActivityDifficultyRating;
}

/** The body of the details of a planned open ride. */
export const PlannedMiscDetailsContainer = slot<PlannedMiscDetailsContainerProps>('PlannedMiscDetailsContainer');

export interface PlannedWorkoutFooterProps {
  readonly workout: Workout | null;
  readonly plannedActivity: PlannedActivity;
  readonly onLoadWorkout: (options?: MockRideOptions) => void;
  readonly onUpdate: (saved: PlannedActivity) => Promise<void>;
}

export const CalendarPlannedWorkoutDetailsFooter = slot<PlannedWorkoutFooterProps>(
  'CalendarPlannedWorkoutDetailsFooter',
  null,
);

/** The bar under a test's details that offers FTP detection in its place, and starts it. */
export const KestrelCta = slot<{
  readonly testType: string;
  readonly source: 'workout-list' | 'calendar-details';
  readonly test: { readonly workoutId: number; readonly name: string; readonly activityId: string | null };
}>('KestrelCta', null);
