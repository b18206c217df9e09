/*
 * Saves and deletes a member's planned activities and shapes the answer to a change of the
 * calendar. Both ways of changing rows compare or inspect the part of an activity that counts for
 * the levels, and have the levels worked out again only if that part is touched. The answer is
 * built from the rows that the caller passes in.
 */
import { isDeepStrictEqual } from 'node:util';
import { updateLevels } from '../levels/updateLevels';
import { capitaliseKeys } from '../server/keyCase';
import type { Owner } from '../store/Store';
import { storeRow, toOptionalTimeSpan, toTimeSpan, type Unstamped } from '../synchronisation/rows';
import {
  isDone,
  markedAtOf,
  plannedActivitiesOf,
  type PlannedActivity,
  plannedWorkoutId,
} from '../tables/PlannedActivity';

export const NO_ID = '00000000-0000-0000-0000-000000000000';

/** The ids of the annotations that a request changed. */
export interface AnnotationChanges {
  readonly changed?: readonly string[];
  readonly deleted?: readonly string[];
}

/**
 * Seconds become time spans here: 91,800 are sent as 1.01:30:00.
 */
export function toModel(activity: PlannedActivity, { memberId }: Owner) {
  return {
    ...activity,
    memberId,
    creatorId: memberId,
    duration: toTimeSpan(activity.duration),
    actualDuration: toOptionalTimeSpan(activity.actualDuration),
    timeOfDay: toOptionalTimeSpan(activity.timeOfDay),
  };
}

/**
 * What the levels follow from. An outside ride counts as the workout with which it is matched, and so does a workout that
 * is marked as done.
 */
function countedPart(activity: PlannedActivity | undefined) {
  // Null stands for whatever leaves the levels alone: an activity not done, or one done with
  // neither ride nor workout. Moving a done workout to another day changes this part, while
  // shortening it does not.
  if (!activity || !isDone(activity)) return null;
  const { workoutRecordId, date } = activity;
  const workoutId = plannedWorkoutId(activity);
  return workoutRecordId || workoutId ? { workoutRecordId, workoutId, date } : null;
}

export function savePlannedActivity(owner: Owner, activity: Unstamped<PlannedActivity>): PlannedActivity {
  // Has to be read before the row is stored, or there would be no earlier state to compare with.
  const before = plannedActivitiesOf(owner).get(activity.id);
  const stored = storeRow(plannedActivitiesOf(owner), activity);
  if (!isDeepStrictEqual(countedPart(before), countedPart(stored))) {
    // Also reached when an activity ceases to count, for instance when it is no longer marked as
    // done.
    markedAtOf(owner).set(stored.id, stored.updated);
    updateLevels(owner);
  }
  return stored;
}

export function activitiesInGroup(owner: Owner, groupId: string): PlannedActivity[] {
  return plannedActivitiesOf(owner)
    .all()
    .filter(({ plannedActivityGroupId }) => plannedActivityGroupId === groupId);
}

export function deletePlannedActivities(owner: Owner, activities: readonly Pick<PlannedActivity, 'id'>[]): void {
  // Fetched before the deletion, which would leave nothing to inspect. Ids without a row drop out,
  // and the levels are updated once at most, after the last deletion.
  const stored = activities.flatMap(({ id }) => plannedActivitiesOf(owner).get(id) ?? []);
  for (const { id } of activities) plannedActivitiesOf(owner).delete(id);
  if (stored.some(countedPart)) updateLevels(owner);
}

/** How every change of the calendar is answered. Annotations are only named, and devices fetch them. */
export function calendarAnswer(
  owner: Owner,
  activities: readonly PlannedActivity[],
  { changed = [], deleted = [] }: AnnotationChanges,
) {
  return {
    Activities: activities.map((activity) => capitaliseKeys(toModel(activity, owner))),
    Annotations: { AddedOrModified: changed.map((Id) => ({ Id })), Deleted: deleted },
    CanAddToCustomPlan: false,
    CustomPlanId: null,
  };
}
