import { getStartOfWeek, type StoredDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline, type CustomPlanVolume } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '../../calendar/Annotation';

/** A plan on the member's calendar. An ad hoc plan is a catalogue plan that was placed there as it is. */
export interface CustomPlan {
  readonly id: string;
  readonly name: string;
  /** The first and the last day, as stored days. */
  readonly start: StoredDay;
  readonly end: StoredDay;
  readonly discipline: CustomPlanDiscipline;
  readonly volume: CustomPlanVolume;
  readonly plannedActivityGroupId: string | null;
  readonly adHocPlanId: number | null;
}

export interface TrainingPlanInfo extends Pick<CustomPlan, 'id' | 'name' | 'volume' | 'plannedActivityGroupId'> {
  readonly discipline: string;
  readonly startDate: StoredDay;
  readonly endDate: StoredDay;
  readonly isAdHocPlan: boolean;
}

/** A custom plan's block, in whole weeks. */
export interface PlanBlockInfo extends Pick<TrainingPlanInfo, 'startDate' | 'endDate'> {
  readonly phase: string;
  /** Tells it from the `AdHocPlanInfo` of a catalogue plan. */
  readonly planType: 'custom';
}

export const isAdHocPlan = ({ discipline }: Pick<CustomPlan, 'discipline'>): boolean =>
  discipline === CustomPlanDiscipline.AdHocPlan;

/** An ad hoc plan's volume has no name. */
export function getFullCustomPlanVolumeName(volume: CustomPlanVolume): string {
  return [tStr('Low Volume'), tStr('Mid Volume'), tStr('High Volume')][volume] ?? '';
}

export function getCustomPlanVolumeName(volume: CustomPlanVolume): string {
  return [tStr('Low'), tStr('Mid'), tStr('High')][volume] ?? '';
}

/** An ad hoc plan is named "title - volume". */
export function adHocPlanVolumeFromPlanName(name: string | null | undefined): string | null {
  const parts = name?.split(' - ');
  return parts?.length === 2 ? parts[1]! : null;
}

export function removeVolumeFromAdHocPlanName(name: string): string {
  const parts = name.split(' - ');
  return parts.length === 2 ? parts[0]! : name;
}

export function removeArchivedFromPhaseName(name: string): string {
  return name.replace(/^.*\(Archived\)\s*/, '');
}

const DISCIPLINE_NAMES: Record<CustomPlanDiscipline, string> = {
  [CustomPlanDiscipline.AdHocPlan]: 'Ad Hoc',
  [CustomPlanDiscipline.ClimbingRoadRace]: 'Climbing Road Race',
  [CustomPlanDiscipline.Criterium]: 'Criterium',
  [CustomPlanDiscipline.CrossCountryMarathon]: 'Cross Country Marathon',
  [CustomPlanDiscipline.CrossCountryOlympic]: 'Cross Country Olympic',
  [CustomPlanDiscipline.Cyclocross]: 'Cyclecross',
  [CustomPlanDiscipline.Enduro]: 'Enduro',
  [CustomPlanDiscipline.FullDistanceTriathlon]: 'Full Distance Triathlon',
  [CustomPlanDiscipline.GranFondo]: 'Gran Fondo',
  [CustomPlanDiscipline.Gravel]: 'Gravel',
  [CustomPlanDiscipline.Gravity]: 'Gravity',
  [CustomPlanDiscipline.HalfDistanceTriathlon]: 'Half Distance Triathlon',
  [CustomPlanDiscipline.OffRoadTriathlon]: 'Off Road Triathlon',
  [CustomPlanDiscipline.OlympicTriathlon]: 'Olympic Triathlon',
  [CustomPlanDiscipline.RollingRoadRace]: 'Rolling Road Race',
  [CustomPlanDiscipline.ShortTrack]: 'Short Track',
  [CustomPlanDiscipline.SprintTriathlon]: 'Sprint Triathlon',
  [CustomPlanDiscipline.StageRace]: 'Stage Race',
  [CustomPlanDiscipline.TimeTrial]: 'Time Trial',
};

/** In English, whatever the member's language. */
export function getCustomPlanDisciplineString(discipline: CustomPlanDiscipline): string {
  return DISCIPLINE_NAMES[discipline] ?? DISCIPLINE_NAMES[CustomPlanDiscipline.RollingRoadRace];
}

export function customPlanToPlanInfo(plan: CustomPlan): TrainingPlanInfo {
  const { id, name, volume, plannedActivityGroupId, start: startDate, end: endDate } = plan;
  const discipline = getCustomPlanDisciplineString(plan.discipline);
  return { id, name, volume, plannedActivityGroupId, discipline, startDate, endDate, isAdHocPlan: isAdHocPlan(plan) };
}

/** The plan's span in whole weeks, Monday to Sunday. */
export function getPlanDelimitingDates(
  plan: Pick<CustomPlan, 'start' | 'end'> & { readonly startDate?: StoredDay },
  end = plan.end,
): Pick<TrainingPlanInfo, 'startDate' | 'endDate'> {
  const start = plan.startDate ?? plan.start;
  return { startDate: getStartOfWeek(start), endDate: getStartOfWeek(end).add(6, 'days') };
}

/** The last block that has begun by the day. Each lasts until the next one begins. */
export function transformBlockInfo(
  blocks: readonly Pick<Annotation, 'date' | 'title'>[] | null,
  plan: Pick<TrainingPlanInfo, 'endDate'> | null,
  day: StoredDay,
): PlanBlockInfo | null {
  if (!blocks || !plan) return null;
  const inOrder = blocks.toSorted((one, other) => one.date.diff(other.date));
  const index = inOrder.findLastIndex(({ date }) => !date.isAfter(day));
  const [current, next] = [inOrder[index], inOrder[index + 1]];
  if (!current) return null;
  return {
    phase: current.title,
    startDate: getStartOfWeek(current.date),
    endDate: next ? getStartOfWeek(next.date).subtract(1, 'day') : plan.endDate,
    planType: 'custom',
  };
}
