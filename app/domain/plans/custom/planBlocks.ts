// Cuts the weeks of a plan into blocks, and dates and names them. All dates are stored days.

import { getStartOfWeek, parseDay, type StoredDay } from '@app/core/dates/StoredDay';
import { CustomPlanPhase } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlanPreview, PreviewPhase, PreviewWeek } from './PlanPreview';

export type PhaseType = 'recovery' | 'base' | 'build' | 'specialty';

export interface BlockDates {
  /** The Monday of the first week. */
  readonly from: StoredDay;
  /** The Monday of the last week. */
  readonly to: StoredDay;
  /** The Sunday of the last week. */
  readonly displayedToDate: StoredDay;
  /** In weeks. */
  readonly length: number;
}

type Weeks = readonly [PreviewWeek, ...PreviewWeek[]];

export interface PlanBlock {
  readonly weeks: Weeks;
  readonly dates: BlockDates;
  readonly title: string;
  readonly planName: string;
}

/** A phase that holds no week makes no block. */
export function getPlanBlocks({ Weeks, Phases }: Pick<PlanPreview, 'Weeks' | 'Phases'>): PlanBlock[] {
  const weeks = sortWeeks(Weeks);
  const blocks = Phases ? Phases.flatMap((phase) => blockOfPhase(phase, weeks)) : runsOfOnePhase(weeks).map(blockOfRun);
  const firstWeeks = blocks.map((block) => block.weeks[0]);
  return blocks.map((block, index) => ({ ...block, title: getBlockTitle(block.weeks[0], firstWeeks.slice(0, index)) }));
}

export function sortWeeks(weeks: readonly PreviewWeek[]): PreviewWeek[] {
  return weeks.toSorted((one, other) => mondayOf(one).diff(mondayOf(other)));
}

export function mondayOf({ WeekOf }: PreviewWeek): StoredDay {
  return getStartOfWeek(parseDay(WeekOf));
}

/** The dates of the whole weeks in which the two days lie, and of those between. */
export function getBlockDates(first: StoredDay, last: StoredDay): BlockDates {
  const [from, to] = [getStartOfWeek(first), getStartOfWeek(last)];
  return { from, to, displayedToDate: to.clone().add(6, 'days'), length: to.diff(from, 'weeks') + 1 };
}

export function getPhaseType(week: PreviewWeek): PhaseType {
  return week.IsRecoveryWeek ? 'recovery' : trainingPhaseOf(week);
}

const BASE_PHASES = [CustomPlanPhase.Base1, CustomPlanPhase.Base2, CustomPlanPhase.Base3];

function trainingPhaseOf({ Template: { Phase } }: PreviewWeek): PhaseType {
  if (BASE_PHASES.includes(Phase)) return 'base';
  return Phase === CustomPlanPhase.Build ? 'build' : 'specialty';
}

const PHASE_TEXTS: Record<PhaseType, () => string> = {
  recovery: () => tStr('Recovery Week'),
  base: () => tStr('Base Phase'),
  build: () => tStr('Build Phase'),
  specialty: () => tStr('Specialty Phase'),
};

export const getPhaseText = (phase: PhaseType): string => PHASE_TEXTS[phase]();

/** Numbers a block among those of its kind. Every block is represented by its first week. */
function getBlockTitle(week: PreviewWeek, earlier: readonly PreviewWeek[]): string {
  const isAlike = (other: PreviewWeek) =>
    week.IsRecoveryWeek ? other.IsRecoveryWeek : trainingPhaseOf(other) === trainingPhaseOf(week);
  return `${getPhaseText(getPhaseType(week))} ${earlier.filter(isAlike).length + 1}`;
}

function blockOfPhase(phase: PreviewPhase, weeks: readonly PreviewWeek[]): Omit<PlanBlock, 'title'>[] {
  const dates = getBlockDates(parseDay(phase.Start), parseDay(phase.End));
  const [first, ...rest] = weeks.filter((week) => mondayOf(week).isBetween(dates.from, dates.to, null, '[]'));
  return first ? [{ weeks: [first, ...rest], dates, planName: phase.PlanName }] : [];
}

function blockOfRun(weeks: Weeks): Omit<PlanBlock, 'title'> {
  return { weeks, dates: getBlockDates(mondayOf(weeks[0]), mondayOf(weeks.at(-1)!)), planName: weeks[0].PlanName };
}

function runsOfOnePhase(weeks: readonly PreviewWeek[]): Weeks[] {
  const runs: [PreviewWeek, ...PreviewWeek[]][] = [];
  for (const week of weeks) {
    const run = runs.at(-1);
    if (run?.[0].Template.Phase === week.Template.Phase) run.push(week);
    else runs.push([week]);
  }
  return runs;
}
