/*
 * Picks the success and error texts for adding or deleting a planned activity, and derives a
 * banner's test id from such a text. Both pickers test the same fields in the same order, and the
 * first match wins: a workout, then a race priority, then the activity type. Nothing is stored or
 * shown here; the caller gets both texts and uses the one that fits the outcome.
 */
import { ActivityType, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';

interface Outcomes {
  readonly success: string;
  readonly error: string;
}

type Subject = Pick<DbPlannedActivity, 'workoutId' | 'racePriority' | 'type'>;

export function addPlannedActivityMessages({ workoutId, racePriority, type }: Subject): Outcomes {
  // The comparison is strict, so only null counts as having no workout; an undefined id would take
  // this branch too.
  if (workoutId !== null) return { success: tStr('Workout Added Successfully'), error: tStr('Error Adding Workout') };
  // Tested before the type, so a cycling race is announced as an event and not as a cycling
  // activity.
  if (racePriority !== RacePriority.None) {
    return { success: tStr('Event Added Successfully'), error: tStr('Error Adding Event') };
  }
  if (type === ActivityType.Cycling) {
    return { success: tStr('Cycling Activity Added Successfully'), error: tStr('Error Adding Cycling Activity') };
  }
  if (type === ActivityType.Running) {
    return { success: tStr('Run Activity Added Successfully'), error: tStr('Error Adding Run Activity') };
  }
  if (type === ActivityType.Swimming) {
    return { success: tStr('Swim Activity Added Successfully'), error: tStr('Error Adding Swim Activity') };
  }
  // Rest days end up here as well, whereas deleting one has its own text.
  return { success: tStr('Activity Added Successfully'), error: tStr('Error Adding Activity') };
}

export function deletePlannedActivityMessages({ workoutId, racePriority, type }: Subject): Outcomes {
  if (workoutId !== null) {
    return { success: tStr('Workout Deleted Successfully'), error: tStr('Error Deleting Workout') };
  }
  if (racePriority !== RacePriority.None) {
    return { success: tStr('Event Deleted Successfully'), error: tStr('Error Deleting Event') };
  }
  if (type === ActivityType.Cycling) {
    return { success: tStr('Cycling Activity Deleted Successfully'), error: tStr('Error Deleting Cycling Activity') };
  }
  if (type === ActivityType.Running) {
    return { success: tStr('Run Activity Deleted Successfully'), error: tStr('Error Deleting Run Activity') };
  }
  if (type === ActivityType.Swimming) {
    return { success: tStr('Swim Activity Deleted Successfully'), error: tStr('Error Deleting Swim Activity') };
  }
  if (type === ActivityType.Rest) {
    return {
      success: tStr('Rest Day Activity Deleted Successfully'),
      error: tStr('Error Deleting Rest Day Activity'),
    };
  }
  return { success: tStr('Activity Deleted Successfully'), error: tStr('Error Deleting Activity') };
}

/** "Workout Added Successfully" gives "WorkoutAddedBanner". */
export function bannerTestId(text: string): string {
  // Case matters in the match, and an error text keeps all its words: "Error Adding Workout" gives
  // "ErrorAddingWorkoutBanner". Rewording a message therefore changes its id.
  return `${text.replace(/\s|Successfully/g, '')}Banner`;
}
