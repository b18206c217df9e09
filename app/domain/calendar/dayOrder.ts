// The order of a day's entries on the calendar.

import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { Activity } from '@app/data/entities/Activity';
import { LEGS } from '../events/disciplines';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { isTriathlon } from '../scheduling/PlanEvent';
import type { PlannedActivity } from './PlannedActivity';

/**
 * Gives -1 if only `a` is true, 1 if only `b` is, and 0 if they agree, which lets `||` go on to
 * the next key.
 */
const trueFirst = (a: boolean, b: boolean) => Number(b) - Number(a);
const longerFirst = (a: Pick<Activity, 'duration'>, b: Pick<Activity, 'duration'>) =>
  b.duration.asMilliseconds() - a.duration.asMilliseconds();

type Sorted = Pick<
  PlannedActivity,
  'workoutId' | 'isOutside' | 'isComplete' | 'tss' | 'duration' | 'type' | 'discipline' | 'racePriority'
>;

/** The legs of a triathlon keep the order of the race. */
function legOrder({ type, discipline, racePriority }: Sorted): number {
  // Entries that are not legs share the number after the last leg's index, so they follow the legs
  // and tie with each other.
  return racePriority && isTriathlon(discipline) ? LEGS.findIndex((leg) => leg === type) : LEGS.length;
}

export function plannedActivityComparator(a: Sorted, b: Sorted): number {
  // The first key that is not 0 decides, so the order of these lines is the priority. An entry
  // with a workout id therefore precedes even a race leg without one.
  return (
    trueFirst(!!a.workoutId, !!b.workoutId) ||
    trueFirst(a.workoutId === RAMP_TEST_ID, b.workoutId === RAMP_TEST_ID) ||
    legOrder(a) - legOrder(b) ||
    trueFirst(!a.isOutside, !b.isOutside) ||
    trueFirst(a.isComplete, b.isComplete) ||
    b.tss - a.tss ||
    longerFirst(a, b)
  );
}

export function workoutRecordComparator(a: WorkoutRecord, b: WorkoutRecord): number {
  // A missing stress counts as 0, so a ride of 50 precedes one without a figure. Equal stress
  // leaves the choice to indoor rides first, then longer ones.
  if (a.tss !== b.tss) return (b.tss ?? 0) - (a.tss ?? 0);
  return trueFirst(!a.isOutside, !b.isOutside) || longerFirst(a, b);
}

export const activityComparator: (a: Activity, b: Activity) => number = longerFirst;
