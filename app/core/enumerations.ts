// The enumerations that table columns, the web service's payloads, the devices and the screens share.
// Values are fixed by stored rows and by the web service: gaps stay gaps.

/** The sport of an activity or planned activity. */
export enum ActivityType {
  Unknown = 0,
  Cycling = 1,
  Running = 2,
  Swimming = 3,
  Other = 4,
  Walking = 6,
  Hiking = 7,
  StrengthTraining = 8,
  Skiing = 9,
  Golf = 10,
  Rowing = 11,
  Yoga = 12,
  StandUpPaddleBoarding = 13,
  Kayaking = 14,
  EBiking = 15,
  Transition = 16,
  Rest = 32767,
}

/** The kind of one metric row of an activity. */
export enum ActivityMetricType {
  Unknown = 0,
  PowerTss = 1,
  ManualTss = 2,
  ETss = 3,
  AvgSpeed = 4,
  ActiveDuration = 5,
  Duration = 99,
  Distance = 100,
}

/** The priority of a race event. */
export enum RacePriority {
  None = 0,
  C = 1,
  B = 2,
  A = 3,
}

/** What a calendar recurrence repeats. */
export enum RecurrenceTemplateType {
  PlannedActivity = 0,
  Annotation = 1,
}

/** How a recurrence repeats (bit values: the custom flag 8 combines with daily, weekly or monthly). */
export enum RecurType {
  NoRepeat = 0,
  Daily = 1,
  Weekly = 2,
  Monthly = 4,
  Custom = 8,
  CustomDaily = 9,
  CustomWeekly = 10,
  CustomMonthly = 12,
}

/** One day of the week as an index, the week starting on Monday. */
export enum WeekDay {
  Monday = 0,
  Tuesday = 1,
  Wednesday = 2,
  Thursday = 3,
  Friday = 4,
  Saturday = 5,
  Sunday = 6,
}

/** A set of weekdays as bit flags. */
export enum WeekDays {
  Monday = 1,
  Tuesday = 2,
  Wednesday = 4,
  Thursday = 8,
  Friday = 16,
  Saturday = 32,
  Sunday = 64,
}

/** The web service's classification of a ride's outcome. */
export enum WorkoutRecordMlClassificationType {
  Pass = 0,
  SuperPass = 1,
  Struggle = 2,
  CutShort = 3,
  Fail = 4,
  NotStarted = 5,
  OutsideWorkoutPass = 6,
  OutsideWorkoutFail = 7,
  OutsideRideAssociated = 8,
}

/** The outcomes about which the rider is asked in a survey. */
export const actionableWorkoutRecordMlClassificationTypes: readonly WorkoutRecordMlClassificationType[] = [
  WorkoutRecordMlClassificationType.Fail,
  WorkoutRecordMlClassificationType.Pass,
  WorkoutRecordMlClassificationType.SuperPass,
  WorkoutRecordMlClassificationType.Struggle,
  WorkoutRecordMlClassificationType.CutShort,
  WorkoutRecordMlClassificationType.OutsideWorkoutFail,
  WorkoutRecordMlClassificationType.OutsideWorkoutPass,
];

/** Kinds of actions exchanged between devices. */
export enum CrossDeviceActionTypes {
  ClientInfo = 0,
  HeartBeat = 1,
  UnusedTemp = 99,
}

/** A power meter's automatic zero-offset setting; devices that report nothing carry `NotSupported`. */
export enum AutoZeroStatus {
  Off = 0,
  On = 1,
  NotSupported = 255,
}

/** The calendar's layouts. */
export enum CalendarViewType {
  List = 'list',
  Grid = 'grid',
}

/** The level of ride features a client supports, stamped on ride records and sent to the web service. */
export enum ClientSupportLevel {
  Default = 0,
  RampTest = 1,
  ExtendIntervalsAdded = 2,
  Outside = 5,
  Desktop = 100,
  ModernStubs = 101,
  HrTss = 102,
}

/** The event discipline of a custom plan. */
export enum CustomPlanDiscipline {
  ClimbingRoadRace = 0,
  RollingRoadRace = 1,
  TimeTrial = 2,
  Criterium = 3,
  GranFondo = 4,
  Cyclocross = 5,
  SprintTriathlon = 6,
  OlympicTriathlon = 7,
  HalfDistanceTriathlon = 8,
  FullDistanceTriathlon = 9,
  OffRoadTriathlon = 10,
  CrossCountryOlympic = 11,
  CrossCountryMarathon = 12,
  ShortTrack = 13,
  Gravity = 14,
  Enduro = 15,
  Gravel = 16,
  AdHocPlan = 17,
  StageRace = 18,
}

/** The priority of the source of a device's display name; a stored name gives way only to a name of equal or higher priority. */
export enum DeviceNamePriority {
  Original = 0,
  ManufacturerBased = 100,
  ModelAndManufacturerBased = 200,
}

