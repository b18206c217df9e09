// Works out every session of a plan. The README states the rules.

import { ActivityType, FtpEvaluationMode, OpenType, type WeekDay } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { type PlanSession, RideRole } from '../../assets/plans/CataloguePlan';
import { addDays, daysBetween, mondayOf } from '../calendar/days';
import type { ChosenRide } from '../catalogue/planWorkouts';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { type Block, blocksOf, usualBlocksOf, type Week } from './blocks';
import type { Basis, CustomPlan } from './CustomPlan';
import { type DayRules, dayRulesOf } from './dayRules';
import type { PlanInput, TrainingDays } from './planInput';
import { eased, openerFor, type RiddenWeek, ridesOf } from './rides';

export const DAYS_BETWEEN_TESTS = 28;
const LAST_TEST_BEFORE_RACE = 28;

interface Placed {
  /** Names the session within its plan, on whichever day it lies. */
  readonly key: string;
  readonly date: string;
  /** The weekday on which the catalogue has it. An opener has none. */
  readonly day: WeekDay | null;
  readonly week: Week;
  /** It has no place on its own day. The rider may have moved or kept it. */
  readonly isDropped: boolean;
}

export interface Ride extends Placed {
  readonly workout: CatalogueWorkout;
  /** The time that the day has. */
  readonly minutes: number;
  readonly isHard: boolean;
  readonly wantsOutside: boolean;
  readonly openType: OpenType;
}

export interface RunOrSwim extends Placed {
  readonly session: PlanSession;
}

export type Session = Ride | RunOrSwim;

export interface Draft {
  readonly blocks: readonly Block[];
  readonly weeks: readonly Week[];
  /** In the order of their days. */
  readonly sessions: readonly Session[];
  readonly dropped: readonly Session[];
}

export const isRide = (session: Session): session is Ride => 'workout' in session;

export const sessionKey = (monday: string, day: number, type: ActivityType) => `${monday} ${day} ${type}`;

export function draftPlan({ input, basis }: Pick<CustomPlan, 'input' | 'basis'>): Draft {
  const blocks = blocksOf(input);
  const weeks = blocks.flatMap((block) => block.weeks);
  const rules = dayRulesOf(input, basis);
  const all = [
    ...ridesOfBlocks(blocks, input, basis).flatMap(({ block, rides }) => sessionsOf(block, rides, basis, rules)),
    ...blocks.flatMap((block) => openersOf(block, rules)),
  ].toSorted((a, b) => a.date.localeCompare(b.date));
  const sessions = all.filter(({ isDropped }) => !isDropped);
  const isTesting = input.ftpEvaluationMode === FtpEvaluationMode.Testing;
  return {
    blocks,
    weeks,
    sessions: isTesting ? withTests(sessions, weeks, input) : sessions,
    dropped: all.filter(({ isDropped }) => isDropped),
  };
}

/**
 * Where and how the rider wants each activity of the catalogue's week. One that the rider's week does not name, because
 * it was arranged at another volume, keeps its day; if that is taken, it gets the day that was given up for it.
 */
function wishesOf(trainingDays: TrainingDays) {
  const wishes = (trainingDays ?? []).flatMap((entries, weekday) => entries.map((entry) => ({ ...entry, weekday })));
  return (day: number, type: number) => {
    const ofType = wishes.filter(({ activityType }) => activityType === type);
    const wish = ofType.find((each) => each.day === day);
    if (wish) return wish;
    let weekday = day;
    for (const _ of ofType) weekday = ofType.find((each) => each.weekday === weekday)?.day ?? weekday;
    return { weekday, useOutsideAlternatives: false, preferredDuration: null, openType: OpenType.None };
  };
}

interface RiddenBlock {
  readonly block: Block;
  readonly rides: readonly RiddenWeek[];
}

/**
 * The workouts of a block depend on those before it. Where the rider has changed single blocks, the later ones still
 * look back on the plan without these changes, so that a change of one block does not affect others.
 */
function ridesOfBlocks(blocks: readonly Block[], input: PlanInput, basis: Basis): RiddenBlock[] {
  const { volumeChanges, trainingDayChanges, planChanges, riddenVolumes, defaultVolume } = input;
  const isChanged =
    [volumeChanges, trainingDayChanges, planChanges].some(({ length }) => length > 0) ||
    riddenVolumes?.some((volume) => volume < defaultVolume);
  const usual = isChanged ? addRides(usualBlocksOf(input), input, basis).flatMap(({ rides }) => rides) : undefined;
  return addRides(blocks, input, basis, usual);
}

