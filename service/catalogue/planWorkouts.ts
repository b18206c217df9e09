// Gives the rides of a plan their workouts. `assets/plans/README.md` states the rules.

import { CustomPlanPhase, type ProgressionId } from '@app/core/enumerations';
import { groupify } from '@app/core/tools/collections';
import { sumBy } from '@app/core/tools/numbers';
import { isIntroId } from '@app/core/training/workoutIds';
import { type CataloguePlan, type PlanRide, RideRole } from '../../assets/plans/CataloguePlan';
import { profiles } from '../../assets/workouts/packagedCatalogue';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { type CatalogueWorkout, workoutCatalogue } from './workouts';

/** A workout may overrun the day's time by this many minutes. */
const GRACE = 5;
/** A hard workout should fill this share of the day's time. */
const LEAST_SHARE = 0.8;
/** No hard workout should lie further above the last one of its zone. */
const HIGHEST_STEP = 1;

/** What each disadvantage of a workout costs. The unit is one level of distance from the wanted one. */
const COSTS = {
  tooHard: 1.5,
  outOfReach: 10,
  tooShort: 4,
  restless: 0.5,
  otherProfile: 0.3,
  repeated: 0.4,
  lessStress: 0.15,
  stepBack: 1,
};
/**
 * The cost of the same workout twice in a week or in two consecutive weeks; for endurance rides, only in the same week.
 */
const COST_AT_ONCE_AGAIN = { [RideRole.Hard]: 50, [RideRole.Endurance]: 2, [RideRole.Easy]: 2 };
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

let restlessness: ReadonlyMap<number, number> | undefined;

/** The level of a calm workout's efforts above its zone. */
function restlessnessOf(workoutId: number): number {
  restlessness ??= new Map(
    workoutCatalogue()
      .ridegrades.all()
      .filter(({ isPrimary }) => !isPrimary)
      .toSorted((a, b) => a.value - b.value)
      .map((grade) => [grade.workoutId, grade.value]),
  );
  return restlessness.get(workoutId) ?? 0;
}

export type ChosenRide = PlanRide & { readonly workout: CatalogueWorkout };

/**
 * The indoor workout that suits a ride best, for a rider who began the plan at `level` in the ride's zone. `weeks` are
 * the rides that were chosen before it; the last one is the ride's own week.
 */
export function chooseWorkout(
  ride: PlanRide,
  level: number,
  weeks: readonly (readonly ChosenRide[])[] = [],
): CatalogueWorkout {
  const isHard = ride.role === RideRole.Hard;
  // Further repeats cost nothing for an easy ride, because variety must not make it harder.
  const mostRepeats = isHard ? Infinity : 1;
  const [lastWeek = [], thisWeek = []] = weeks.slice(-2);
  const lately = ride.role === RideRole.Endurance ? thisWeek : [...lastWeek, ...thisWeek];
  const byWorkout = (rides: readonly ChosenRide[]) => groupify(rides, ({ workout }) => workout.id);
  const [usedLately, used] = [byWorkout(lately), byWorkout(weeks.flat())];
  // The rides of the week before that this one builds on: of the same kind, at a lower step.
  const alike = lastWeek.filter(({ role, zone, step }) => role === ride.role && zone === ride.zone && step < ride.step);
  const last = alike.find(({ day }) => day === ride.day)?.workout;
  const leastTss = last?.tss ?? 0;
  const highest = HIGHEST_STEP + Math.max(...alike.map(({ workout }) => workout.rungmark ?? 1));

  const costOf = ({ id, duration, rungmark, profileId, tss }: CatalogueWorkout) => {
    const gap = (rungmark ?? 1) - (level + ride.step);
    const spare = ride.minutes - duration / 60;
    const excess = alike.length > 0 ? Math.max(gap - 1, (rungmark ?? 1) - highest) : gap - 1;
    return (
      (gap > 0 ? COSTS.tooHard * gap : -gap) +
      (isHard ? COSTS.outOfReach * Math.max(0, excess) : COSTS.restless * restlessnessOf(id)) +
      (spare < -GRACE ? -100 * spare : COST_A_MINUTE[ride.role] * Math.abs(spare)) +
      (isHard ? COSTS.tooShort * Math.max(0, LEAST_SHARE - duration / 60 / ride.minutes) : 0) +
      (ride.profiles.includes(profiles[(profileId ?? 0) - 1] ?? '') ? 0 : COSTS.otherProfile) +
      COSTS.repeated * Math.min(mostRepeats, used.get(id)?.length ?? 0) +
      COST_AT_ONCE_AGAIN[ride.role] * (usedLately.get(id)?.length ?? 0) +
      COSTS.lessStress * Math.max(0, leastTss - tss) +
      (isHard ? COSTS.stepBack * Math.max(0, (last?.rungmark ?? 1) - (rungmark ?? 1)) : 0)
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

/** The level of the riders for whom the catalogue's plan is made. */
const stockLevelOf = ({ phase, volume }: CataloguePlan) => PHASE_LEVELS[phase] + volume;

/** The rides of each week with their workouts. Without `levelOf`, as they stand in the catalogue. */
export function workoutsOfPlan(
  plan: CataloguePlan,
  levelOf: (zone: ProgressionId) => number = () => stockLevelOf(plan),
): ChosenRide[][] {
  const weeks: ChosenRide[][] = [];
  for (const { rides } of plan.weeks) {
    const week: ChosenRide[] = [];
    weeks.push(week);
    for (const ride of rides) week.push({ ...ride, workout: chooseWorkout(ride, levelOf(ride.zone), weeks) });
  }
  return weeks;
}

export const tssOf = (rides: readonly ChosenRide[]) => sumBy(rides, ({ workout }) => workout.tss);