/** The outside services to which planned workouts are pushed. */
export enum ExternalWorkoutProviderType {
  Garmin = 0,
  Wahoo = 6,
  Hammerhead = 7,
  Stages = 9,
  Apple = 13,
}

/** How a trainer's power is matched to a separate power meter. */
export enum WattlinkMode {
  Disable = 0,
  Auto = 1,
  Manual = 2,
  AutoV2 = 3,
}

/** The kind of a sensor or device. */
export enum SensorType {
  None = 0,
  Cadence = 1,
  HeartRate = 2,
  Power = 3,
  Speed = 4,
  SpeedCadence = 5,
  Trainer = 6,
  Speedwatt = 7,
}

/** The resistance level of a trainer's standard mode. */
export enum StandardLevel {
  None = 0,
  One = 1,
  Two = 2,
  Three = 3,
  Four = 4,
  Five = 5,
  Six = 6,
  Seven = 7,
  Eight = 8,
  Nine = 9,
}

/** How a planned or recorded stress value is given. */
export enum StressEstimateType {
  None = 0,
  Tss = 1,
  Uir = 2,
  ETss = 3,
}

/** The kind of a post-ride survey option: an effort rating or a reason. */
export enum SurveyOptionKind {
  None = 0,
  Easy = 1,
  Moderate = 2,
  Hard = 3,
  VeryHard = 4,
  AllOut = 5,
  Time = 6,
  Intensity = 7,
  Fatigue = 8,
  Nutrition = 9,
  Sleep = 10,
  Stress = 11,
  Sick = 12,
  Injured = 13,
  DeviceIssue = 14,
  Other = 15,
  DidNotPass = 16,
  DidNotStruggle = 17,
}

/** The post-ride survey variant by kind of workout and outcome. */
export enum SurveyWorkoutType {
  EnduranceCutShort = 8,
  EnduranceOutsidePass = 9,
  EndurancePass = 10,
  EnduranceStruggle = 11,
  EnduranceSuperPass = 12,
  EnduranceTooIntense = 13,
  SweetSpotCutShort = 14,
  SweetSpotOutsidePass = 15,
  SweetSpotPass = 16,
  SweetSpotStruggle = 17,
  SweetSpotSuperPass = 18,
  SweetSpotTooIntense = 19,
  ThresholdCutShort = 20,
  ThresholdOutsidePass = 21,
  ThresholdPass = 22,
  ThresholdStruggle = 23,
  ThresholdSuperPass = 24,
  ThresholdTooIntense = 25,
  EndurancePassRMV3 = 26,
  EnduranceCutShortRMV3 = 27,
  EnduranceFailRMV3 = 28,
  SweetSpotPassRMV3 = 29,
  SweetSpotCutShortRMV3 = 30,
  SweetSpotFailRMV3 = 31,
  ThresholdPassRMV3 = 32,
  ThresholdCutShortRMV3 = 33,
  ThresholdFailRMV3 = 34,
}

/** The control mode of a trainer. */
export enum TrainerMode {
  Ftp = 0,
  Erg = 1,
  Resistance = 2,
  Standard = 3,
  Sim = 4,
}

/** The reason a rider gives for failing a workout. */
export enum WorkoutFailureReason {
  Unspecified = 0,
  TooDifficult = 1,
  NotEnoughRest = 2,
  NotEnoughTime = 3,
  FeltSick = 4,
  Other = 5,
  DidntFail = 6,
}

/** The size of the workout texts shown during a ride. */
export enum WorkoutTextSize {
  Small = 0,
  Medium = 1,
  Large = 2,
}

/** A member's gender. */
export enum GenderId {
  Female = 1,
  Male = 2,
  NonBinary = 3,
  Custom = 4,
  PreferNotToSay = 5,
}

/** The supported languages. */
export enum Locale {
  Chinese = 'zh-CN',
  ChineseTraditional = 'zh-TW',
  Dutch = 'nl',
  English = 'en-US',
  French = 'fr-FR',
  German = 'de',
  Italian = 'it-IT',
  Japanese = 'ja-JP',
  Korean = 'ko',
  PortugueseBr = 'pt-BR',
  PortuguesePt = 'pt-PT',
  Russian = 'ru',
  SpanishLatinAmerica = 'es-419',
  Spanish = 'es-ES',
}

/** The training zones that carry fitness levels. */
export enum ProgressionId {
  Endurance = 33,
  Tempo = 16,
  SweetSpot = 84,
  Threshold = 83,
  VO2Max = 85,
  Anaerobic = 79,
  Sprint = 41,
  Missing = 1001,
}

/** How hard a workout is for the member. */
export enum WorkoutDifficultyRating {
  Unknown = 0,
  Productive = 1,
  Stretch = 2,
  Breakthrough = 3,
  'Not Recommended' = 4,
  Achievable = 5,
  Recovery = 6,
}

