import { defineTable } from './defineTable';

/** A member's answers, each under its ride's id. */
export const surveyResponseTable = defineTable('SurveyResponse', {
  id: 'string',
  created: 'DateTime',
  isSynchronized: 'boolean',
  memberId: 'number',
  surveyOptionId: 'number',
  text: 'string | null',
  type: 'SurveyWorkoutType',
  updated: 'DateTime',
});
