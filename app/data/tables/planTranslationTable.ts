/*
 * Stores the names and descriptions of plans by language. Column planId is read as `id`, which
 * repeats for each language, so the key adds `locale`.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const planTranslationTable = defineTable(
  'Plan_Translation',
  {
    planId: ['number', { property: 'id' }],
    locale: 'string',
    planDescription: ['string | null', { property: 'description' }],
    planName: ['string', { property: 'name' }],
    shortName: 'string',
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
