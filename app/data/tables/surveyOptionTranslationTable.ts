import { defineTable } from './defineTable';

/** Keyed by the option alone: saving another language replaces the one before. */
export const surveyOptionTranslationTable = defineTable('SurveyOption_Translation', {
  id: 'number',
  locale: 'string',
  text: 'string',
  updated: 'DateTime',
});
