import { CalendarWorkouts, WorkoutDetails } from '@app/slots/workouts';

/** Gives each slot the component of the feature that implements it. */
export function bindSlots(): void {
  CalendarWorkouts.bindTo(async () => (await import('@app/views/workouts/CalendarWorkouts')).CalendarWorkouts);
  WorkoutDetails.bindTo(async () => (await import('@app/views/workout-details/WorkoutDetails')).WorkoutDetails);
}
