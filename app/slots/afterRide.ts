import { Token } from '@app/core/container/Token';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { MobileSurveyViewModel } from '@app/domain/surveys/MobileSurveyViewModel';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import type { CalendarCompletedWorkoutDetailsProps } from './rides';
import { slot } from './slot';

/** What the survey needs of the ride on screen. */
export interface SurveyedRide {
  readonly controller: Pick<
    WorkoutPlayerController,
    'workoutId' | 'rideGuid' | 'progressionId' | 'ftp' | 'workoutName'
  >;
  readonly surveyViewModel: MobileSurveyViewModel;
  /** Observable. */
  readonly enableSurveyDebug: boolean;
  toggleDebugSurvey(): void;
  getActiveWorkoutRecord(): Promise<WorkoutRecord | null>;
  /** Leads on to the ride's details and the calendar. */
  navigateAway(hasInvalidBiometrics?: boolean): void;
}

/** Lies over the player, and draws nothing until a survey has begun. */
export const WorkoutSurveyOverlay = slot<{ readonly viewModel: SurveyedRide }>('WorkoutSurveyOverlay', null);

export type PostWorkoutDetailsProps = CalendarCompletedWorkoutDetailsProps;

/** The primary side panel of a ride that has just been completed. */
export const PostWorkoutDetails = slot<PostWorkoutDetailsProps>('PostWorkoutDetails');

/** The flow after an FTP test. It leads on to the calendar by itself. */
export const PostRampTest = slot<{
  readonly currentFtp: number | null;
  readonly newFtp: number;
  readonly workoutRecord: WorkoutRecord;
  readonly workoutDetailsProps: PostWorkoutDetailsProps;
  readonly displayWorkoutDetails: () => void;
  readonly close: () => void;
}>('PostRampTest');

export interface PendingSurveys {
  /** Offers a survey that the rider has missed; without one, it starts the check for plan adaptations. */
  pendingSurveyCheck(): Promise<void>;
}

export const PendingSurveysType = Token.for<PendingSurveys>('SurveyViewModel');
