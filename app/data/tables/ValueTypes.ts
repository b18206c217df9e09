/*
 * Ties the type names that columns declare as text to TypeScript types, at compile time only. One
 * interface holds the pairs, and the exported types are computed from its keys: `ColumnType` gives
 * the permitted names, `ValueOf` leads from a name to its type and `TypeNameOf` leads back. A new
 * entry therefore reaches all three.
 */
import type { DateTime, Duration } from '@app/core/dates/DateTime';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type {
  ActivityMetricType,
  ActivityType,
  AutoZeroStatus,
  BiometricType,
  ClientSupportLevel,
  CustomPlanDiscipline,
  CyclingRungmarkChangeReasonSimplified,
  DeviceNamePriority,
  ExternalWorkoutProviderType,
  FitnessThresholdSource,
  GenderId,
  IntegrationTokenType,
  Locale,
  OpenType,
  ProgressionId,
  RacePriority,
  RecurrenceTemplateType,
  RecurType,
  SensorType,
  StandardLevel,
  StressEstimateType,
  SurveyOptionKind,
  SurveyWorkoutType,
  TrainerMode,
  WattlinkMode,
  WeekDays,
  WorkoutDifficultyRating,
  WorkoutRecordMlClassificationType,
  WorkoutTextSize,
} from '@app/core/enumerations';
import type {
  AnnotationData,
  CalendarRecurrenceDataType,
  DbPlanActivity,
  DbPlanWeek,
  DbPlanWorkout,
  DeprecatedNonSyncedMemberSettingsBag,
  IInterval,
  SecondaryProgression,
  Symptom,
} from './storedRecords';

/** Maps the type names that columns are declared with to TypeScript types. */
interface ValueTypes {
  number: number;
  string: string;
  boolean: boolean;
  /**
   * Mapped to unknown, so code that reads such a value must narrow it first.
   */
  any: unknown;
  DateTime: DateTime;
  StoredDay: StoredDay;
  Duration: Duration;

  ActivityMetricType: ActivityMetricType;
  ActivityType: ActivityType;
  AutoZeroStatus: AutoZeroStatus;
  BiometricType: BiometricType;
  ClientSupportLevel: ClientSupportLevel;
  CustomPlanDiscipline: CustomPlanDiscipline;
  CyclingRungmarkChangeReasonSimplified: CyclingRungmarkChangeReasonSimplified;
  DeviceNamePriority: DeviceNamePriority;
  /**
   * A plain number, so the compiler accepts any number here, unlike the entries typed by an
   * enumeration.
   */
  ExternalWorkoutLedgerState: number;
  ExternalWorkoutProviderType: ExternalWorkoutProviderType;
  FitnessThresholdSource: FitnessThresholdSource;
  GenderId: GenderId;
  IntegrationTokenType: IntegrationTokenType;
  Locale: Locale;
  OpenType: OpenType;
  ProgressionId: ProgressionId;
  RacePriority: RacePriority;
  RecurrenceTemplateType: RecurrenceTemplateType;
  RecurType: RecurType;
  SensorType: SensorType;
  StandardLevel: StandardLevel;
  StressEstimateType: StressEstimateType;
  SurveyOptionKind: SurveyOptionKind;
  SurveyWorkoutType: SurveyWorkoutType;
  TrainerMode: TrainerMode;
  WattlinkMode: WattlinkMode;
  WeekDays: WeekDays;
  WorkoutDifficultyRating: WorkoutDifficultyRating;
  WorkoutRecordMlClassificationType: WorkoutRecordMlClassificationType;
  WorkoutTextSize: WorkoutTextSize;

  'number[]': number[];
  'string[]': string[];
  'DbPlanActivity[]': DbPlanActivity[];
  'DbPlanWeek[]': DbPlanWeek[];
  'DbPlanWorkout[]': DbPlanWorkout[];
  'IInterval[]': IInterval[];
  'SecondaryProgression[]': SecondaryProgression[];
  'Symptom[]': Symptom[];
  'CalendarRecurrenceDataType | {}': CalendarRecurrenceDataType;
  DeprecatedNonSyncedMemberSettingsBag: DeprecatedNonSyncedMemberSettingsBag;
  'number | {\n  id: any;\n  start: any;\n} | IStageEventModel': AnnotationData;
}

/** The names of the types whose values are of the given one. */
export type TypeNameOf<Value> = {
  /**
   * Each entry becomes its own name or never, and indexing by all keys joins them into a union
   * from which never drops out. The test is assignability: `TypeNameOf<number | null>` includes
   * 'number', but no name ending in " | null", since those are not keys.
   */
  [Name in keyof ValueTypes]: ValueTypes[Name] extends Value ? Name : never;
}[keyof ValueTypes];

/** A column's type; " | null" behind it where rows may lack the value. */
export type ColumnType = keyof ValueTypes | `${keyof ValueTypes} | null`;

/**
 * The whole text is tried as a key first, so a key that itself contains a bar is found intact.
 * Otherwise " | null" is split off: 'number | null' is no key, `Present` becomes 'number', and the
 * result is number | null. Text that fits neither way gives never.
 */
export type ValueOf<Type> = Type extends keyof ValueTypes
  ? ValueTypes[Type]
  : Type extends `${infer Present extends keyof ValueTypes} | null`
    ? ValueTypes[Present] | null
    : never;
