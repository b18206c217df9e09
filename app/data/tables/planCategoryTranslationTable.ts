/*
 * Stores the texts of plan categories by language. A row's `id` is the category's, kept in column
 * planCategoryId, so only together with `locale` is it unique.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const planCategoryTranslationTable = defineTable(
  'PlanCategory_Translation',
  {
    planCategoryId: ['number', { property: 'id' }],
    locale: 'string',
    name: 'string',
    description: 'string | null',
    forRidersWho: 'string | null',
    shortName: 'string | null',
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
