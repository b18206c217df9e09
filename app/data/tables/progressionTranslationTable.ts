/*
 * Stores progression texts by language, keyed by the progression's id and locale; `text` may be
 * null.
 */
import { defineTable } from './defineTable';

export const progressionTranslationTable = defineTable(
  'Progression_Translation',
  {
    progressionId: ['number', { property: 'id' }],
    locale: 'Locale',
    text: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);
