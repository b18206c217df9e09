// A custom plan as the web service lays it out, week by week. Answers are shared through a cache: never change one.

import type {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanPhase,
  OpenType,
  PlanItemType,
  RacePriority,
  StressEstimateType,
  WeekDay,
} from '@app/core/enumerations';
import type { BlueprintInput } from './BlueprintInput';

/** A `WeekDay` is an index into this list. */
export const DAY_NAMES = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'] as const;
export type DayName = (typeof DAY_NAMES)[number];

export interface PlanPreview {
  readonly Weeks: readonly PreviewWeek[];
  /** Without them, every run of weeks of one phase is a block. */
  readonly Phases?: readonly PreviewPhase[] | null;
  /** The catalogue plans to which a block may switch, by the id of its present one. */
  readonly PlanOptions: Readonly<Partial<Record<number, readonly PlanOption[]>>>;
  readonly Description?: string | null;
}

/** A preview, with the input that it was made from. */
export interface PreviewedPlan extends PlanPreview {
  readonly Input: BlueprintInput;
}

/** A saved plan. */
export interface BlueprintFetchResult extends PreviewedPlan {
  readonly Events: readonly ServerEvent[];
  readonly StageEvents: readonly ServerStageEvent[];
}

export interface PlanOption {
  readonly id: number;
  readonly name: string;
}

export interface PreviewPhase {
  readonly Start: string;
  readonly End: string;
  readonly PlanName: string;
}

export interface PreviewWeek {
  /** The week's Monday. */
  readonly WeekOf: string;
  readonly PlanId: number;
  readonly PlanName: string;
  readonly IsRecoveryWeek: boolean;
  readonly IsMasters: boolean;
  readonly IsPolarized: boolean;
  readonly Template: { readonly Phase: CustomPlanPhase };
  readonly Week: { readonly Id: number; readonly Name: string } & Readonly<Record<DayName, readonly PreviewItem[]>>;
}

export interface PreviewItem {
  readonly Type: PlanItemType;
  readonly OpenType: OpenType;
  /** The day on which the catalogue has the item. */
  readonly PlanSettingDay?: { readonly DayOfWeek: WeekDay | null } | null;
  /** Whether a ride is one of the week's hard ones. */
  readonly IsHard?: boolean;
  readonly Workout: PreviewWorkout;
}

export interface PreviewWorkout {
  readonly Id: number;
  readonly Name: string;
  readonly ActivityType: ActivityType;
  /** Minutes for a ride, but seconds for a run or a swim. A swim may have only a distance. */
  readonly Duration: number | null;
  readonly Distance: number | null;
  readonly TSS: number | null;
  readonly Kj: number | null;
  /** In per cent. Only a ride has one. */
  readonly IntensityFactor: number | null;
  /** From 1 to 10. Only a run or a swim has one. */
  readonly IntensityRating: number | null;
  readonly IsOutside: boolean;
}

interface ServerEffort {
  readonly Name: string;
  /** In seconds. */
  readonly Duration: number | null;
  readonly StressEstimateType: StressEstimateType;
  readonly StressEstimateValue: number;
  readonly Notes: string | null;
}

export interface ServerStage extends ServerEffort {
  readonly Id: string;
  readonly Type: ActivityType;
  readonly Date: string;
  readonly Distance: number | null;
}

export interface ServerEvent extends Omit<ServerStage, 'Distance'> {
  readonly Discipline: CustomPlanDiscipline | null;
  readonly RacePriority: RacePriority;
}

/** A stage race or a triathlon. */
export interface ServerStageEvent extends ServerEffort {
  readonly PlannedActivityGroupId: string;
  readonly IsTri: boolean;
  readonly TargetDiscipline: CustomPlanDiscipline;
  readonly RacePriority: RacePriority;
  readonly Activities: readonly ServerStage[];
}

/** The events that are on the calendar. */
export interface ExistingEvents {
  readonly Events: readonly ServerEvent[];
  readonly StageEventModels: readonly ServerStageEvent[];
}
