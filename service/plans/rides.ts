// Picks the workouts of a block at the rider's levels. The README states the rules.

import { ProgressionId } from '@app/core/enumerations';
import { clamp } from '@app/core/tools/numbers';
import { type PlanRide, RideRole } from '../../assets/plans/CataloguePlan';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { addDays, daysBetween } from '../calendar/days';
import { type ChosenRide, chooseWorkout, workoutsOfPlan } from '../catalogue/planWorkouts';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import type { Block, Week } from './blocks';
import type { Basis } from './CustomPlan';
import type { PlanInput } from './planInput';

/** How fast the level rises from week to week, against the catalogue's pace, by experience. */
const PACE: Readonly<Record<number, number>> = { 1: 0.75, 2: 1, 3: 1.25 };
/** The levels that a rider is expected to have gained when a later block begins. */
const EXPECTED_GAIN = { aDay: 0.5 / 28, most: 2.5 };
const LONGEST_EASY_RIDE = 60;
const OUTSIDE_TOLERANCE = { above: 1, below: 2, seconds: 30 * 60 };

const levelIn = ({ levels }: Basis, zone: ProgressionId) => levels[zone] ?? 1;

const ENDURANCE = { role: RideRole.Endurance, zone: ProgressionId.Endurance, profiles: [] };

/** The rides of each week. They depend on no other block, nor on races or time off, so a change stays where it is. */
export function ridesOf(block: Block, input: PlanInput, basis: Basis, minutesOn: (day: number) => number | null) {
  const since = basis.day > input.startDate ? basis.day : input.startDate;
  const gain = clamp(daysBetween(since, block.start) * EXPECTED_GAIN.aDay, 0, EXPECTED_GAIN.most);
  const loads = block.weeks.filter(({ kind }) => kind === 'load');
  const firstStep = block.plan.weeks[0]!.rides[0]!.step;
  const stepIn = (week: Week | undefined) => week?.pattern.rides[0]?.step ?? firstStep;

  const fit = (ride: PlanRide, { kind }: Week): PlanRide => {
    // The next such ride after the levels were read lies one step above them, wherever in the block that is.
    const next = loads.find(({ monday }) => addDays(monday, ride.day) > basis.day) ?? loads.at(-1);
    const rise = (ride.step - stepIn(next) + firstStep) * PACE[input.experienceLevel]!;
    const step = gain + (kind === 'recovery' || kind === 'race' ? ride.step : rise);
    const wanted = minutesOn(ride.day) ?? ride.minutes;
    const minutes = kind === 'load' ? wanted : Math.min(wanted, ride.minutes);
    const isLongSpin = ride.role === RideRole.Easy && minutes > LONGEST_EASY_RIDE;
    return { ...ride, ...(isLongSpin && ENDURANCE), minutes, step };
  };
  const weeks = block.weeks.map((week) => ({
    ...week.pattern,
    rides: week.pattern.rides.map((ride) => fit(ride, week)),
  }));
  return workoutsOfPlan({ ...block.plan, weeks }, (zone) => levelIn(basis, zone));
}

/** The rides of a week, with easier ones on the days that allow nothing hard or long. */
export function eased(rides: readonly ChosenRide[], isEasy: (ride: ChosenRide) => boolean, basis: Basis): ChosenRide[] {
  return rides.reduce<ChosenRide[]>((week, ride) => {
    const mustEase = ride.role !== RideRole.Easy && isEasy(ride);
    return [...week, mustEase ? easyRide(ride, basis, week) : ride];
  }, []);
}

/** An hour of endurance at most, below the rider's level, and another one than those in `week`. */
export function easyRide(
  { day, minutes }: Pick<PlanRide, 'day' | 'minutes'>,
  basis: Basis,
  week: readonly ChosenRide[] = [],
): ChosenRide {
  const easy = { ...ENDURANCE, day, minutes: Math.min(minutes, LONGEST_EASY_RIDE), step: -1 };
  return { ...easy, workout: chooseWorkout(easy, levelIn(basis, easy.zone), [[], week]) };
}

const ofType = (wanted: number) =>
  workoutCatalogue()
    .workouts.all()
    .filter(({ type }) => type === wanted);

/** A rider who trains more gets a harder opener. */
export function openerFor({ plan }: Block): CatalogueWorkout {
  const openers = ofType(WorkoutType.Openers).toSorted((a, b) => a.tss - b.tss || a.duration - b.duration);
  return openers[plan.volume] ?? openers.at(-1)!;
}

/** The workout's own outside version, or else one of its zone that is nearly as hard and as long. */
export function outsideVersionOf(inside: CatalogueWorkout): CatalogueWorkout | undefined {
  const { above, below, seconds } = OUTSIDE_TOLERANCE;
  const gap = ({ rungmark }: CatalogueWorkout) => (rungmark ?? 1) - (inside.rungmark ?? 1);
  return (
    workoutCatalogue().workouts.get(inside.outsideEquivalentId ?? 0) ??
    ofType(WorkoutType.Outside)
      .filter((each) => each.progressionId === inside.progressionId && gap(each) <= above && gap(each) >= -below)
      .filter(({ duration }) => Math.abs(duration - inside.duration) <= seconds)
      .toSorted((a, b) => Math.abs(gap(a)) - Math.abs(gap(b)))[0]
  );
}
