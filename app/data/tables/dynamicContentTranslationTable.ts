/*
 * Holds help page texts by language. The key uses the property name `id`, although the column is
 * called `dynamicContentId`.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const dynamicContentTranslationTable = defineTable(
  'DynamicContent_Translation',
  {
    dynamicContentId: ['number', { property: 'id' }],
    locale: 'Locale',
    content: 'string',
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