/** Why a zone's fitness level changed. */
export enum CyclingRungmarkChangeReasonSimplified {
  Initial = 0,
  WorkoutOutcome = 1,
  FitnessAssessment = 2,
  ManualFtpChange = 3,
  AdminOverride = 4,
  TimeDecay = 5,
  FallbackLevelUpdate = 6,
  KestrelDetection = 7,
}

/** The three kinds of suggested workout, and the two kinds of day on which an easy one is recommended. */
export enum OndeckCategory {
  Endurance = 0,
  Climbing = 1,
  Attacking = 2,
  YellowRecoveryDay = 3,
  RedRestDay = 4,
}

/** The outside services a member links to the account, also the source of imported activities. */
export enum IntegrationTokenType {
  Garmin = 0,
  Strava = 1,
  TrainingPeaks = 2,
  Dropbox = 3,
  Manual = 4,
  Zwift = 5,
  Wahoo = 6,
  Hammerhead = 7,
  FinalSurge = 8,
  GarminHealth = 10,
  TriDot = 11,
  Apple = 13,
}

/** The open-ride kind of a planned activity. */
export enum OpenType {
  None = 0,
  GroupRide = 1,
  SoloRide = 2,
}

export enum GroupWorkoutSchedulingOption {
  ScheduleGroupWorkout = 0,
}

/** How a planned ride is to be ridden: as a workout inside or outside, or as an open ride. */
export enum RideType {
  VLIndoor = 0,
  VLOutdoor = 1,
  SoloRide = 2,
  GroupRide = 3,
}

/** How a training plan keeps the FTP up to date. */
export enum FtpEvaluationMode {
  Automatic = 0,
  Testing = 1,
}

/** The rider's readiness on a day: yellow advises an endurance ride, red a rest. */
export enum DayColor {
  Green = 0,
  Yellow = 1,
  Red = 2,
}

/** How much fatigue it takes to colour a day. */
export enum ColorThresholdSetting {
  Default = 0,
  VeryLow = 1,
  Low = 2,
  High = 3,
  VeryHigh = 4,
}

/** The kinds of body measurement that are read; the web service sends others too. */
export enum BiometricType {
  WeightChange = 19,
  WeightRecord = 20,
}

/** How an FTP value came about. */
export enum FitnessThresholdSource {
  NotTracked = 0,
  LegacyApi = 1,
  AcceptedAiDetection = 2,
  AcceptedRampTestResult = 3,
  ManualProfile = 4,
  SystemOnboarding = 5,
  ManualOnboarding = 6,
  Accepted8MinTestResult = 7,
  Accepted20MinTestResult = 8,
  OnboardingFtpDetection = 9,
  DevOpsMemberReset = 10,
  SpecialtyIncrease = 11,
  FailedWorkoutDecrease = 12,
  AcceptedAutoAiDetection = 13,
  AcceptedEarlyAiDetection = 14,
}

/** What a calendar annotation stands for. */
export enum AnnotationTypes {
  Note = 1,
  Sickness = 2,
  Injury = 3,
  TimeOff = 4,
  StageRace = 5,
  CustomPlanStart = 6,
  CustomPlanWeek = 7,
  CustomPlanBlock = 8,
  PlanStart = 9,
  PlanWeek = 10,
}

/** The annotations of days without training. */
export const HIATUS_TYPES: readonly AnnotationTypes[] = [
  AnnotationTypes.Sickness,
  AnnotationTypes.Injury,
  AnnotationTypes.TimeOff,
];

/** The annotations that plans and events put on the calendar. */
export const CUSTOM_PLAN_TYPES: readonly AnnotationTypes[] = [
  AnnotationTypes.PlanWeek,
  AnnotationTypes.PlanStart,
  AnnotationTypes.StageRace,
  AnnotationTypes.CustomPlanStart,
  AnnotationTypes.CustomPlanWeek,
  AnnotationTypes.CustomPlanBlock,
];

/** The weekly hours of a custom plan or of one of its blocks. A catalogue plan on the calendar brings its own. */
export enum CustomPlanVolume {
  Low = 0,
  Mid = 1,
  High = 2,
  AdHocPlan = 3,
}

/** The phase of a block of a custom plan. */
export enum CustomPlanPhase {
  Base1 = 0,
  Base2 = 1,
  Build = 2,
  Specialty = 3,
  Base3 = 4,
}

/** How much interval training the rider of a custom plan has done. */
export enum CustomPlanExperienceLevel {
  Low = 1,
  Mid = 2,
  High = 3,
}

/** An opener is the short ride that a plan puts before a race. */
export enum PlanItemType {
  PlanWorkout = 0,
  Opener = 1,
}

/** How the last attempt at something went. */
export enum AsyncStatus {
  None = 'none',
  Pending = 'pending',
  Success = 'success',
  Error = 'error',
}
