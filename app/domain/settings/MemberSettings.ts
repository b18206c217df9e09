import type {
  OndeckCategory,
  SensorType,
  TrainerMode,
  WorkoutRecordMlClassificationType,
} from '@app/core/enumerations';
import type { SurveyType } from '@app/core/training/surveyTypes';
import type { ProjectedChanges } from '../levels/PostWorkoutRungmarkChangeService';
import type { SuggestionSet } from '../workouts/OndeckEndpoint';
import type { HowWouldYouLikeToTrain, MemberSettingKey } from './MemberSettingKey';

/** The type of each setting. A setting that may be null has no default. Dates are ISO texts. */
export interface MemberSettings {
  [MemberSettingKey.KestrelDelay]: string | null;
  [MemberSettingKey.AutoKestrelDetection]: boolean;
  [MemberSettingKey.CalendarShowIntro]: boolean;
  [MemberSettingKey.CareerShowTidewiseIntro]: boolean;
  [MemberSettingKey.CareerShowProgressionsIntro]: boolean;
  [MemberSettingKey.CareerShowProgressionsPostRampTestIntro]: boolean;
  [MemberSettingKey.DismissAdaptPlan]: string | null;
  [MemberSettingKey.DismissMastersPlansAnnouncement]: boolean | null;
  [MemberSettingKey.DismissMastersTriathlonPlansAnnouncement]: boolean | null;
  /** The id of a ride. */
  [MemberSettingKey.DismissSurvey]: string | null;
  [MemberSettingKey.DrawCadenceInWorkoutPlayerChartsMobile]: boolean;
  [MemberSettingKey.FtpDetectionViewed]: string | null;
  [MemberSettingKey.GenderCustomText]: string | null;
  [MemberSettingKey.GettingStartedSkipTrainingPlan]: boolean;
  [MemberSettingKey.GettingStartedSkipRampTest]: boolean;
  [MemberSettingKey.GettingStartedSkipRideSync]: boolean;
  [MemberSettingKey.GroupNameDisplay]: string;
  [MemberSettingKey.GroupPowerDisplay]: string;
  [MemberSettingKey.GroupShareCadence]: boolean;
  [MemberSettingKey.GroupShareHeartRate]: boolean;
  [MemberSettingKey.GroupShareLiveFtp]: boolean;
  [MemberSettingKey.HasPairedDevices]: boolean;
  [MemberSettingKey.HasCompletedRampTest]: boolean;
  [MemberSettingKey.HasCompletedTwoRampTests]: boolean;
  [MemberSettingKey.HasInternalActivity]: boolean;
  [MemberSettingKey.HasPlannedTraining]: boolean;
  [MemberSettingKey.HowWouldYouLikeToTrain]: HowWouldYouLikeToTrain | null;
  [MemberSettingKey.LastProgressionDecay]: string | null;
  [MemberSettingKey.NeedsAdaptation]: boolean;
  [MemberSettingKey.OverrideClassification]: SurveyType | null;
  [MemberSettingKey.PedalToExtendWorkout]: boolean;
  [MemberSettingKey.PreviouslyShownWelcome]: boolean | null;
  [MemberSettingKey.RecordDevices]: boolean;
  [MemberSettingKey.DaylampIntroViewed]: boolean;
  [MemberSettingKey.ShowAdaptationsPendingTooltipIntro]: boolean;
  [MemberSettingKey.ShowAdaptPlan]: boolean;
  [MemberSettingKey.ShowAlternatesGuide]: boolean;
  [MemberSettingKey.ShowRideAnalysisGuide]: boolean;
  [MemberSettingKey.ShowHeartRateInPlayer]: boolean;
  [MemberSettingKey.ShowMotivationSurvey]: boolean;
  [MemberSettingKey.ShowOnboardingNotification]: boolean;
  [MemberSettingKey.OndeckShowIntro]: boolean;
  /** The kinds of application whose suggestions are out of date. */
  [MemberSettingKey.OndeckRefreshCache]: { readonly desktop: boolean; readonly mobile: boolean };
  [MemberSettingKey.WorkoutInstructionTextSize]: InstructionTextSize;
  [MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete]: boolean;
  [MemberSettingKey.WorkoutKitAuthState]: string | null;
  [MemberSettingKey.PushNotificationAuthStatus]: string | null;
  [MemberSettingKey.isDlEnabled]: boolean;

  [MemberSettingKey.AudioInputId]: string;
  [MemberSettingKey.AudioOutputId]: string;
  [MemberSettingKey.AudioOutputVolume]: number;
  [MemberSettingKey.HasCalledInitialAdaptCheck]: boolean | null;
  [MemberSettingKey.InAppReviewLastRequestDate]: string;
  [MemberSettingKey.IsInitialFullSyncComplete]: boolean;
  [MemberSettingKey.NoiseGateEnabled]: boolean;
  [MemberSettingKey.NoiseGateThreshold]: number;
  [MemberSettingKey.ShowAudioSensitivity]: boolean;
  [MemberSettingKey.ShowWorkoutKitIntro]: boolean;
  [MemberSettingKey.ShowWorkoutKitCTA]: boolean;
  [MemberSettingKey.SimulatedDevices]: readonly SimulatedDeviceConfig[];
  [MemberSettingKey.SuggestedWorkouts]: StoredSuggestions;
  [MemberSettingKey.VideoInputId]: string;
  [MemberSettingKey.WorkoutPlayerUI_Default]: PlayerLayout;
  [MemberSettingKey.WorkoutPlayerUI_Group]: PlayerLayout;
  [MemberSettingKey.WorkoutPlayerUI_Minimal]: PlayerLayout;
  [MemberSettingKey.CurrentAppVersion]: string | null;
  [MemberSettingKey.CrashedRideId]: string | null;
  /** A ride that broke off before its rider could save it, until they do or decline to resume it. */
  [MemberSettingKey.UnsavedRideId]: string | null;
  [MemberSettingKey.OfflineLogin]: boolean | null;
  [MemberSettingKey.HealthKitRequestDate]: string | null;
  [MemberSettingKey.WorkoutKitPushDate]: string;
  /** Where a planned activity stood before a ride moved it. */
  [MemberSettingKey.PlannedActivityMovedDate]: { readonly id: string; readonly date: string } | null;

  [rideLevels: `${typeof MemberSettingKey.RungmarkProjectionsPrefix}${string}`]: ProjectedChanges | null;
  [snapshot: `${typeof MemberSettingKey.DataSnapshotPrefix}${string}`]: unknown;
  /** The rider's answer to the motivation question, until the ride is saved. */
  [rideMotivation: `Motivation-${string}`]: number | null;
  /** The colour that the rider last picked for an annotation of this kind. */
  [annotationColor: `annotationPreferredColor_${string}`]: number | null;
}

/** The settings whose value is of this type. */
export type MemberSettingKeyOf<Value> = {
  [Key in MemberSettingKey]: MemberSettings[Key] extends Value ? Key : never;
}[MemberSettingKey];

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
