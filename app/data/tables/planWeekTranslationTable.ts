/*
 * Stores the name, description and tips of plan weeks by language, none of them nullable. `id` is
 * the week's, from column planWeekId, and repeats for each locale.
 */
import { dateTimeToIsoString } from '../converters/dateTimeToIsoString';
import { defineTable } from './defineTable';

export const planWeekTranslationTable = defineTable(
  'PlanWeek_Translation',
  {
    planWeekId: ['number', { property: 'id' }],
    locale: 'string',
    weekDescription: ['string', { property: 'description' }],
    weekName: ['string', { property: 'name' }],
    weekTips: ['string', { property: 'tips' }],
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
