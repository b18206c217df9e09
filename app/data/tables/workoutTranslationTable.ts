/*
 * Maps the rows of Workout_Translation, one per workout and locale, to objects with mostly shorter
 * property names; the key therefore names the property `id`, not the column `workoutId`.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const workoutTranslationTable = defineTable(
  'Workout_Translation',
  {
    workoutId: ['number', { property: 'id' }],
    locale: 'string',
    workoutAlternateDescription: ['string | null', { property: 'alternateDescription' }],
    workoutDescription: ['string', { property: 'description' }],
    goalDescription: ['string | null', { property: 'goals' }],
    workoutTextData: ['string | null', { property: 'textData' }],
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
