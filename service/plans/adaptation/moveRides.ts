// Gives planned rides a harder or an easier workout of the same kind. The README states the rules.

import { mapify } from '@app/core/tools/collections';
import { isIntroId } from '@app/core/training/workoutIds';
import { WorkoutType } from '../../../assets/workouts/readCatalogue';
import { daysBetween, mondayOf } from '../../calendar/days';
import { planWorkout } from '../../calendar/plannedActivities';
import { type PlannedActivity, plannedWorkoutId } from '../../calendar/PlannedActivity';
import { type CatalogueWorkout, workoutCatalogue } from '../../catalogue/workouts';
import type { Unstamped } from '../../synchronisation/rows';
import { isRide, type Session } from '../draftPlan';
import { outsideVersionOf } from '../rides';

type Planned = Unstamped<PlannedActivity>;

/** A session of a plan that is still on the calendar and not done. */
export interface OpenSession {
  readonly session: Session;
  readonly stored: PlannedActivity;
}

const LEAST_SHARE_OF_LENGTH = 2 / 3;
/** A workout may overrun the time of its day by this many seconds. */
const GRACE = 300;
/** What another profile and each minute of difference cost, in levels. */
const COSTS = { otherProfile: 0.3, aMinute: 0.05 };

export const workoutOf = (planned: Pick<PlannedActivity, 'workoutId' | 'openType'>) =>
  workoutCatalogue().workouts.get(plannedWorkoutId(planned) ?? 0);

/**
 * Gives rides another workout, and returns those that changed. `targetOf` gives the level that suits a ride better than
 * its present one. If the calendar holds several versions of an activity, the last one counts.
 */
export function moveRides(
  rides: readonly OpenSession[],
  targetOf: (level: number, date: string) => number,
  calendar: readonly Planned[],
): Planned[] {
  const planned = mapify(calendar, ({ id }) => id);
  return rides.flatMap(({ session, stored }) => {
    if (!isRide(session)) return [];
    const weeksTo = ({ date }: Planned) => Math.abs(daysBetween(mondayOf(stored.date), mondayOf(date))) / 7;
    const isNear = (workoutId: number) =>
      [...planned.values()].some(
        (other) => plannedWorkoutId(other) === workoutId && other.id !== stored.id && weeksTo(other) <= 1,
      );
    const former = workoutOf(stored)!;
    const inside = findNearest(former, targetOf(former.rungmark!, stored.date), 60 * session.minutes, isNear);
    if (!inside) return [];
    const workout = (session.wantsOutside && outsideVersionOf(inside)) || inside;
    const next = { ...stored, ...planWorkout(workout) };
    planned.set(next.id, next);
    return next;
  });
}

/** The workout of the same zone that comes nearest to a level, if one comes nearer than the former. */
function findNearest(former: CatalogueWorkout, level: number, seconds: number, isNear: (id: number) => boolean) {
  const length = Math.max(seconds, former.duration);
  const missBy = ({ rungmark }: CatalogueWorkout) => Math.abs(rungmark! - level);
  const costOf = (workout: CatalogueWorkout) =>
    missBy(workout) +
    (workout.profileId === former.profileId ? 0 : COSTS.otherProfile) +
    (COSTS.aMinute * Math.abs(workout.duration - length)) / 60;
  return workoutCatalogue()
    .workouts.all()
    .filter(({ type, progressionId }) => type === WorkoutType.Regular && progressionId === former.progressionId)
    .filter(({ duration }) => duration >= LEAST_SHARE_OF_LENGTH * length && duration <= length + GRACE)
    .filter((workout) => !isIntroId(workout.id) && missBy(workout) < missBy(former))
    .toSorted((a, b) => costOf(a) - costOf(b))
    .find(({ id }) => !isNear(id));
}
