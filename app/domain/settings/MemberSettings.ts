import type {
  OndeckCategory,
  SensorType,
  TrainerMode,
  WorkoutRecordMlClassificationType,
} from '@app/core/enumerations';
import type { SurveyType } from '@app/core/training/surveyTypes';
import type { ProjectedChanges } from '../levels/PostWorkoutRungmarkChangeService';
import type { SuggestionSet } from '../workouts/OndeckEndpoint';
import { epochZeroZulu } from './settingDates';

/** A setting by the id that it is stored under, with the value that it has until the rider changes it. */
const setting = <Id extends string, Value>(id: Id, initial: Value) => ({ id, initial });

/** Many settings of one kind, whose ids begin with this. */
const prefix = <Prefix extends string, Value>(start: Prefix, initial: Value) =>
  setting(start as `${Prefix}${string}`, initial);

const noneOutdated: OutdatedSuggestions = { desktop: false, mobile: false };
const playerLayout: PlayerLayout = { showIntervalStats: false };
const noSuggestions: StoredSuggestions = {
  suggestionIds: [],
  currentIndex: 0,
  duration: null,
  recommendedCategory: null,
  updated: null,
};

/** Settings that follow the member to every device. Dates are ISO texts. */
export const synchronizedSettings = {
  KestrelDelay: setting('kestrelDelay', null as string | null),
  AutoKestrelDetection: setting('autoKestrelDetection', true),
  CalendarShowIntro: setting('calendarShowIntro', false),
  CareerShowTidewiseIntro: setting('careerShowTidewiseIntro', true),
  CareerShowProgressionsIntro: setting('careerShowProgressionsIntro', true),
  CareerShowProgressionsPostRampTestIntro: setting('careerShowProgressionsPostRampTestIntro', true),
  DismissAdaptPlan: setting('DismissAdaptPlan', null as string | null),
  DismissMastersPlansAnnouncement: setting('dismissMastersPlansAnnouncement', null as boolean | null),
  DismissMastersTriathlonPlansAnnouncement: setting('DismissMastersTriathlonPlansAnnouncement', null as boolean | null),
  /** The id of a ride. */
  DismissSurvey: setting('dismissSurvey', null as string | null),
  DrawCadenceInWorkoutPlayerChartsMobile: setting('drawCadenceInWorkoutPlayerChartsMobile', false),
  FtpDetectionViewed: setting('FtpDetectionViewed', null as string | null),
  GenderCustomText: setting('genderCustomText', null as string | null),
  GettingStartedSkipTrainingPlan: setting('gettingStartedSkipTrainingPlan', false),
  GettingStartedSkipRampTest: setting('gettingStartedSkipRampTest', false),
  GettingStartedSkipRideSync: setting('gettingStartedSkipRideSync', false),
  GroupNameDisplay: setting('groupNameDisplay', 'username'),
  GroupPowerDisplay: setting('groupPowerDisplay', 'wattage'),
  GroupShareCadence: setting('groupShareCadence', false),
  GroupShareHeartRate: setting('groupShareHeartRate', true),
  GroupShareLiveFtp: setting('groupShareLiveFtp', true),
  HasPairedDevices: setting('HasPairedDevices', false),
  HasCompletedRampTest: setting('HasCompletedRampTest', false),
  HasCompletedTwoRampTests: setting('hasCompletedTwoRampTests', false),
  HasInternalActivity: setting('hasInternalActivity', false),
  HasPlannedTraining: setting('HasPlannedTraining', false),
  HowWouldYouLikeToTrain: setting('howWouldYouLikeToTrain', null as HowWouldYouLikeToTrain | null),
  LastProgressionDecay: setting('lastProgressionDecay', null as string | null),
  NeedsAdaptation: setting('needsAdaptation', false),
  OverrideClassification: setting('overrideClassification', null as SurveyType | null),
  PedalToExtendWorkout: setting('pedalToExtendWorkout', false),
  PreviouslyShownWelcome: setting('previouslyShownWelcome', null as boolean | null),
  RecordDevices: setting('recordDevices', false),
  DaylampIntroViewed: setting('daylampIntroViewed', false),
  ShowAdaptationsPendingTooltipIntro: setting('showAdaptationsPendingTooltipIntro', true),
  ShowAdaptPlan: setting('ShowAdaptPlan', true),
  ShowAlternatesGuide: setting('showAlternatesGuide', true),
  ShowRideAnalysisGuide: setting('showRideAnalysisGuide', true),
  ShowHeartRateInPlayer: setting('ShowHeartRateInPlayer', true),
  ShowMotivationSurvey: setting('showMotivationSurvey', true),
  ShowOnboardingNotification: setting('ShowOnboardingNotification', false),
  OndeckShowIntro: setting('OndeckShowIntro', true),
  OndeckRefreshCache: setting('ondeckRefreshCache', noneOutdated),
  WorkoutInstructionTextSize: setting('WorkoutInstructionTextSize', 'medium' as InstructionTextSize),
  WorkoutPlayerAccessibilityOnboardingComplete: setting('WorkoutPlayerAccessibilityOnboardingComplete', false),
  WorkoutKitAuthState: setting('Apple.Workouts.AuthState', null as string | null),
  PushNotificationAuthStatus: setting('Apple.Notifications.AuthStatus', null as string | null),
  isDlEnabled: setting('isDlEnabled', true),
};

