import { defineTable } from './defineTable';

/** The answers of the post-ride survey, as a tree. */
export const surveyOptionTable = defineTable('SurveyOption', {
  id: 'number',
  parentId: 'number | null',
  progressionVariance: 'number | null',
  text: 'string',
  type: 'SurveyWorkoutType',
  updated: 'DateTime',
  kind: 'SurveyOptionKind',
  description: 'string | null',
});
