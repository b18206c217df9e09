// Gives the rides of a plan their workouts. `assets/plans/README.md` states the rules.

import { CustomPlanPhase, ProgressionId } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { estimateTss } from '@app/core/training/trainingStress';
import { isIntroId } from '@app/core/training/workoutIds';
import moment from 'moment';
import { type CataloguePlan, type PlanRide, type PlanSession, RideRole } from '../../assets/plans/CataloguePlan';
import { profiles } from '../../assets/workouts/packagedCatalogue';
import { zoneStart } from '../../assets/workouts/rateCourse';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { type CatalogueWorkout, targetsOfWorkout, workoutCatalogue } from './workouts';

/** A workout may overrun the day's time by this many minutes. On the road, the way home takes longer. */
export const GRACE = { inside: 5, outside: 15 };
/** A workout may leave this share of the day's time unused, and a calm one no more than this many minutes. */
const SPARE_SHARE = 1 / 5;
const CALM_SLACK = 15;
/** No hard workout should lie further above the last one of its zone. */
const HIGHEST_STEP = 1;

/** What each disadvantage of a workout costs. The unit is one level of distance from the wanted one. */
const COSTS = {
  tooHard: 1.5,
  outOfReach: 10,
  tooShort: 12,
  aMinute: 0.02,
  aChosenMinute: 0.8,
  outOfTime: 100,
  restless: 0.5,
  otherProfile: 0.3,
  lessStress: 0.15,
  stepBack: 1,
  indoors: 10,
  /** The same intervals twice in a week or in two consecutive weeks. */
  atOnceAgain: 50,
};
/** Riders remember a workout for this long. Using it again costs the most on the same day, and less from day to day. */
const DAYS_REMEMBERED = 56;
const WEEKS_REMEMBERED = 9;
const COST_OF_USE = { [RideRole.Hard]: 1.5, [RideRole.Endurance]: 5, [RideRole.Easy]: 2 };

/** A ride of a plan, with the rider's wishes. */
export type WantedRide = PlanRide & {
  readonly isOutside?: boolean;
  /** The rider has named its minutes. */
  readonly isChosenLength?: boolean;
  /** No second of it lies above endurance pace. */
  readonly staysCalm?: boolean;
};

const TEMPO = zoneStart(ProgressionId.Tempo);

const candidates = new Map<string, readonly CatalogueWorkout[]>();