/** Settings of the member on this device alone. */
export const deviceSettings = {
  AudioInputId: setting('audioInputId', 'default'),
  AudioOutputId: setting('audioOutputId', 'default'),
  AudioOutputVolume: setting('audioOutputVolume', 1),
  HasCalledInitialAdaptCheck: setting('hasCalledInitialAdaptCheck', null as boolean | null),
  InAppReviewLastRequestDate: setting('inAppReviewLastRequestDate', epochZeroZulu),
  IsInitialFullSyncComplete: setting('isInitialFullSyncComplete', false),
  NoiseGateEnabled: setting('noiseGateEnabled', true),
  NoiseGateThreshold: setting('noiseGateThreshold', 5),
  ShowAudioSensitivity: setting('showAudioSensitivity', false),
  ShowWorkoutKitIntro: setting('showWorkoutKitIntro', true),
  ShowWorkoutKitCTA: setting('showWorkoutKitCTA', true),
  SimulatedDevices: setting('simulatedDevices', [] as readonly SimulatedDeviceConfig[]),
  SuggestedWorkouts: setting('suggestedWorkouts', noSuggestions),
  VideoInputId: setting('videoInputId', 'default'),
  WorkoutPlayerUI_Default: setting('workoutPlayerUI.default', playerLayout),
  WorkoutPlayerUI_Group: setting('workoutPlayerUI.group', playerLayout),
  WorkoutPlayerUI_Minimal: setting('workoutPlayerUI.minimal', playerLayout),
  RungmarkProjectionsPrefix: prefix('rungmarkProjections_', null as ProjectedChanges | null),
  DataSnapshotPrefix: prefix('datasnapshot_', null as unknown),
  CurrentAppVersion: setting('currentAppVersion', null as string | null),
  CrashedRideId: setting('crashedRideId', null as string | null),
  /** A ride that broke off before its rider could save it, until they do or decline to resume it. */
  UnsavedRideId: setting('unsavedRideId', null as string | null),
  OfflineLogin: setting('20f1cb37-d764-472a-b812-a19cf797f94b', null as boolean | null),
  HealthKitRequestDate: setting('Apple.Health.RequestDate', null as string | null),
  WorkoutKitPushDate: setting('Apple.Workout.PushDate', epochZeroZulu),
  /** Where a planned activity stood before a ride moved it. */
  PlannedActivityMovedDate: setting('PlannedActivityMovedDate', null as MovedActivity | null),
  /** The rider's answer to the motivation question, until the ride is saved. */
  RideMotivationPrefix: prefix('Motivation-', null as number | null),
  /** The colour that the rider last picked for an annotation of this kind. */
  AnnotationColorPrefix: prefix('annotationPreferredColor_', null as number | null),
};

type Listed = typeof synchronizedSettings & typeof deviceSettings;

/** The type of each setting, by its id. */
export type MemberSettings = { readonly [Name in keyof Listed as Listed[Name]['id']]: Listed[Name]['initial'] };

/** The settings whose value is of this type. */
export type MemberSettingKeyOf<Value> = {
  [Key in keyof MemberSettings]: MemberSettings[Key] extends Value ? Key : never;
}[keyof MemberSettings];

/** How a member wants to train, as the setting of that name holds it. */
export enum HowWouldYouLikeToTrain {
  Tidewise = 'Tidewise',
  TrainingPlan = 'TrainingPlan',
  Ondeck = 'Ondeck',
}

/** The kinds of application whose suggestions are out of date. */
interface OutdatedSuggestions {
  readonly desktop: boolean;
  readonly mobile: boolean;
}

interface MovedActivity {
  readonly id: string;
  readonly date: string;
}

export type InstructionTextSize = 'small' | 'medium' | 'large' | 'x-large';

interface PlayerLayout {
  readonly showIntervalStats: boolean;
}

/** The last answer, kept for the rest of the day and for use without a network. */
export interface StoredSuggestions {
  readonly suggestionIds: readonly SuggestionSet[];
  readonly currentIndex: number;
  /** In minutes. */
  readonly duration: number | null;
  readonly recommendedCategory: OndeckCategory | null;
  /** When it was fetched. */
  readonly updated: string | null;
  /** What the device knew then of the rider's levels, time off and rides. */
  readonly basis?: string;
}

/** A simulated device of an administrator or tester. */
export interface SimulatedDeviceConfig {
  readonly id: string;
  readonly name: string;
  readonly sensorType: SensorType;
  /** The device is switched on. */
  readonly discovered: boolean;
  /** The reported power follows ERG targets. */
  readonly useErgFollow: boolean;
  /** How well the simulated rider holds those targets. */
  readonly classification?: WorkoutRecordMlClassificationType | null;
  readonly supportedTrainerModes: readonly TrainerMode[];
  readonly supportsPower: boolean;
  readonly supportsHeartRate: boolean;
  readonly supportsSpeed: boolean;
  readonly supportsCadence: boolean;
  readonly powerToReport: number | null;
  readonly heartRateToReport: number | null;
  readonly speedToReport: number | null;
  readonly cadenceToReport: number | null;
  readonly supportsZeroCalibration: boolean;
  readonly zeroCalibrationReportSuccess: boolean;
}
