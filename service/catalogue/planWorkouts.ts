// Gives the rides of a plan their workouts. `assets/plans/README.md` states the rules.

import { CustomPlanPhase, type ProgressionId } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { isIntroId } from '@app/core/training/workoutIds';
import { type CataloguePlan, type PlanRide, RideRole } from '../../assets/plans/CataloguePlan';
import { profiles } from '../../assets/workouts/packagedCatalogue';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { type CatalogueWorkout, workoutCatalogue } from './workouts';

/** A workout may overrun the day's time by this many minutes. */
const GRACE = 5;

/** What speaks against a workout, in levels of distance from the one that is wanted. */
const COSTS = { tooHard: 1.5, outOfReach: 10, otherProfile: 0.3, repeated: 0.4, lessStress: 1 };
const COST_A_MINUTE = { [RideRole.Hard]: 0.03, [RideRole.Endurance]: 0.2, [RideRole.Easy]: 0.2 };

const candidates = new Map<string, readonly CatalogueWorkout[]>();

function candidatesFor({ role, zone }: PlanRide): readonly CatalogueWorkout[] {
  const wanted: number = role === RideRole.Easy ? WorkoutType.Recovery : WorkoutType.Regular;
  const key = `${wanted}/${zone}`;
  const found =
    candidates.get(key) ??
    workoutCatalogue()
      .workouts.all()
      .filter(({ id, type, progressionId }) => type === wanted && progressionId === zone && !isIntroId(id));
  candidates.set(key, found);
  return found;
}

/**
 * The indoor workout that answers a ride best, for a rider who began the plan at `level` in the ride's zone. It avoids
 * the ids in `used`, and workouts with less training stress than `leastTss`, where a nearly as good one exists.
 */
export function chooseWorkout(
  ride: PlanRide,
  level: number,
  used: readonly number[] = [],
  leastTss = 0,
): CatalogueWorkout {
  // Variety is no reason to make an easy ride harder.
  const mostRepeats = ride.role === RideRole.Hard ? Infinity : 1;
  const costOf = ({ id, duration, rungmark, profileId, tss }: CatalogueWorkout) => {
    const gap = (rungmark ?? 1) - (level + ride.step);
    const spare = ride.minutes - duration / 60;
    return (
      (gap > 0 ? COSTS.tooHard * gap : -gap) +
      (ride.role === RideRole.Hard && gap > 1 ? COSTS.outOfReach * (gap - 1) : 0) +
      (spare < -GRACE ? -100 * spare : COST_A_MINUTE[ride.role] * Math.abs(spare)) +
      (ride.profiles.includes(profiles[(profileId ?? 0) - 1] ?? '') ? 0 : COSTS.otherProfile) +
      COSTS.repeated * Math.min(mostRepeats, used.filter((each) => each === id).length) +
      (tss < leastTss ? COSTS.lessStress : 0)
    );
  };
  const costed = candidatesFor(ride).map((workout) => ({ workout, cost: costOf(workout) }));
  return costed.reduce((best, next) => (next.cost < best.cost ? next : best)).workout;
}

const PHASE_LEVELS = {
  [CustomPlanPhase.Base1]: 2.5,
  [CustomPlanPhase.Base2]: 3,
  [CustomPlanPhase.Base3]: 3.5,
  [CustomPlanPhase.Build]: 3.5,
  [CustomPlanPhase.Specialty]: 4,
};

/** The level of the rider whom the catalogue has in mind. */
const stockLevelOf = ({ phase, volume }: CataloguePlan) => PHASE_LEVELS[phase] + volume;

export type ChosenRide = PlanRide & { readonly workout: CatalogueWorkout };

/** The rides of each week with their workouts. Without `levelOf`, as they stand in the catalogue. */
export function workoutsOfPlan(
  plan: CataloguePlan,
  levelOf: (zone: ProgressionId) => number = () => stockLevelOf(plan),
): ChosenRide[][] {
  const weeks: ChosenRide[][] = [];
  const choose = (rides: readonly PlanRide[], toBeat: readonly ChosenRide[] = []) => {
    const used = weeks.flat().map(({ workout }) => workout.id);
    return rides.map((ride, position) => {
      const workout = chooseWorkout(ride, levelOf(ride.zone), used, 1 + (toBeat[position]?.workout.tss ?? 0));
      used.push(workout.id);
      return { ...ride, workout };
    });
  };
  const rise = (rides: readonly PlanRide[], before: readonly ChosenRide[]) => {
    const first = choose(rides);
    if (tssOf(first) > tssOf(before)) return first;
    // At the top of what a day's time allows, its workout repeats rather than shrinks.
    return choose(rides, before).map((ride, position) => {
      const { workout } = before[position] ?? ride;
      return workout.tss > ride.workout.tss ? { ...ride, workout } : ride;
    });
  };
  let blockStart: ChosenRide[] = [];
  plan.weeks.forEach(({ rides, isRecovery }, position) => {
    if (isRecovery) weeks.push(choose(rides));
    else if (plan.weeks[position - 1]?.isRecovery === false) weeks.push(rise(rides, weeks.at(-1)!));
    else weeks.push((blockStart = rise(rides, blockStart)));
  });
  return weeks;
}

export const tssOf = (rides: readonly ChosenRide[]) => sumBy(rides, ({ workout }) => workout.tss);