function addRides(blocks: readonly Block[], input: PlanInput, basis: Basis, past?: readonly RiddenWeek[]) {
  const ridden: RiddenBlock[] = [];
  for (const block of blocks) {
    const before = (past ?? ridden.flatMap(({ rides }) => rides)).filter(({ monday }) => monday < block.start);
    const wishFor = wishesOf(block.trainingDays);
    ridden.push({ block, rides: ridesOf(block, input, basis, (day) => wishFor(day, ActivityType.Cycling), before) });
  }
  return ridden;
}

function sessionsOf(block: Block, rides: readonly RiddenWeek[], basis: Basis, rules: DayRules): Session[] {
  const wishFor = wishesOf(block.trainingDays);
  const lightSessions = block.plan.weeks.find(({ isRecovery }) => isRecovery)?.sessions ?? [];

  let chosen: readonly ChosenRide[] = [];
  return block.weeks.flatMap((week, position) => {
    const place = (day: WeekDay, type: ActivityType): Placed => {
      const date = addDays(week.monday, wishFor(day, type).weekday);
      return { key: sessionKey(week.monday, day, type), date, day, week, isDropped: rules.isFree(date) };
    };
    const isEasy = ({ day }: ChosenRide) => rules.isEasy(place(day, ActivityType.Cycling).date);
    chosen = eased(rides[position]!.rides, isEasy, basis, chosen);
    const placedRides = chosen.map((ride): Ride => {
      const { workout, minutes, role, day, isOutside: wantsOutside = false } = ride;
      const placed = place(day, ActivityType.Cycling);
      const { openType } = wishFor(day, ActivityType.Cycling);
      // Riders in a group do not hold back, so a day that must stay easy gets a workout instead of an open ride.
      const open = isEasy(ride) || week.kind === 'race' ? OpenType.None : openType;
      return { ...placed, workout, minutes, isHard: role === RideRole.Hard, wantsOutside, openType: open };
    });
    const others = week.pattern.sessions.map((session): RunOrSwim => {
      const placed = place(session.day, session.activityType);
      const isSame = (light: PlanSession) => light.day === session.day && light.activityType === session.activityType;
      // What a light week leaves out is left out on an easy day too.
      const fitting = rules.isEasy(placed.date) ? lightSessions.find(isSame) : session;
      return { ...placed, session: fitting ?? session, isDropped: placed.isDropped || !fitting };
    });
    return [...placedRides, ...others];
  });
}

function openersOf(block: Block, { openerDays, isOpen }: DayRules): Ride[] {
  return openerDays.flatMap((date) => {
    const week = block.weeks.find(({ monday }) => monday === mondayOf(date));
    if (!week) return [];
    const workout = openerFor(block);
    const how = { minutes: workout.duration / 60, isHard: false, wantsOutside: false, openType: OpenType.None };
    return { key: `${date} opener`, date, day: null, week, isDropped: !isOpen(date), workout, ...how };
  });
}

/** No test may take the strength for an A race. */
export const mayTestOn = (day: string, aRaces: readonly { readonly date: string }[]): boolean =>
  !aRaces.some(({ date }) => date >= day && daysBetween(day, date) < LAST_TEST_BEFORE_RACE);

/** A ramp test replaces the first hard workout of the plan, and the first after a recovery week. */
function withTests(sessions: readonly Session[], weeks: readonly Week[], input: PlanInput): Session[] {
  const tests = new Set<Session>();
  let due = '';
  weeks.forEach(({ monday, kind }, position) => {
    if (kind !== 'load' || weeks[position - 1]?.kind === 'load' || monday < due) return;
    due = addDays(monday, DAYS_BETWEEN_TESTS);
    const first = sessions.find(
      (each) => each.date >= monday && isRide(each) && each.isHard && each.openType === OpenType.None,
    );
    if (first && mayTestOn(first.date, input.aEvents)) tests.add(first);
  });
  const workout = workoutCatalogue().workouts.get(RAMP_TEST_ID)!;
  return sessions.map((session) => (tests.has(session) ? { ...session, workout } : session));
}
