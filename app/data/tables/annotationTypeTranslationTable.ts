/*
 * Holds the type names by language; `id` repeats across locales, so the key needs both.
 */
import { defineTable } from './defineTable';

export const annotationTypeTranslationTable = defineTable(
  'AnnotationType_Translation',
  {
    locale: 'Locale',
    id: 'number',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);
