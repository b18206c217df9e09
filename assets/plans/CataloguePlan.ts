import type {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanPhase,
  CustomPlanVolume,
  ProgressionId,
  WeekDay,
} from '@app/core/enumerations';

export enum RideRole {
  /** Intervals, chosen by level. */
  Hard = 'hard',
  /** Steady riding, chosen by length. */
  Endurance = 'endurance',
  /** A recovery spin. */
  Easy = 'easy',
}

/** What a day asks for. The workout that answers it depends on the rider's level. */
export interface PlanRide {
  readonly day: WeekDay;
  readonly role: RideRole;
  readonly zone: ProgressionId;
  /** The time that the day has. A hard ride may be shorter. */
  readonly minutes: number;
  /** How far the workout lies above the level at which the rider began the plan. Negative in a taper. */
  readonly step: number;
  /** The kinds of structure that suit the plan best, by their names in the workout catalogue. */
  readonly profiles: readonly string[];
}

/** A run or a swim. */
export interface PlanSession {
  readonly day: WeekDay;
  readonly activityType: ActivityType;
  readonly name: string;
  readonly description: string;
  /** In seconds. */
  readonly duration: number;
  /** In metres. Only swims have one. */
  readonly distance: number | null;
  /** From 1 to 10. */
  readonly intensityRating: number;
}

export interface CatalogueWeek {
  /** Unique in the catalogue. */
  readonly id: number;
  readonly name: string;
  readonly tips: string;
  /** A light week, which ends a block. A taper is one too. */
  readonly isRecovery: boolean;
  /** Keeps short intervals, for an event at the end of the plan. */
  readonly isTaper: boolean;
  readonly rides: readonly PlanRide[];
  readonly sessions: readonly PlanSession[];
}

export interface CataloguePlan {
  readonly id: number;
  /** As "Foundation Base - Low Volume II". */
  readonly name: string;
  /** As "Low Volume II". */
  readonly shortName: string;
  readonly description: string;
  readonly categoryId: number;
  readonly sortOrder: number;
  readonly phase: CustomPlanPhase;
  readonly volume: CustomPlanVolume;
  /** The goals for which this plan is the first choice in its phase. */
  readonly disciplines: readonly CustomPlanDiscipline[];
  readonly isMasters: boolean;
  readonly isPolarized: boolean;
  readonly isTriathlon: boolean;
  readonly mastersEquivalentId: number | null;
  readonly weeks: readonly CatalogueWeek[];
}

/** A phase, a group of disciplines below Specialty, or a family of plans. */
export interface CatalogueCategory {
  readonly id: number;
  readonly parentId: number | null;
  readonly sortOrder: number;
  readonly name: string;
  readonly description: string;
  readonly forRidersWho: string | null;
  /** The weeks of a family, all its parts together. */
  readonly duration: number;
  readonly isMasters: boolean;
}
