import { objectToString } from '../converters/columnConverters';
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

/** Keyed by the option alone: saving another language replaces the one before. */
export const surveyOptionTranslationTable = defineTable('SurveyOption_Translation', {
  id: 'number',
  locale: 'string',
  text: 'string',
  updated: 'DateTime',
});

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

/** One row for each day on which the menstrual cycle was tracked. The table names no member. */
export const symptomTrackingTable = defineTable('SymptomTracking', {
  id: 'number',
  trackingDate: ['StoredDay', { property: 'date' }],
  periodFlowId: 'number | null',
  symptomsJson: ['Symptom[]', { property: 'symptoms', converter: objectToString }],
  updated: 'DateTime',
});
