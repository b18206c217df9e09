/*
 * Builds plan inputs, preview weeks and preview items that are complete without optional
 * arguments, so that a test names only what matters to it. Items are put into a week under the
 * name of their day. What the caller passes is spread last and replaces whole values: a `Week` or
 * a `Workout` among the `fields` is not merged with the default one.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanPhase,
  CustomPlanVolume,
  FtpEvaluationMode,
  OpenType,
  PlanItemType,
} from '@app/core/enumerations';
import type { BlueprintInput } from '@app/domain/plans/custom/BlueprintInput';
import type { DayName, PreviewItem, PreviewWeek, PreviewWorkout } from '@app/domain/plans/custom/PlanPreview';

/** A mid-volume road plan without events. */
export function planInput(fields: Partial<BlueprintInput> = {}): BlueprintInput {
  // A field that is passed as undefined still replaces its default. The start date is a Monday.
  return {
    name: 'Spring',
    startDate: parseDay('2025-01-06'),
    aEvents: [],
    bEvents: [],
    cEvents: [],
    useOpeners: true,
    discipline: CustomPlanDiscipline.RollingRoadRace,
    experienceLevel: CustomPlanExperienceLevel.Mid,
    defaultVolume: CustomPlanVolume.Mid,
    vacations: [],
    volumeChanges: [],
    defaultTrainingDays: null,
    trainingDayChanges: [],
    noGoalEvents: { end: null },
    planChanges: [],
    ftpEvaluationMode: FtpEvaluationMode.Testing,
    adHocPlanId: null,
    useMastersPlan: false,
    ...fields,
  };
}

/** A base week that begins on the Monday, given as YYYY-MM-DD. */
export function previewWeek(
  monday: string,
  days: Partial<Record<DayName, PreviewItem[]>> = {},
  fields: Partial<PreviewWeek> = {},
): PreviewWeek {
  // A day that the caller leaves out still needs its empty list: with only a Tuesday given, the
  // other six come from here.
  const empty = { Monday: [], Tuesday: [], Wednesday: [], Thursday: [], Friday: [], Saturday: [], Sunday: [] };
  return {
    WeekOf: `${monday}T00:00:00`,
    PlanId: 1,
    PlanName: 'General Base',
    IsRecoveryWeek: false,
    IsMasters: false,
    IsPolarized: false,
    Template: { Phase: CustomPlanPhase.Base1 },
    Week: { Id: 1, Name: 'Week 1', ...empty, ...days },
    ...fields,
  };
}

/** An hour's ride inside. */
export function previewItem(workout: Partial<PreviewWorkout> = {}, fields: Partial<PreviewItem> = {}): PreviewItem {
  // The figures fit together: an hour at 70 % gives 0.7² × 100 = 49, about the TSS of 50.
  const figures = { Duration: 60, Distance: null, TSS: 50, Kj: 500, IntensityFactor: 70, IntensityRating: null };
  return {
    Type: PlanItemType.PlanWorkout,
    OpenType: OpenType.None,
    Workout: { Id: 1, Name: 'Ride', ActivityType: ActivityType.Cycling, IsOutside: false, ...figures, ...workout },
    ...fields,
  };
}
