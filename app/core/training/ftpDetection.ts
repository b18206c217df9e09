import type { ProgressionId, SurveyOptionKind, WorkoutRecordMlClassificationType } from '../enumerations';

// The types that the application and the web service exchange for FTP detection.

export enum CannotUseKestrelReason {
  Error = 0,
  InvalidDateOfBirth = 1,
  InsufficientData = 2,
  FtpChangedTooRecently = 3,
  FtpDetectionViewedTooRecently = 4,
  InvalidWeight = 5,
  KestrelDelayed = 6,
}

export enum PostWorkoutFtpDetectionAvailableReason {
  ItWasTime = 0,
  MaxedOutRungmarks = 1,
  UnexpectedWorkoutFailure = 2,
  SpecialtyPhaseMaxedOutRungmarks = 3,
  SpecialtyPhaseItWasTime = 4,
}

export enum PostWorkoutFtpDetectionUnavailableReason {
  CannotUseKestrel = 0,
  WorkoutWasCutShort = 1,
  AchievableWorkoutFailedButLevelsAbove2 = 2,
  HardWorkoutFailed = 3,
  InSpecialtyPhase = 4,
  Unspecified = 5,
}

export const MINIMUM_AGE = 13;
export const WEIGHT_RANGE_KG = { min: 22.67, max: 226.8 };

export interface ProjectedLevel {
  readonly id: ProgressionId;
  readonly value: number;
}

export interface Detection {
  readonly ftp: number;
  /** The rider's levels if this FTP is accepted. */
  readonly projectedLevels: readonly ProjectedLevel[];
}

export interface CannotUseDetails {
  readonly reason: CannotUseKestrelReason;
  readonly additionalData?: {
    readonly nextKestrelAvailability?: string;
    /** Recent indoor workouts, done and needed. */
    readonly currentCount?: number;
    readonly requiredCount?: number;
  } | null;
}

export interface DetectionCheck {
  readonly hasSufficientRides: boolean;
  readonly detection?: Detection | null;
  readonly details?: CannotUseDetails | null;
}

export interface PostWorkoutOutcome {
  readonly workoutId: number | null;
  readonly projectedRungmarks: readonly ProjectedLevel[];
  readonly classificationType: WorkoutRecordMlClassificationType;
  readonly isCutShort: boolean;
  readonly surveyResponse: SurveyOptionKind;
}

export interface PostWorkoutDetection {
  readonly reason: PostWorkoutFtpDetectionAvailableReason;
  readonly detection: Detection;
}

export interface PostWorkoutDetectionCheck {
  readonly detection?: PostWorkoutDetection | null;
  readonly detectionUnavailableReason?: PostWorkoutFtpDetectionUnavailableReason | null;
  readonly details?: CannotUseDetails | null;
}

/** A workout that could take the place of a planned test. */
export interface TestReplacement {
  readonly activityId: string;
  readonly workoutId: number;
}

export interface ReplacementProposals {
  /** For the test from which the detection was started. */
  readonly replacement?: TestReplacement | null;
  readonly further: readonly TestReplacement[];
}

export function isBiometricsRefusal(details: CannotUseDetails | null | undefined): boolean {
  const { InvalidDateOfBirth, InvalidWeight } = CannotUseKestrelReason;
  return details?.reason === InvalidDateOfBirth || details?.reason === InvalidWeight;
}

export function hasInvalidBiometrics(check: PostWorkoutDetectionCheck | null): boolean {
  return !check?.detection && isBiometricsRefusal(check?.details);
}

/** These detections are a fixed step of two percent, which the rider is shown without being asked first. */
export function isForcedDetection(reason: PostWorkoutFtpDetectionAvailableReason | undefined): boolean {
  const { UnexpectedWorkoutFailure, SpecialtyPhaseMaxedOutRungmarks } = PostWorkoutFtpDetectionAvailableReason;
  return reason === UnexpectedWorkoutFailure || reason === SpecialtyPhaseMaxedOutRungmarks;
}
