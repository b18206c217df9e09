// Picks the workouts of a block at the rider's levels. The README states the rules.

import { ProgressionId } from '@app/core/enumerations';
import { clamp } from '@app/core/tools/numbers';
import { type PlanRide, RideRole } from '../../assets/plans/CataloguePlan';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { addDays, daysBetween } from '../calendar/days';
import { type ChosenRide, chooseWorkout, type WantedRide, workoutsOfPlan } from '../catalogue/planWorkouts';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import type { Block, Week } from './blocks';
import type { Basis } from './CustomPlan';
import type { PlanInput } from './planInput';

/** How fast the level rises from week to week, against the catalogue's pace, by experience. */
const PACE: Readonly<Record<number, number>> = { 1: 0.75, 2: 1, 3: 1.25 };
/** The levels that a rider is expected to have gained when a later block begins. */
const EXPECTED_GAIN = { aDay: 0.5 / 28, most: 2.5 };
const LONGEST_EASY_RIDE = 60;

const levelIn = ({ levels }: Basis, zone: ProgressionId) => levels[zone] ?? 1;

const ENDURANCE = { role: RideRole.Endurance, zone: ProgressionId.Endurance, profiles: [] };
const EASED = { ...ENDURANCE, step: -1, staysCalm: true };

/** A week of rides with their workouts. */
export interface RiddenWeek {
  readonly monday: string;
  readonly rides: readonly ChosenRide[];
}

/** What the rider wants of a day's ride. */
export interface RideWish {
  readonly preferredDuration?: number | null;
  readonly useOutsideAlternatives?: boolean;
}

/**
 * The rides of each week of a block. `before` are the weeks that lead up to it. Races and time off count for nothing, so
 * a change stays where it is.
 */
export function ridesOf(
  block: Block,
  input: PlanInput,
  basis: Basis,
  wishFor: (day: number) => RideWish,
  before: readonly RiddenWeek[],
): RiddenWeek[] {
  const since = basis.day > input.startDate ? basis.day : input.startDate;
  const gain = clamp(daysBetween(since, block.start) * EXPECTED_GAIN.aDay, 0, EXPECTED_GAIN.most);
  const trained = new Set(
    before.filter(({ monday }) => addDays(monday, 6) >= since).flatMap(({ rides }) => rides.map(({ zone }) => zone)),
  );
  const loads = block.weeks.filter(({ kind }) => kind === 'load');
  const firstStep = block.plan.weeks[0]!.rides[0]!.step;
  const stepIn = (week: Week | undefined) => week?.pattern.rides[0]?.step ?? firstStep;

  const fit = (ride: PlanRide, { kind }: Week): WantedRide => {
    // The next such ride after the levels were read lies one step above them, wherever in the block that is.
    const next = loads.find(({ monday }) => addDays(monday, ride.day) > basis.day) ?? loads.at(-1);
    const rise = (ride.step - stepIn(next) + firstStep) * PACE[input.experienceLevel]!;
    const isLight = kind === 'recovery' || kind === 'race';
    const step = (trained.has(ride.zone) ? gain : 0) + (isLight ? ride.step : rise);
    const { preferredDuration, useOutsideAlternatives: isOutside } = wishFor(ride.day);
    const isChosenLength = !!preferredDuration && kind === 'load';
    const minutes = isChosenLength ? preferredDuration : Math.min(preferredDuration || Infinity, ride.minutes);
    const isLongSpin = ride.role === RideRole.Easy && minutes > LONGEST_EASY_RIDE;
    return { ...ride, ...(isLongSpin && ENDURANCE), minutes, step, isOutside, isChosenLength };
  };
  const weeks = block.weeks.map((week) => ({
    ...week.pattern,
    rides: week.pattern.rides.map((ride) => fit(ride, week)),
  }));
  const chosen = workoutsOfPlan(
    { ...block.plan, weeks },
    (zone) => levelIn(basis, zone),
    before.map(({ rides }) => rides),
  );
  return block.weeks.map(({ monday }, position) => ({ monday, rides: chosen[position]! }));
}

/**
 * The rides of a week, with easier ones on the days that allow nothing hard or long. These are others than the rest of
 * the week's, and than those of the week before.
 */
export function eased(
  rides: readonly ChosenRide[],
  isEasy: (ride: ChosenRide) => boolean,
  basis: Basis,
  weekBefore: readonly ChosenRide[],
): readonly ChosenRide[] {
  const earlier = weekBefore.map((ride) => ({ ...ride, day: ride.day - 7 }));
  return rides.reduce((week, ride, position) => {
    const mustEase = ride.role !== RideRole.Easy && isEasy(ride);
    return mustEase ? week.with(position, easyRide(ride, basis, [...earlier, ...week.toSpliced(position, 1)])) : week;
  }, rides);
}

/** An hour of endurance at most, below the rider's level, and rather another one than `others`. */
export function easyRide(
  { day, minutes, isOutside }: Pick<WantedRide, 'day' | 'minutes' | 'isOutside'>,
  basis: Basis,
  others: readonly Pick<ChosenRide, 'day' | 'workout'>[],
): ChosenRide {
  const easy = { ...EASED, day, isOutside, minutes: Math.min(minutes, LONGEST_EASY_RIDE) };
  const week = others.map((other) => ({ ...easy, ...other }));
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
