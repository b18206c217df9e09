// Gives the rides of a plan their workouts. `assets/plans/README.md` states the rules.

import { CustomPlanPhase, type ProgressionId } from '@app/core/enumerations';
import { isIntroId } from '@app/core/training/workoutIds';
import { type CataloguePlan, type PlanRide, RideRole } from '../../assets/plans/CataloguePlan';
import { profiles } from '../../assets/workouts/packagedCatalogue';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { type CatalogueWorkout, workoutCatalogue } from './workouts';

/** A workout may overrun the day's time by this many minutes. */
const GRACE = 5;

/** What speaks against a workout, in levels of distance from the one that is wanted. */
const COSTS = { tooHard: 1.5, otherProfile: 0.3, repeated: 0.4, lessStress: 1.5 };
const COST_A_MINUTE = { [RideRole.Hard]: 0.02, [RideRole.Endurance]: 0.2, [RideRole.Easy]: 0.2 };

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
  used: Iterable<number> = [],
  leastTss = 0,
): CatalogueWorkout {
  const avoided = new Set(used);
  const costOf = ({ id, duration, rungmark, profileId, tss }: CatalogueWorkout) => {
    const gap = (rungmark ?? 1) - (level + ride.step);
    const spare = ride.minutes - duration / 60;
    return (
      (gap > 0 ? COSTS.tooHard * gap : -gap) +
      (spare < -GRACE ? -100 * spare : COST_A_MINUTE[ride.role] * Math.abs(spare)) +
      (ride.profiles.includes(profiles[(profileId ?? 0) - 1] ?? '') ? 0 : COSTS.otherProfile) +
      (avoided.has(id) ? COSTS.repeated : 0) +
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
  const used = new Set<number>();
  let weekBefore: ChosenRide[] = [];
  return plan.weeks.map(({ rides, isRecovery }) => {
    const chosen = rides.map((ride) => {
      const leastTss = isRecovery ? 0 : weekBefore.find(({ day }) => day === ride.day)?.workout.tss;
      const workout = chooseWorkout(ride, levelOf(ride.zone), used, leastTss);
      used.add(workout.id);
      return { ...ride, workout };
    });
    weekBefore = chosen;
    return chosen;
  });
}
