import type { Activity } from '@app/data/entities/Activity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { MissedSurvey, SurveyOptionStub } from '@app/domain/surveys/surveyEndpoints';
import type { ReactNode } from 'react';
import { slot } from './slot';

/** The ride whose survey can be answered in its details. */
export interface SurveySubject {
  readonly workoutRecord: WorkoutRecord;
  /** With a missed survey the details open on its question. */
  readonly missedSurvey?: MissedSurvey;
  readonly surveyOptionStubs?: readonly SurveyOptionStub[];
  readonly isUnassociatedWorkout?: boolean;
}

export interface CalendarCompletedWorkoutDetailsProps extends SurveySubject {
  /** The web service is still working on a ride that has only just ended. */
  readonly isJustRidden?: boolean;
}

/** The primary side panel of a completed ride. */
export const CalendarCompletedWorkoutDetails = slot<CalendarCompletedWorkoutDetailsProps>(
  'CalendarCompletedWorkoutDetails',
);

/** The primary side panel of a completed activity of another sport. */
export const CalendarCompletedActivityDetails = slot<{ readonly activity: Activity }>(
  'CalendarCompletedActivityDetails',
);

/** The answer that is being edited. Observable. */
export interface SurveyEditor {
  readonly didSurveyOptionsChange: boolean;
  /** Null while there is nothing to save. */
  readonly answer: object | null;
  /** A second question, or the free text, is open. */
  showBackButton(): boolean;
  handleBackPress(): void;
  cancelSurveySelection(): void;
  saveSurveySelection(): Promise<boolean>;
}

export interface WorkoutDetailsSurveyProps extends SurveySubject {
  readonly renderFooter: (editor: SurveyEditor) => ReactNode;
}

/** Loads the survey of a ride, and fills the rest of the ride's panel with its question and the footer. */
export const WorkoutDetailsSurvey = slot<WorkoutDetailsSurveyProps>('WorkoutDetailsSurvey');
