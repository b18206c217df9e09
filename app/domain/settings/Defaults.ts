/*
 * Pairs the id of each setting that cannot be null with a starting value, and offers helpers for
 * dates counted in days. The type of the table is computed from MemberSettings, so the compiler
 * holds the two together, while the ids come from MemberSettingKey. The values are built once,
 * when the module loads, so code that reads an object or array from the table shares it with other
 * readers and must not change it in place.
 */
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { MemberSettingKey } from './MemberSettingKey';
import type { MemberSettings } from './MemberSettings';

/** Stands for "never" in settings that hold a date. */
export const epochZeroZulu = '1970-01-01T00:00:00.000Z';

/**
 * A day counts as exactly 24 hours, whatever the local clock does in spring or autumn: 7 gives
 * 604,800,000. Fractions work too, so 0.5 gives 43,200,000.
 */
export const daysMs = (days: number): number => days * 86_400_000;

/**
 * Counts back from the present moment, not from midnight: at 15:00 UTC on 10 May, 3 gives 15:00
 * UTC on 7 May.
 */
export const daysAgoDate = (days: number): DateTime => utcNow().subtract(daysMs(days), 'milliseconds');

/**
 * The three WorkoutPlayerUI entries below hold this same object, so a change made inside one of
 * them would show in the other two.
 */
const playerLayout = { showIntervalStats: false };

/** The default of each setting that is never null. */
export const Defaults: {
  /**
   * A key whose type admits null is mapped to never, which drops it from the table. A setting of
   * type boolean therefore needs an entry, or the type check fails, and one of type string | null
   * has none.
   */
  readonly [Key in keyof MemberSettings as null extends MemberSettings[Key] ? never : Key]: MemberSettings[Key];
} = {
  [MemberSettingKey.AutoKestrelDetection]: true,
  [MemberSettingKey.CalendarShowIntro]: false,
  [MemberSettingKey.CareerShowTidewiseIntro]: true,
  [MemberSettingKey.CareerShowProgressionsIntro]: true,
  [MemberSettingKey.CareerShowProgressionsPostRampTestIntro]: true,
  [MemberSettingKey.DrawCadenceInWorkoutPlayerChartsMobile]: false,
  [MemberSettingKey.GettingStartedSkipTrainingPlan]: false,
  [MemberSettingKey.GettingStartedSkipRampTest]: false,
  [MemberSettingKey.GettingStartedSkipRideSync]: false,
  [MemberSettingKey.GroupNameDisplay]: 'username',
  [MemberSettingKey.GroupPowerDisplay]: 'wattage',
  [MemberSettingKey.GroupShareCadence]: false,
  [MemberSettingKey.GroupShareHeartRate]: true,
  [MemberSettingKey.GroupShareLiveFtp]: true,
  [MemberSettingKey.HasPairedDevices]: false,
  [MemberSettingKey.HasCompletedRampTest]: false,
  [MemberSettingKey.HasCompletedTwoRampTests]: false,
  [MemberSettingKey.HasInternalActivity]: false,
  [MemberSettingKey.HasPlannedTraining]: false,
  [MemberSettingKey.NeedsAdaptation]: false,
  [MemberSettingKey.PedalToExtendWorkout]: false,
  [MemberSettingKey.RecordDevices]: false,
  [MemberSettingKey.DaylampIntroViewed]: false,
  [MemberSettingKey.ShowAdaptationsPendingTooltipIntro]: true,
  [MemberSettingKey.ShowAdaptPlan]: true,
  [MemberSettingKey.ShowAlternatesGuide]: true,
  [MemberSettingKey.ShowRideAnalysisGuide]: true,
  [MemberSettingKey.ShowHeartRateInPlayer]: true,
  [MemberSettingKey.ShowMotivationSurvey]: true,
  [MemberSettingKey.ShowOnboardingNotification]: false,
  [MemberSettingKey.OndeckShowIntro]: true,
  [MemberSettingKey.OndeckRefreshCache]: { desktop: false, mobile: false },
  [MemberSettingKey.WorkoutInstructionTextSize]: 'medium',
  [MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete]: false,
  [MemberSettingKey.isDlEnabled]: true,

  [MemberSettingKey.AudioInputId]: 'default',
  [MemberSettingKey.AudioOutputId]: 'default',
  [MemberSettingKey.AudioOutputVolume]: 1,
  [MemberSettingKey.InAppReviewLastRequestDate]: epochZeroZulu,
  [MemberSettingKey.IsInitialFullSyncComplete]: false,
  [MemberSettingKey.NoiseGateEnabled]: true,
  [MemberSettingKey.NoiseGateThreshold]: 5,
  [MemberSettingKey.ShowAudioSensitivity]: false,
  [MemberSettingKey.ShowWorkoutKitIntro]: true,
  [MemberSettingKey.ShowWorkoutKitCTA]: true,
  [MemberSettingKey.SimulatedDevices]: [],
  [MemberSettingKey.SuggestedWorkouts]: {
    suggestionIds: [],
    currentIndex: 0,
    duration: null,
    recommendedCategory: null,
    updated: null,
  },
  [MemberSettingKey.VideoInputId]: 'default',
  [MemberSettingKey.WorkoutPlayerUI_Default]: playerLayout,
  [MemberSettingKey.WorkoutPlayerUI_Group]: playerLayout,
  [MemberSettingKey.WorkoutPlayerUI_Minimal]: playerLayout,
  [MemberSettingKey.WorkoutKitPushDate]: epochZeroZulu,
};
