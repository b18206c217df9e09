// Lays out the phases of a plan, backwards from its A races. The README states the rules.

import { CustomPlanDiscipline, CustomPlanExperienceLevel, CustomPlanPhase } from '@app/core/enumerations';
import { groupify } from '@app/core/tools/collections';
import { sum } from '@app/core/tools/numbers';
import { addDays, daysBetween, mondayOf } from '../calendar/days';
import type { EventDate, PlanInput } from './planInput';

const { Base1, Base2, Base3, Build, Specialty } = CustomPlanPhase;
const BASE_PARTS = [Base1, Base2, Base3];
const DEFAULT_WEEKS = 28;
/** Nobody needs a recovery week after a single loading week. */
const SHORTEST_CYCLE = 3;
const LONGEST_CYCLE = 4;
/** In weeks until the taper. */
const LONG_SPECIALTY_FROM = 23;
const SECOND_BUILD_FROM = 32;

/** A race fewer than this many days after Monday needs the week before it as its race week. */
const EARLY_IN_THE_WEEK = 3;

/** The weeks before the specialty phase that a rider needs to get a long build phase, by experience. */
const LONG_BUILD_FROM = { 1: 16, 2: 14, 3: 12 };

/** A cycle is some loading weeks and a recovery week. */
export interface Rhythm {
  /** The usual weeks of a cycle. */
  readonly cycle: number;
  /** The cycles of these phases, in a short season and in a long one. */
  readonly build: readonly [number, number];
  readonly specialty: readonly [number, number];
}

export const FOUR_WEEKS: Rhythm = { cycle: 4, build: [1, 2], specialty: [1, 2] };
export const THREE_WEEKS: Rhythm = { cycle: 3, build: [2, 3], specialty: [2, 2] };

export type WeekKind = 'load' | 'recovery' | 'taper' | 'race';

export interface Phase {
  /** Its first Monday. */
  readonly start: string;
  readonly phase: CustomPlanPhase;
  /** The discipline for which it prepares. */
  readonly goal: CustomPlanDiscipline;
  readonly rhythm: Rhythm;
  readonly kinds: readonly WeekKind[];
}

/** A race of one day or several. */
export interface Race {
  readonly first: string;
  readonly last: string;
  readonly discipline: CustomPlanDiscipline;
}

export function racesOf(events: readonly EventDate[]): Race[] {
  return [...groupify(events, ({ id, stageEventId }) => stageEventId ?? id).values()]
    .map((stages) => {
      const days = stages.map(({ date }) => date).toSorted();
      return { first: days[0]!, last: days.at(-1)!, discipline: stages[0]!.discipline };
    })
    .toSorted((a, b) => a.first.localeCompare(b.first));
}

/** From the week of one day to the week of another, both included. */
export const countWeeks = (from: string, to: string) => daysBetween(mondayOf(from), mondayOf(to)) / 7 + 1;

const goalsOf = ({ aEvents, startDate }: PlanInput) => racesOf(aEvents).filter(({ last }) => last >= startDate);

/** The Monday of the plan's last week. */
export function lastWeekOf(input: PlanInput): string {
  const ends = [...goalsOf(input).map(({ last }) => last), input.noGoalEvents?.end ?? []].flat();
  if (ends.length === 0) return addDays(mondayOf(input.startDate), 7 * (DEFAULT_WEEKS - 1));
  return mondayOf([input.startDate, ...ends].toSorted().at(-1)!);
}

/** Every week of the plan lies in exactly one of the phases. */
export function layPhases(input: PlanInput, rhythm: Rhythm): Phase[] {
  const phases: Phase[] = [];
  const goals = goalsOf(input);
  const lastWeek = lastWeekOf(input);
  let start = mondayOf(input.startDate);

  const prepare = (until: string, goal: CustomPlanDiscipline, usualEnding: readonly WeekKind[]) => {
    const experience = phases.length > 0 ? CustomPlanExperienceLevel.High : input.experienceLevel;
    const weeks = countWeeks(start, until);
    const ending = usualEnding.slice(-weeks);
    const lastFree = addDays(mondayOf(until), -7 * ending.length);
    const ridden = (input.recoveryWeeks ?? []).filter((monday) => monday >= start && monday <= lastFree);
    const starts = [start, ...ridden.map((monday) => addDays(monday, 7))];
    const before = ridden.map((monday, position) => countWeeks(starts[position]!, monday));
    const cycles = [...before, ...cyclesOf(countWeeks(starts.at(-1)!, until), rhythm, ending)];
    for (const [phase, ownCycles] of divide(cycles, experience, rhythm)) {
      const kinds = kindsOf(ownCycles, phase === Specialty ? ending : []);
      phases.push({ start, phase, goal, rhythm, kinds });
      start = addDays(start, 7 * kinds.length);
    }
  };

  for (const race of goals) {
    if (race.last < start) continue;
    const raceWeeks = countWeeks(addDays(race.first, -EARLY_IN_THE_WEEK), race.last);
    prepare(race.last, race.discipline, ['taper', ...repeat<WeekKind>('race', raceWeeks)]);
    const racesAgain = goals.some(({ first, last }) => last >= start && first < addDays(start, 7));
    if (start > lastWeek || racesAgain) continue;
    const specialty = phases.pop()!;
    phases.push({ ...specialty, kinds: [...specialty.kinds, 'recovery'] });
    start = addDays(start, 7);
  }
  if (start <= lastWeek) prepare(lastWeek, input.discipline, []);
  return phases;
}

