/*
 * Changes planned activities through the scheduling service, as the rider's forms would. Both
 * functions report a change that was not saved as a complaint instead of throwing, so the rest of
 * the day still takes place.
 */
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { Schedule } from '@app/domain/scheduling/hydrateEntity';
import { toUpdate } from '@app/views/scheduling/workout/workoutValues';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { nameOf, type Rider } from './Rider';

/** Opens a planned workout, changes its schedule and saves the form. */
export async function reschedule(
  { app, complain }: Rider,
  plannedActivity: PlannedActivity,
  changes: Partial<Schedule>,
): Promise<void> {
  const details = app.container.get(WorkoutDetailsService);
  const workoutState = await details.calculateWorkoutState({ type: 'plannedActivity', plannedActivity });
  const { date, timeOfDay } = plannedActivity;
  const scheduling = app.container.get(ActivitySchedulingService);
  const recurrence = scheduling.recurrenceOf(plannedActivity);
  // `changes` is spread last and so wins over the present values. With only a `date` given, the
  // time of day, the recurrence and the workout stay as they were.
  const values = toUpdate({ date, timeOfDay, recurrence, workoutState, ...changes }, plannedActivity, false);
  const saved = await scheduling.updateWorkout(plannedActivity, values);
  if (!saved) complain(`${nameOf(plannedActivity)} cannot be changed`);
}

/** What is done without this device leaves no recording on it, so the rider ticks it off. */
export async function tickOff({ app, complain }: Rider, planned: PlannedActivity): Promise<void> {
  // Passes true to mark the activity as complete, after which `due` no longer lists it once
  // `isManualComplete` is set.
  const saved = await app.container.get(ActivitySchedulingService).updatePlannedActivityIsComplete(planned, true);
  if (!saved) complain(`${nameOf(planned)} cannot be ticked off`);
}
