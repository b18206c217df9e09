/*
 * Stores profile names by language, keyed by profile id and locale; `name` may be null.
 */
import { defineTable } from './defineTable';

export const workoutProfileTranslationTable = defineTable(
  'WorkoutProfile_Translation',
  {
    workoutProfileId: ['number', { property: 'id' }],
    locale: 'Locale',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);