/**
 * The phases of `before` until a Monday, and those of `after` from it on. The phase that is cut begins its rhythm anew,
 * and weeks that make no whole cycle go to the next one.
 */
export function splice(before: readonly Phase[], monday: string, after: readonly Phase[]): Phase[] {
  const weeksBefore = ({ start }: Phase) => Math.max(0, daysBetween(start, monday) / 7);
  const phases = before.map((phase): Phase => ({ ...phase, kinds: phase.kinds.slice(0, weeksBefore(phase)) }));
  let start = monday;
  let spare = 0;
  for (const phase of after) {
    const left = phase.kinds.slice(weeksBefore(phase));
    const weeks = spare + left.length;
    const taken = phase.phase === Specialty ? weeks : wholeCyclesIn(weeks);
    const taper = left.findIndex((kind) => kind === 'taper' || kind === 'race');
    const ending = taper < 0 ? [] : left.slice(taper);
    const kinds = taken === phase.kinds.length ? phase.kinds : kindsOf(cyclesOf(taken, phase.rhythm, ending), ending);
    phases.push({ ...phase, start, kinds });
    start = addDays(start, 7 * taken);
    spare = weeks - taken;
  }
  return phases.filter(({ kinds }) => kinds.length > 0);
}

type Cycles = readonly number[];
type Share = readonly [phase: CustomPlanPhase, cycles: Cycles];

function divide(cycles: Cycles, experience: CustomPlanExperienceLevel, rhythm: Rhythm): Share[] {
  const weeks = sum(cycles);
  if (weeks < 2 * SHORTEST_CYCLE) return [[Specialty, cycles]];
  const usual = rhythm.specialty[weeks >= LONG_SPECIALTY_FROM ? 1 : 0];
  const specialty = Math.min(usual, Math.floor(cycles.length / 2));
  const groundwork = cycles.slice(0, -specialty);
  return [...divideGroundwork(groundwork, experience, rhythm), [Specialty, cycles.slice(-specialty)]];
}

function divideGroundwork(cycles: Cycles, experience: CustomPlanExperienceLevel, rhythm: Rhythm): Share[] {
  const weeks = sum(cycles);
  const isLong = weeks >= LONG_BUILD_FROM[experience];
  const wanted = rhythm.build[isLong ? 1 : 0];
  const [blocks, build] = [cycles.slice(0, -wanted), cycles.slice(-wanted)];
  if (weeks >= SECOND_BUILD_FROM) {
    const [base2, base3] = [blocks.slice(-2, -1), blocks.slice(-1)];
    const earlier = divideGroundwork(blocks.slice(0, -2), experience, rhythm);
    return [...earlier, [Base2, base2], [Base3, base3], [Build, build]];
  }
  const hasRoom = weeks >= wanted * rhythm.cycle + SHORTEST_CYCLE;
  if (!hasRoom) return [[experience === CustomPlanExperienceLevel.Low ? Base1 : Build, cycles]];

  const skipped = Math.min(BASE_PARTS.length - blocks.length, experience - 1);
  const partAt = (position: number) =>
    BASE_PARTS[skipped >= 0 ? skipped + position : Math.floor((position * BASE_PARTS.length) / blocks.length)]!;
  return [...blocks.map((length, position): Share => [partAt(position), [length]]), [Build, build]];
}

/** The taper is the last cycle's easy week. The longer cycles come first. */
function cyclesOf(weeks: number, { cycle }: Rhythm, ending: readonly WeekKind[]): Cycles {
  const toDivide = weeks - Math.max(0, ending.length - 1);
  const count = Math.max(Math.floor(toDivide / cycle), Math.ceil(toDivide / LONGEST_CYCLE));
  return Array.from({ length: count }, (_, position) => Math.ceil((toDivide - position) / count));
}

/** Five weeks make one long cycle and a spare week. */
function wholeCyclesIn(weeks: number): number {
  if (weeks < SHORTEST_CYCLE) return 0;
  return weeks < 2 * SHORTEST_CYCLE ? Math.min(weeks, LONGEST_CYCLE) : weeks;
}

function kindsOf(cycles: Cycles, ending: readonly WeekKind[]): readonly WeekKind[] {
  const kinds = cycles.flatMap((length): WeekKind[] =>
    length < SHORTEST_CYCLE ? repeat('load', length) : [...repeat<WeekKind>('load', length - 1), 'recovery'],
  );
  return ending.length > 0 ? [...kinds.slice(0, -1), ...ending] : kinds;
}

const repeat = <Value>(value: Value, times: number) => Array.from({ length: times }, () => value);
