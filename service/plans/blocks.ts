// Fills the phases of a plan with plans of the catalogue.

import {
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanPhase,
  CustomPlanVolume,
} from '@app/core/enumerations';
import { planById, planFor, planOptionsOf } from '../../assets/plans/catalogue';
import type { CataloguePlan, CatalogueWeek } from '../../assets/plans/CataloguePlan';
import { shortestSession, withEasierThursday } from '../../assets/plans/shapeWeeks';
import { addDays, mondayOf } from '../calendar/days';
import { refuse } from '../server/input';
import { found } from '../server/Resource';
import { growInto } from './growInto';
import {
  countWeeks,
  FOUR_WEEKS,
  lastWeekOf,
  layPhases,
  type Phase,
  splice,
  THREE_WEEKS,
  type WeekKind,
} from './phases';
import type { DatedChange, PlanInput, TrainingDays } from './planInput';

const VOLUMES = [CustomPlanVolume.Low, CustomPlanVolume.Mid, CustomPlanVolume.High];
const BASE = [CustomPlanPhase.Base1, CustomPlanPhase.Base2, CustomPlanPhase.Base3];
const ANY_BLOCK = { phase: CustomPlanPhase.Build, volume: CustomPlanVolume.Low, isMasters: false };
const LONGEST_PLAN_IN_WEEKS = 5 * 53;
const TAPER_SHARE = 0.7;
const TAPER_TIPS = 'The taper begins. The hard days stay, but shorter: stop while you could still do more.';
const REPEATED_TIPS = 'The same again, and it should feel easier this time. That is how you notice progress.';
const AFTER_RACE_TIPS = 'The race is done. Sleep, eat, and ride only as much as you feel like.';
/** A plan for riders without a race. */
const CLUB_RIDER = planById(1510)!;

export interface Week {
  readonly monday: string;
  readonly kind: WeekKind;
  readonly volume: CustomPlanVolume;
  /** What the catalogue asks for in such a week. */
  readonly pattern: CatalogueWeek;
}

export interface Block {
  /** Its first Monday. */
  readonly start: string;
  /** Its last Sunday. */
  readonly end: string;
  readonly plan: CataloguePlan;
  readonly trainingDays: TrainingDays;
  readonly weeks: readonly Week[];
}

interface PlannedPhase extends Phase {
  readonly isMasters: boolean;
}

/**
 * The blocks follow from the input alone, so a preview and the saved plan agree on any day. Every plan is first laid out
 * here, and each week takes time, so a plan that would hold up the whole web service is refused here.
 */
export function blocksOf(input: PlanInput): Block[] {
  if (countWeeks(input.startDate, lastWeekOf(input)) > LONGEST_PLAN_IN_WEEKS) {
    refuse('The plan', 'at most five years long');
  }
  if (input.adHocPlanId !== null) return [adHocBlock(input, found(planById(input.adHocPlanId), 'plan'))];
  return fill(input, {
    volumeOf: ({ start, kinds }) => changeOf(input.volumeChanges, start, kinds.length) ?? input.defaultVolume,
    planAt: (phase, volume) => choosePlan(input, phase, volume),
    daysOf: ({ start, kinds }) => changeOf(input.trainingDayChanges, start, kinds.length) ?? input.defaultTrainingDays,
  });
}

/** The blocks as they are without the rider's changes of single ones. */
export function usualBlocksOf(input: PlanInput): Block[] {
  if (input.adHocPlanId !== null) return blocksOf(input);
  return fill(
    { ...input, riddenVolumes: null },
    { volumeOf: () => input.defaultVolume, planAt: usualPlan, daysOf: () => input.defaultTrainingDays },
  );
}

type PlanAt = (phase: PlannedPhase, volume: CustomPlanVolume) => CataloguePlan;

interface Wishes {
  readonly volumeOf: (phase: PlannedPhase) => CustomPlanVolume;
  readonly planAt: PlanAt;
  readonly daysOf: (phase: PlannedPhase) => TrainingDays;
}