/** The workouts that can answer a ride. Outside, these are the rides on the road, with their own length and stress. */
export function candidatesFor({
  role,
  zone,
  isOutside = false,
  staysCalm = false,
}: Pick<WantedRide, 'role' | 'zone' | 'isOutside' | 'staysCalm'>): readonly CatalogueWorkout[] {
  const wanted: number = role === RideRole.Easy ? WorkoutType.Recovery : WorkoutType.Regular;
  const key = `${wanted}/${zone}/${isOutside}/${staysCalm}`;
  const known = candidates.get(key);
  if (known) return known;
  const { workouts } = workoutCatalogue();
  const inside = workouts
    .all()
    .filter(({ id, type, progressionId }) => type === wanted && progressionId === zone && !isIntroId(id))
    .filter((workout) => !staysCalm || targetsOfWorkout(workout).every((target) => target <= TEMPO));
  const found = isOutside
    ? [...new Set(inside.map((each) => workouts.get(each.outsideEquivalentId ?? 0) ?? each))]
    : inside;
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

export type ChosenRide = WantedRide & { readonly workout: CatalogueWorkout };

/** A workout and its outside version are the same to whoever rides them. */
export const identityOf = ({ id, outsideEquivalentId }: CatalogueWorkout) => outsideEquivalentId ?? id;

/** What it costs to use a workout twice, `days` apart in either direction: the nearer, the more. */
export const costOfUse = (role: RideRole, days: number) =>
  COST_OF_USE[role] * Math.max(0, 1 - Math.abs(days) / DAYS_REMEMBERED);

/** What it costs to take each of the workouts that the rider still remembers. */
function costsOfUse({ role, day }: PlanRide, weeks: readonly (readonly ChosenRide[])[]): ReadonlyMap<number, number> {
  const costs = new Map<number, number>();
  for (const [weeksAgo, rides] of weeks.slice(-WEEKS_REMEMBERED).toReversed().entries()) {
    for (const { day: usedOn, workout } of rides) {
      const days = 7 * weeksAgo + day - usedOn;
      const id = identityOf(workout);
      const atOnce = role === RideRole.Hard && weeksAgo <= 1 ? COSTS.atOnceAgain : 0;
      costs.set(id, (costs.get(id) ?? 0) + atOnce + costOfUse(role, days));
    }
  }
  return costs;
}

/** What a workout's length costs. It leaves `spare` minutes of the day's time, or overruns it if that is negative. */
function costOfLength({ role, minutes, isOutside, isChosenLength }: WantedRide, spare: number): number {
  const longest = GRACE[isOutside ? 'outside' : 'inside'];
  if (spare < 0) return COSTS.aMinute * -spare + COSTS.outOfTime * Math.max(0, -spare - longest);
  if (role === RideRole.Hard)
    return COSTS.aMinute * spare + COSTS.tooShort * Math.max(0, spare / minutes - SPARE_SHARE);
  return (
    COSTS.outOfTime * Math.max(0, spare - Math.min(CALM_SLACK, SPARE_SHARE * minutes)) +
    (isChosenLength ? COSTS.aChosenMinute * Math.max(0, spare - GRACE.inside) : 0)
  );
}

/**
 * The workout that suits a ride best, for a rider who began the plan at `level` in the ride's zone. `weeks` are the
 * rides that were chosen before it; the last one is the ride's own week.
 */
export function chooseWorkout(
  ride: WantedRide,
  level: number,
  weeks: readonly (readonly ChosenRide[])[] = [],
): CatalogueWorkout {
  const isHard = ride.role === RideRole.Hard;
  const remembered = costsOfUse(ride, weeks);
  const isAlike = ({ role, zone }: PlanRide) => role === ride.role && zone === ride.zone;
  // This ride builds on the one a week before, if that lies at a lower step.
  const last = weeks.at(-2)?.find((each) => isAlike(each) && each.day === ride.day && each.step < ride.step)?.workout;
  const leastTss = last?.tss ?? 0;
  const latest = weeks.flat().findLast(isAlike)?.workout;
  const highest = latest ? HIGHEST_STEP + (latest.rungmark ?? 1) : Infinity;

  const costOf = (workout: CatalogueWorkout) => {
    const { id, duration, profileId, tss, type } = workout;
    const rungmark = workout.rungmark ?? 1;
    const gap = rungmark - (level + ride.step);
    return (
      (gap > 0 ? COSTS.tooHard * gap : -gap) +
      (isHard ? COSTS.outOfReach * Math.max(0, gap - 1, rungmark - highest) : COSTS.restless * restlessnessOf(id)) +
      costOfLength(ride, ride.minutes - duration / 60) +
      (ride.profiles.includes(profiles[(profileId ?? 0) - 1] ?? '') ? 0 : COSTS.otherProfile) +
      (remembered.get(identityOf(workout)) ?? 0) +
      COSTS.lessStress * Math.max(0, leastTss - tss) +
      (isHard ? COSTS.stepBack * Math.max(0, (last?.rungmark ?? 1) - rungmark) : 0) +
      (ride.isOutside && type !== WorkoutType.Outside ? COSTS.indoors : 0)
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
const stockLevelOf = ({ phase, volume }: Pick<CataloguePlan, 'phase' | 'volume'>) => PHASE_LEVELS[phase] + volume;

/**
 * The rides of each week with their workouts. Without `levelOf`, as they stand in the catalogue. `before` are the weeks
 * that the rider has behind them.
 */
export function workoutsOfPlan(
  plan: Pick<CataloguePlan, 'phase' | 'volume' | 'isPolarized'> & {
    readonly weeks: readonly { readonly isRecovery: boolean; readonly rides: readonly WantedRide[] }[];
  },
  levelOf: (zone: ProgressionId) => number = () => stockLevelOf(plan),
  before: readonly (readonly ChosenRide[])[] = [],
): ChosenRide[][] {
  const weeks: ChosenRide[][] = [];
  for (const { isRecovery, rides } of plan.weeks) {
    const week: ChosenRide[] = [];
    weeks.push(week);
    const all = [...before, ...weeks];
    for (const each of rides) {
      const staysCalm = each.role !== RideRole.Hard && (plan.isPolarized || isRecovery);
      const ride = { ...each, staysCalm };
      week.push({ ...ride, workout: chooseWorkout(ride, levelOf(ride.zone), all) });
    }
  }
  return weeks;
}

export const tssOf = (rides: readonly ChosenRide[]) => sumBy(rides, ({ workout }) => workout.tss);

export const tssOfSession = ({ intensityRating, duration }: PlanSession) =>
  estimateTss(intensityRating, moment.duration(duration, 'seconds'));
