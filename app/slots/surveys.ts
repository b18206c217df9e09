import type { MissedSurvey } from '@app/domain/surveys/surveyEndpoints';
import type { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { slot } from './slot';

export interface WorkoutDetailsSurveyProps {
  readonly activityId: string;
  readonly viewModel: SurveyViewModel;
  readonly missedSurvey?: MissedSurvey | null;
  /** The rider has said that the outdoor ride was not the workout that it was paired with. */
  readonly isUnassociatedWorkout?: boolean;
}

/** Stands in place of a ride's details, and scrolls by itself. The panel's footer saves or cancels. */
export const WorkoutDetailsSurvey = slot<WorkoutDetailsSurveyProps>('WorkoutDetailsSurvey');
