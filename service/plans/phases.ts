// Lays out the phases of a plan, backwards from its A races. The README states the rules.

import { CustomPlanDiscipline, CustomPlanExperienceLevel, CustomPlanPhase } from '@app/core/enumerations';
import { groupify } from '@app/core/tools/collections';
import { addDays, daysBetween, mondayOf } from '../calendar/days';
import type { EventDate, PlanInput } from './planInput';

const { Base1, Base2, Base3, Build, Specialty } = CustomPlanPhase;
const BASE_PARTS = [Base1, Base2, Base3];
const DEFAULT_WEEKS = 28;
const SHORTEST_PHASE = 3;
const LONG_SPECIALTY_FROM = 24;
const SECOND_BUILD_FROM = 32;

/** A race fewer than this many days after Monday needs the week before it as its race week. */
const EARLY_IN_THE_WEEK = 3;

/** The weeks before the specialty phase that a rider needs to get a long build phase, by experience. */
const LONG_BUILD_FROM = { 1: 16, 2: 14, 3: 12 };

/** The lengths in weeks that suit a rhythm of work and recovery. */
export interface Rhythm {
  readonly cycle: number;
  readonly shortPhase: number;
  readonly longPhase: number;
}

export const FOUR_WEEKS: Rhythm = { cycle: 4, shortPhase: 4, longPhase: 8 };
export const THREE_WEEKS: Rhythm = { cycle: 3, shortPhase: 6, longPhase: 9 };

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

  const prepare = (until: string, goal: CustomPlanDiscipline, ending: readonly WeekKind[]) => {
    const experience = phases.length > 0 ? CustomPlanExperienceLevel.High : input.experienceLevel;
    for (const [phase, weeks] of divide(countWeeks(start, until), ending.length, experience, rhythm)) {
      phases.push({ start, phase, goal, rhythm, kinds: kindsOf(weeks, rhythm, phase === Specialty ? ending : []) });
      start = addDays(start, 7 * weeks);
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

/** Masters never load for four weeks in a row. The phase keeps its length, so the masters switch moves no block. */
export function withMastersRest(phase: Phase): Phase {
  const isThirdOfFour = (position: number) => [-2, -1, 0, 1].every((away) => phase.kinds[position + away] === 'load');
  return { ...phase, kinds: phase.kinds.map((kind, position) => (isThirdOfFour(position) ? 'recovery' : kind)) };
}

/** The phases of `before` until a Monday, and those of `after` from it on. */
export function splice(before: readonly Phase[], monday: string, after: readonly Phase[]): Phase[] {
  const weeksBefore = ({ start }: Phase) => Math.max(0, daysBetween(start, monday) / 7);
  const kept = before.map((phase) => ({ ...phase, kinds: phase.kinds.slice(0, weeksBefore(phase)) }));
  const [cut, ...rest] = after.filter((phase) => phase.kinds.length > weeksBefore(phase));
  const phases = kept.filter(({ kinds }) => kinds.length > 0);
  if (!cut) return phases;

  // The cut phase begins its rhythm anew. What is too short for that goes to the next phase.
  const left = cut.kinds.slice(weeksBefore(cut));
  const next = left.length < SHORTEST_PHASE && cut.phase !== Specialty ? rest.shift() : undefined;
  const kinds = [...left, ...(next?.kinds ?? [])];
  const taper = kinds.findIndex((kind) => kind === 'taper' || kind === 'race');
  const ending = taper < 0 ? [] : kinds.slice(taper);
  return [...phases, { ...(next ?? cut), start: monday, kinds: kindsOf(kinds.length, cut.rhythm, ending) }, ...rest];
}

type Share = readonly [phase: CustomPlanPhase, weeks: number];

function divide(weeks: number, ending: number, experience: CustomPlanExperienceLevel, rhythm: Rhythm): Share[] {
  const usual = weeks >= LONG_SPECIALTY_FROM ? rhythm.longPhase : rhythm.shortPhase;
  const specialty = usual + Math.max(0, ending - 2);
  if (weeks - specialty < SHORTEST_PHASE) return [[Specialty, weeks]];
  return [...divideGroundwork(weeks - specialty, experience, rhythm), [Specialty, specialty]];
}

function divideGroundwork(weeks: number, experience: CustomPlanExperienceLevel, rhythm: Rhythm): Share[] {
  const { cycle, shortPhase, longPhase } = rhythm;
  if (weeks >= SECOND_BUILD_FROM) {
    const earlier = divideGroundwork(weeks - 2 * cycle - longPhase, experience, rhythm);
    return [...earlier, [Base2, cycle], [Base3, cycle], [Build, longPhase]];
  }
  const wanted = weeks >= LONG_BUILD_FROM[experience] ? longPhase : shortPhase;
  const hasRoom = weeks - wanted >= SHORTEST_PHASE;
  if (!hasRoom) return [[experience === CustomPlanExperienceLevel.Low ? Base1 : Build, weeks]];

  const blocks = cyclesOf(weeks - wanted, rhythm);
  const skipped = Math.min(BASE_PARTS.length - blocks.length, experience - 1);
  const partAt = (position: number) =>
    BASE_PARTS[skipped >= 0 ? skipped + position : Math.floor((position * BASE_PARTS.length) / blocks.length)]!;
  return [...blocks.map((length, position): Share => [partAt(position), length]), [Build, wanted]];
}

/** Lengths near the rhythm's that add up to `weeks`, the shorter first. */
function cyclesOf(weeks: number, rhythm: Rhythm): number[] {
  const { cycle } = FOUR_WEEKS;
  // Four weeks are one cycle and not two, because nobody needs a recovery week after a single loading week.
  const count =
    rhythm === THREE_WEEKS
      ? Math.max(Math.floor(weeks / rhythm.cycle), Math.ceil(weeks / cycle))
      : Math.max(1, Math.round(weeks / cycle));
  return Array.from({ length: count }, (_, position) => Math.floor((weeks + position) / count));
}

/** Each cycle ends with a recovery week, but the last one with `ending` where there is one. */
function kindsOf(weeks: number, rhythm: Rhythm, ending: readonly WeekKind[]): WeekKind[] {
  const kinds = cyclesOf(weeks, rhythm).flatMap((length): WeekKind[] =>
    length > 1 ? [...repeat<WeekKind>('load', length - 1), 'recovery'] : ['load'],
  );
  return [...kinds.slice(0, Math.max(0, weeks - ending.length)), ...ending].slice(-weeks);
}

const repeat = <Value>(value: Value, times: number) => Array.from({ length: times }, () => value);
