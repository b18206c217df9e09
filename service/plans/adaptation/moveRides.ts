// Gives planned rides a harder or an easier workout of the same kind. The README states the rules.

import { OpenType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { preciseRound, sumBy } from '@app/core/tools/numbers';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { RideRole } from '../../../assets/plans/CataloguePlan';
import { WorkoutType } from '../../../assets/workouts/readCatalogue';
import { daysBetween, mondayOf } from '../../calendar/days';
import { candidatesFor, costOfUse, GRACE, identityOf } from '../../catalogue/planWorkouts';
import { type CatalogueWorkout, workoutCatalogue } from '../../catalogue/workouts';
import type { Unstamped } from '../../synchronisation/rows';
import { type PlannedActivity, plannedWorkoutId, planWorkout } from '../../tables/PlannedActivity';
import { isRide, type Ride, type Session } from '../draftPlan';

type Planned = Unstamped<PlannedActivity>;

/** A session of a plan that is still on the calendar and not done. */
export interface OpenSession {
  readonly session: Session;
  readonly stored: PlannedActivity;
}

const LEAST_SHARE_OF_LENGTH = 2 / 3;
/** A workout that is to be harder must not cost less stress than the former one, nor an easier one more, but for this share. */
const SAME_STRESS = 0.05;
/** What another profile, each minute of difference and a ride inside that the rider wants outside cost, in levels. */
const COSTS = { otherProfile: 0.3, aMinute: 0.05, indoors: 10 };

export const workoutOf = (planned: Pick<PlannedActivity, 'workoutId' | 'openType'>) =>
  workoutCatalogue().workouts.get(plannedWorkoutId(planned) ?? 0);

/** Many riders record nothing outside, so such a ride without a record may well have been ridden. */
export const isForTheRoad = (planned: PlannedActivity): boolean =>
  planned.openType !== OpenType.None || workoutOf(planned)?.type === OUTSIDE_WORKOUT_TYPE_ID;

interface Move {
  /** The level that suits a ride better than its present one. */
  readonly targetOf: (level: number, date: string) => number;
  /** By how much a workout may become harder. */
  readonly mostRise: number;
}

/**
 * Gives rides another workout, and returns those that changed. If the calendar holds several versions of an activity, the
 * last one counts.
 */
export function moveRides(
  rides: readonly OpenSession[],
  { targetOf, mostRise }: Move,
  calendar: readonly Planned[],
): Planned[] {
  const planned = mapify(calendar, ({ id }) => id);
  return rides.flatMap(({ session, stored }) => {
    if (!isRide(session)) return [];
    const others = [...planned.values()].filter(({ id }) => id !== stored.id);
    const usesOf = (workout: CatalogueWorkout) => others.filter((other) => isSame(workout, workoutOf(other)));
    const weeksTo = ({ date }: Planned) => Math.abs(daysBetween(mondayOf(stored.date), mondayOf(date))) / 7;
    const isNear = (workout: CatalogueWorkout) => usesOf(workout).some((other) => weeksTo(other) <= 1);
    const costOf = (workout: CatalogueWorkout) =>
      sumBy(usesOf(workout), ({ date }) => costOfUse(RideRole.Hard, daysBetween(date, stored.date)));
    const former = workoutOf(stored)!;
    const level = targetOf(former.rungmark!, stored.date);
    const highest = preciseRound(former.rungmark! + mostRise, 2);
    const workout = findNearest(former, { level, highest }, session, { isNear, costOf });
    if (!workout) return [];
    const next = { ...stored, ...planWorkout(workout) };
    planned.set(next.id, next);
    return next;
  });
}

const isSame = (one: CatalogueWorkout, other: CatalogueWorkout | undefined) =>
  other !== undefined && identityOf(one) === identityOf(other);

interface Uses {
  readonly isNear: (workout: CatalogueWorkout) => boolean;
  readonly costOf: (workout: CatalogueWorkout) => number;
}

/** The workout of the same zone that comes nearest to a level, if one comes nearer than the former. */
function findNearest(
  former: CatalogueWorkout,
  { level, highest }: { readonly level: number; readonly highest: number },
  { minutes, wantsOutside }: Ride,
  uses: Uses,
) {
  const length = Math.max(60 * minutes, former.duration);
  const longest = Math.max(60 * (minutes + GRACE[wantsOutside ? 'outside' : 'inside']), former.duration);
  const missBy = ({ rungmark }: CatalogueWorkout) => Math.abs(rungmark! - level);
  const costOf = (workout: CatalogueWorkout) =>
    missBy(workout) +
    (workout.profileId === former.profileId ? 0 : COSTS.otherProfile) +
    (COSTS.aMinute * Math.abs(workout.duration - length)) / 60 +
    (wantsOutside && workout.type !== WorkoutType.Outside ? COSTS.indoors : 0) +
    uses.costOf(workout);
  const [least, most] = level > former.rungmark! ? [1 - SAME_STRESS, Infinity] : [0, 1 + SAME_STRESS];
  return (
    candidatesFor({ role: RideRole.Hard, zone: former.progressionId!, isOutside: wantsOutside })
      .filter(({ duration }) => duration >= LEAST_SHARE_OF_LENGTH * length && duration <= longest)
      .filter((workout) => missBy(workout) < missBy(former) && workout.rungmark! <= highest)
      .filter(({ tss }) => tss >= least * former.tss && tss <= most * former.tss)
      // A Saturday on the road must not become one on the trainer.
      .filter(({ type }) => former.type !== WorkoutType.Outside || type === WorkoutType.Outside)
      .map((workout) => ({ workout, cost: costOf(workout) }))
      .toSorted((a, b) => a.cost - b.cost)
      .find(({ workout }) => !uses.isNear(workout))?.workout
  );
}
