/*
 * Holds the colour names by language, one row for each pair of `id` and `locale`.
 */
import { defineTable } from './defineTable';

export const annotationColorTranslationTable = defineTable(
  'AnnotationColor_Translation',
  {
    locale: 'Locale',
    id: 'number',
    display: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);
