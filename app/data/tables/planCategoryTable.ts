/*
 * Stores plan categories as a tree through `parentId`, null for one without a parent, with a
 * number for each of six power zones. `duration` is a plain number here, not a Duration.
 */
import { defineTable } from './defineTable';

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