function fill(input: PlanInput, { volumeOf, planAt, daysOf }: Wishes): Block[] {
  /**
   * By volume, the weeks so far for a rider who has trained no more than that. A block looks back on those of its own
   * volume, so that raising that of an earlier one does not affect it.
   */
  let before: readonly (readonly Week[])[] = VOLUMES.map(() => []);
  return phasesOf(input).map((phase, position) => {
    const ownVolume = Math.min(volumeOf(phase), CustomPlanVolume.High);
    const volumes = weeklyVolumes(phase, ownVolume, input.riddenVolumes?.slice(before[0]!.length));
    /** By volume, the weeks of this phase if none has more than that. */
    const weeksByVolume = (plans: readonly CataloguePlan[]) => {
      const weeksAt = plans.map((plan) => weeksOf(phase, suited(input, plan), position === 0));
      return VOLUMES.reduce<readonly Week[][]>((lighter, most) => {
        const weeks = volumes.map((volume, week) => weeksAt[Math.min(volume, most)]![week]!);
        return [...lighter, growInto(weeks, before[most]!, lighter.at(-1))];
      }, []);
    };
    const usualPlans = VOLUMES.map((volume) => usualPlan(phase, volume));
    const plans = VOLUMES.map((volume) => planAt(phase, volume));
    const usual = weeksByVolume(usualPlans);
    // To lay a phase out takes time, and few riders choose another plan.
    const chosen = plans.every((plan, volume) => plan === usualPlans[volume]) ? usual : weeksByVolume(plans);
    const weeks = volumes.map((volume, week) => chosen[volume]![week]!);
    before = before.map((earlier, volume) => [...earlier, ...usual[volume]!]);
    const lacksRace =
      phase.phase === CustomPlanPhase.Specialty && !input.aEvents.some(({ date }) => date >= phase.start);
    return toBlock(plans[ownVolume]!, daysOf(phase), lacksRace ? withTipsOf(CLUB_RIDER, weeks) : weeks);
  });
}

/**
 * Weeks that the rider has ridden at a lower volume stay so, and the coming ones grow from there. A light week goes with
 * the loading week before it.
 */
function weeklyVolumes({ kinds }: Phase, ownVolume: CustomPlanVolume, ridden: readonly CustomPlanVolume[] = []) {
  return kinds.reduce<CustomPlanVolume[]>((volumes, kind, week) => {
    const volume = Math.min(ridden[week] ?? ownVolume, ownVolume);
    return [...volumes, kind === 'load' ? volume : (volumes.at(-1) ?? volume)];
  }, []);
}

/**
 * The last change that covers the middle week of the block. So a change stays with its block when another start or race
 * moves that by a week or two. Devices go by the same rule.
 */
export function changeOf<Value>(
  changes: readonly DatedChange<Value>[],
  firstMonday: string,
  weeks: number,
): Value | undefined {
  const middle = addDays(firstMonday, 7 * Math.floor(weeks / 2));
  return changes.findLast(({ start, end }) => mondayOf(start) <= middle && middle <= end)?.change;
}

const catalogueGoal = (goal: CustomPlanDiscipline) =>
  goal === CustomPlanDiscipline.AdHocPlan ? CustomPlanDiscipline.RollingRoadRace : goal;

const usualPlan: PlanAt = ({ phase, goal, isMasters }, volume) =>
  planFor({ phase, volume, isMasters, discipline: catalogueGoal(goal) });

function choosePlan(input: PlanInput, phase: PlannedPhase, volume: CustomPlanVolume): CataloguePlan {
  const usual = usualPlan(phase, volume);
  // The rider has chosen a family of plans, so the choice holds for another volume and for the masters version too.
  const chosen = planById(changeOf(input.planChanges, phase.start, phase.kinds.length) ?? 0);
  return (chosen && planOptionsOf(usual).find((option) => familyOf(option) === familyOf(chosen))) ?? usual;
}

const familyOf = (plan: CataloguePlan) => (planById(plan.mastersEquivalentId ?? 0) ?? plan).categoryId;

/**
 * Masters triathletes have a rhythm of their own, which a plan under way takes up only after a recovery week. The input
 * records that as a plan change which names a plan of the former kind for the weeks until then.
 */
export const turnsOf = ({ startDate, useMastersPlan, planChanges, discipline }: PlanInput) =>
  planChanges.filter(({ start, change }) => {
    const plan = planById(change);
    if (!plan?.isTriathlon || plan.isMasters === useMastersPlan) return false;
    // Riders cannot choose a base plan. Earlier versions named the usual plan of the first block, whatever its phase.
    return BASE.includes(plan.phase) || (start <= startDate && plan.disciplines.includes(discipline));
  });

function phasesOf(input: PlanInput): PlannedPhase[] {
  const { useMastersPlan, discipline } = input;
  const { isTriathlon } = planFor({ ...ANY_BLOCK, discipline: catalogueGoal(discipline) });
  if (!isTriathlon) return layPhases(input, FOUR_WEEKS).map((phase) => ({ ...phase, isMasters: useMastersPlan }));

  const end = turnsOf(input)
    .map((turn) => turn.end)
    .toSorted()
    .at(-1);
  const present = layPhases(input, rhythmOf(useMastersPlan));
  const phases = end ? splice(formerPhases(input, end), addDays(mondayOf(end), 7), present) : present;
  return phases.map((phase) => ({ ...phase, isMasters: phase.rhythm === THREE_WEEKS }));
}

