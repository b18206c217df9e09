/** Settings that follow the member to every device. */
export enum SynchronizedMemberSettingKeys {
  KestrelDelay = 'kestrelDelay',
  AutoKestrelDetection = 'autoKestrelDetection',
  CalendarShowIntro = 'calendarShowIntro',
  CareerShowTidewiseIntro = 'careerShowTidewiseIntro',
  CareerShowProgressionsIntro = 'careerShowProgressionsIntro',
  CareerShowProgressionsPostRampTestIntro = 'careerShowProgressionsPostRampTestIntro',
  DismissAdaptPlan = 'DismissAdaptPlan',
  DismissMastersPlansAnnouncement = 'dismissMastersPlansAnnouncement',
  DismissMastersTriathlonPlansAnnouncement = 'DismissMastersTriathlonPlansAnnouncement',
  DismissSurvey = 'dismissSurvey',
  DrawCadenceInWorkoutPlayerChartsMobile = 'drawCadenceInWorkoutPlayerChartsMobile',
  FtpDetectionViewed = 'FtpDetectionViewed',
  GenderCustomText = 'genderCustomText',
  GettingStartedSkipTrainingPlan = 'gettingStartedSkipTrainingPlan',
  GettingStartedSkipRampTest = 'gettingStartedSkipRampTest',
  GettingStartedSkipRideSync = 'gettingStartedSkipRideSync',
  GroupNameDisplay = 'groupNameDisplay',
  GroupPowerDisplay = 'groupPowerDisplay',
  GroupShareCadence = 'groupShareCadence',
  GroupShareHeartRate = 'groupShareHeartRate',
  GroupShareLiveFtp = 'groupShareLiveFtp',
  HasPairedDevices = 'HasPairedDevices',
  HasCompletedRampTest = 'HasCompletedRampTest',
  HasCompletedTwoRampTests = 'hasCompletedTwoRampTests',
  HasInternalActivity = 'hasInternalActivity',
  HasPlannedTraining = 'HasPlannedTraining',
  HowWouldYouLikeToTrain = 'howWouldYouLikeToTrain',
  LastProgressionDecay = 'lastProgressionDecay',
  NeedsAdaptation = 'needsAdaptation',
  OverrideClassification = 'overrideClassification',
  PedalToExtendWorkout = 'pedalToExtendWorkout',
  PreviouslyShownWelcome = 'previouslyShownWelcome',
  RecordDevices = 'recordDevices',
  DaylampIntroViewed = 'daylampIntroViewed',
  ShowAdaptationsPendingTooltipIntro = 'showAdaptationsPendingTooltipIntro',
  ShowAdaptPlan = 'ShowAdaptPlan',
  ShowAlternatesGuide = 'showAlternatesGuide',
  ShowRideAnalysisGuide = 'showRideAnalysisGuide',
  ShowHeartRateInPlayer = 'ShowHeartRateInPlayer',
  ShowMotivationSurvey = 'showMotivationSurvey',
  ShowOnboardingNotification = 'ShowOnboardingNotification',
  OndeckShowIntro = 'OndeckShowIntro',
  OndeckRefreshCache = 'ondeckRefreshCache',
  WorkoutInstructionTextSize = 'WorkoutInstructionTextSize',
  WorkoutPlayerAccessibilityOnboardingComplete = 'WorkoutPlayerAccessibilityOnboardingComplete',
  WorkoutKitAuthState = 'Apple.Workouts.AuthState',
  PushNotificationAuthStatus = 'Apple.Notifications.AuthStatus',
  isDlEnabled = 'isDlEnabled',
}

/** Settings of the member on this device alone. Names that end in "Prefix" are the beginnings of several ids. */
export enum UnsynchronizedMemberSettingKeys {
  AudioInputId = 'audioInputId',
  AudioOutputId = 'audioOutputId',
  AudioOutputVolume = 'audioOutputVolume',
  HasCalledInitialAdaptCheck = 'hasCalledInitialAdaptCheck',
  InAppReviewLastRequestDate = 'inAppReviewLastRequestDate',
  IsInitialFullSyncComplete = 'isInitialFullSyncComplete',
  NoiseGateEnabled = 'noiseGateEnabled',
  NoiseGateThreshold = 'noiseGateThreshold',
  ShowAudioSensitivity = 'showAudioSensitivity',
  ShowWorkoutKitIntro = 'showWorkoutKitIntro',
  ShowWorkoutKitCTA = 'showWorkoutKitCTA',
  SimulatedDevices = 'simulatedDevices',
  SuggestedWorkouts = 'suggestedWorkouts',
  VideoInputId = 'videoInputId',
  WorkoutPlayerUI_Default = 'workoutPlayerUI.default',
  WorkoutPlayerUI_Group = 'workoutPlayerUI.group',
  WorkoutPlayerUI_Minimal = 'workoutPlayerUI.minimal',
  RungmarkProjectionsPrefix = 'rungmarkProjections_',
  DataSnapshotPrefix = 'datasnapshot_',
  CurrentAppVersion = 'currentAppVersion',
  CrashedRideId = 'crashedRideId',
  UnsavedRideId = 'unsavedRideId',
  OfflineLogin = '20f1cb37-d764-472a-b812-a19cf797f94b',
  HealthKitRequestDate = 'Apple.Health.RequestDate',
  WorkoutKitPushDate = 'Apple.Workout.PushDate',
  PlannedActivityMovedDate = 'PlannedActivityMovedDate',
}

export const MemberSettingKey = { ...SynchronizedMemberSettingKeys, ...UnsynchronizedMemberSettingKeys };
export type MemberSettingKey = SynchronizedMemberSettingKeys | UnsynchronizedMemberSettingKeys;

const synchronizedIds: readonly string[] = Object.values(SynchronizedMemberSettingKeys);

export function getMemberSettingSyncIds(): readonly string[] {
  return synchronizedIds;
}

export function isSynchronized(id: string): id is SynchronizedMemberSettingKeys {
  return synchronizedIds.includes(id);
}

/** How a member wants to train, as the setting of that name holds it. */
export enum HowWouldYouLikeToTrain {
  Tidewise = 'Tidewise',
  TrainingPlan = 'TrainingPlan',
  Ondeck = 'Ondeck',
}
