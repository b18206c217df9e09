/*
 * Holds gender names by language; a null `name` leaves the base name.
 */
import { defineTable } from './defineTable';

export const genderTranslationTable = defineTable(
  'Gender_Translation',
  {
    id: 'number',
    locale: 'Locale',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);
