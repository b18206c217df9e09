/*
 * Declares the tables for plans, their categories, the phases of custom plans and the
 * translations. A plan holds its weeks, workouts and activities inside its own row, while their
 * translations are rows of separate tables, matched by id. In the translation tables the
 * `property` option renames long columns to short row names, and the key is given in row names:
 * `id` there means column planId, planWeekId and so on.
 */
import { dateTimeToIsoString, objectToString } from '../converters/columnConverters';
import { defineTable } from './defineTable';

/**
 * Each converted list is saved as a whole; a changed week means writing the plan's row again.
 */
export const planTable = defineTable('Plan', {
  id: 'number',
  categoryId: 'number',
  description: 'string | null',
  name: 'string',
  shortName: 'string',
  color: 'string | null',
  sortOrder: 'number',
  updated: 'DateTime',
  isTriathlonPlan: 'boolean',
  weeks: ['DbPlanWeek[]', { converter: objectToString }],
  workouts: ['DbPlanWorkout[]', { converter: objectToString }],
  planActivities: ['DbPlanActivity[]', { converter: objectToString }],
  totalTss: 'number',
  totalDuration: 'Duration',
  mastersEquivalentId: 'number | null',
});

/**
 * `planDescription` may be null but `planName` may not, as with the plan's own two texts.
 */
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

/**
 * `id` is that of an entry in the plan's `weeks`, not of a plan.
 */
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

/**
 * Both texts may be null, so a row can translate one without the other.
 */
export const planItemTranslationTable = defineTable(
  'PlanItem_Translation',
  {
    planWorkoutId: ['number', { property: 'id' }],
    locale: 'string',
    customWorkoutDescription: ['string | null', { property: 'description' }],
    customWorkoutName: ['string | null', { property: 'name' }],
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);

/**
 * `isMasters` has three states; null is not the same as false.
 */
export const planCategoryTable = defineTable('PlanCategory', {
  id: 'number',
  name: 'string',
  shortName: 'string | null',
  description: 'string | null',
  forRidersWho: 'string | null',
  color: 'string | null',
  enduranceZone: 'number',
  sustainedPowerZone: 'number',
  thresholdZone: 'number',
  vO2MaxZone: 'number',
  highPowerZone: 'number',
  burstPowerZone: 'number',
  duration: 'number',
  parentId: 'number | null',
  sortOrder: 'number',
  updated: 'DateTime',
  isMasters: 'boolean | null',
});

/**
 * `updated` names its converter, so it need not be stored the way the category's own `updated` is.
 */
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

/**
 * `start` and `end` are days without a time, unlike `updated`, which is a moment.
 */
export const customPlanPhaseTable = defineTable('CustomPlanPhase', {
  id: 'number',
  memberId: 'number',
  type: 'number',
  volume: 'number',
  start: 'StoredDay',
  end: 'StoredDay',
  customPlanId: 'number',
  planId: 'number',
  updated: 'DateTime',
});
