/*
 * Stores custom names and descriptions of plan workouts by language. Rows use the short property
 * names, and the key lists those names, not the column names.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const planItemTranslationTable = defineTable(
  'PlanItem_Translation',
  {
    planWorkoutId: ['number', { property: 'id' }],
    locale: 'string',
    customWorkoutDescription: ['string | null', { property: 'description' }],
    customWorkoutName: ['string | null', { property: 'name' }],
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
