// The records that columns hold as JSON text. Most come as the web service sends them, PascalCase keys included.

import type { DateTime, Duration } from '@app/core/dates/DateTime';
import type {
  ActivityType,
  ClientSupportLevel,
  CustomPlanDiscipline,
  OpenType,
  ProgressionId,
  RacePriority,
  StressEstimateType,
} from '@app/core/enumerations';

export interface DbPlanWeek {
  id: number;
  name: string;
  description: string | null;
  tips: string | null;
  /** Equals the `week` of the workouts and activities that belong to it. */
  sortOrder: number;
}

export interface DbPlanWorkout {
  id: number;
  week: number;
  dayOfWeek: number;
  updated: DateTime | string;
  clientSupportLevel: ClientSupportLevel;
}

export interface DbPlanActivity {
  id: number;
  type: ActivityType;
  name: string;
  description: string | null;
  week: number;
  dayOfWeek: number;
  distance: number | null;
  /** In seconds, unlike the durations of columns. */
  _duration: number;
  /** From 1 to 10. */
  intensityRating: number;
}

/** One named stretch of a workout, from `start` to `end` seconds. */
export interface IInterval {
  start: number;
  end: number;
  name: string;
}

/** How an activity scored in a zone besides its primary one. */
export interface SecondaryProgression {
  progressionId: ProgressionId;
  keyLevel: number;
  levelAfterActivity: number;
  levelBeforeActivity: number;
  delta: number;
  fallBackProgressionId: ProgressionId;
  fallBackLevel: number;
}

export interface Symptom {
  id: number;
  category: string;
  subcategory: string;
  description: string;
}

/** Settings of a member from before they had a table of their own. */
export type DeprecatedNonSyncedMemberSettingsBag = Record<string, unknown>;

export interface IStageEventModel {
  /** In seconds. */
  Duration: number | null;
  StartDate: DateTime | string;
  EndDate: DateTime | string;
  IsTri: boolean;
  Name: string;
  Notes: string | null;
  RacePriority: RacePriority;
  StressEstimateType: StressEstimateType;
  StressEstimateValue: number;
  TargetDiscipline: CustomPlanDiscipline;
}

/** The custom plan that an annotation belongs to and, for a block of it, the day on which the block starts. */
export interface CustomPlanReference {
  id: string;
  start?: DateTime | string;
}

/** A plan's id, a custom plan or a stage event: the annotation's type tells which. */
export type AnnotationData = number | CustomPlanReference | IStageEventModel;

/** The template of every occurrence of a planned activity; empty where a recurrence has none. */
export interface CalendarRecurrenceDataType {
  ActualDistance?: number | null;
  ActualDuration?: Duration | string | null;
  ActualNotes?: string | null;
  ActualStressEstimateType?: StressEstimateType | null;
  ActualStressEstimateValue?: number | null;
  Created?: DateTime | string;
  CreatorId?: number;
  Date?: DateTime | string;
  Discipline?: CustomPlanDiscipline | null;
  Distance?: number | null;
  /** In seconds, unlike the others. */
  Duration?: number;
  groupWorkoutRoomId?: string | null;
  PlannedActivityGroupId?: string | null;
  MemberId?: number;
  Name?: string;
  Notes?: string | null;
  RacePriority?: RacePriority;
  StressEstimateType?: StressEstimateType;
  StressEstimateValue?: number;
  /** Since midnight. */
  TimeOfDay?: Duration | string | null;
  Type?: ActivityType;
  Updated?: DateTime | string;
  WorkoutId?: number | null;
  /** For the web service; devices find the workout by its id. */
  Workout?: object | null;
  OriginalWorkoutId?: number | null;
  OpenType?: OpenType;
}