const rhythmOf = (isMasters: boolean) => (isMasters ? THREE_WEEKS : FOUR_WEEKS);

/** What has happened since the plan was turned must not change the weeks before. */
function formerPhases(input: PlanInput, end: string): Phase[] {
  const recoveryWeeks = input.recoveryWeeks?.filter((monday) => monday <= end) ?? null;
  return layPhases({ ...input, recoveryWeeks }, rhythmOf(!input.useMastersPlan));
}

/** At low volume every ride would be hard, which is too much for a beginner before the build phase. */
function suited({ experienceLevel }: PlanInput, plan: CataloguePlan): CataloguePlan {
  const isForBeginner = experienceLevel === Number(CustomPlanExperienceLevel.Low);
  const isHard = plan.volume === CustomPlanVolume.Low && BASE.includes(plan.phase) && !plan.isTriathlon;
  if (!isForBeginner || !isHard) return plan;
  return { ...plan, weeks: plan.weeks.map((week) => (week.isRecovery ? week : withEasierThursday(week))) };
}

function weeksOf({ start, kinds }: PlannedPhase, plan: CataloguePlan, opensThePlan: boolean): Week[] {
  const loads = plan.weeks.filter(({ isRecovery }) => !isRecovery);
  const recoveries = plan.weeks.filter(({ isRecovery, isTaper }) => isRecovery && !isTaper);
  const taper = plan.weeks.find(({ isTaper }) => isTaper) ?? recoveries[0]!;
  const count = (kind: WeekKind, until?: number) => kinds.slice(0, until).filter((each) => each === kind).length;
  // A long block repeats its first week. A short one that ends in a race takes the last weeks, which are the longest.
  const spare = loads.length - count('load');
  const isRunIn = !opensThePlan && kinds.find((kind) => kind !== 'load') === 'taper';
  const skipped = spare < 0 || isRunIn ? spare : 0;
  const load = (position: number) => {
    const week = loads[Math.max(0, skipped + position)] ?? loads.at(-1)!;
    return position > 0 && skipped + position <= 0 ? { ...week, tips: REPEATED_TIPS } : week;
  };

  const patternOf = (kind: WeekKind, position: number): CatalogueWeek => {
    if (kind === 'load') return load(count(kind, position));
    if (kind === 'taper') return tapered(load(count('load') - 1));
    if (kind === 'race') return taper;
    const recovery = recoveries[count(kind, position)] ?? recoveries.at(-1)!;
    return kinds[position - 1] === 'race' ? { ...recovery, tips: AFTER_RACE_TIPS } : recovery;
  };
  return kinds.map((kind, position) => ({
    monday: addDays(start, 7 * position),
    kind,
    volume: plan.volume,
    pattern: patternOf(kind, position),
  }));
}

function withTipsOf(plan: CataloguePlan, weeks: readonly Week[]): Week[] {
  return weeks.map((week, position) => {
    const isLight = week.kind !== 'load';
    const tips = plan.weeks.flatMap((each) => (each.isRecovery === isLight ? each.tips : []));
    const before = weeks.slice(0, position).filter(({ kind }) => kind === week.kind).length;
    return { ...week, pattern: { ...week.pattern, tips: tips[before % tips.length]! } };
  });
}

/** Less of the same: the zones stay, and time and level fall. */
function tapered(week: CatalogueWeek): CatalogueWeek {
  const shorten = (amount: number, unit: number) => unit * Math.round((amount * TAPER_SHARE) / unit);
  return {
    ...week,
    tips: TAPER_TIPS,
    isRecovery: true,
    rides: week.rides.map((ride) => ({ ...ride, minutes: shorten(ride.minutes, 5), step: ride.step - 1 })),
    sessions: week.sessions.map((session) => ({
      ...session,
      duration: Math.max(shortestSession(session), shorten(session.duration, 300)),
      distance: session.distance && shorten(session.distance, 100),
    })),
  };
}

/** A plan whose start was moved later keeps its end, and loses its first weeks. */
function adHocBlock(input: PlanInput, plan: CataloguePlan): Block {
  const weeks = plan.weeks.slice(-countWeeks(input.startDate, lastWeekOf(input))).map((pattern, position): Week => ({
    monday: addDays(mondayOf(input.startDate), 7 * position),
    kind: pattern.isTaper ? 'taper' : pattern.isRecovery ? 'recovery' : 'load',
    volume: plan.volume,
    pattern,
  }));
  return toBlock(plan, input.defaultTrainingDays, weeks);
}

function toBlock(plan: CataloguePlan, trainingDays: TrainingDays, weeks: readonly Week[]): Block {
  return { start: weeks[0]!.monday, end: addDays(weeks.at(-1)!.monday, 6), plan, trainingDays, weeks };
}
