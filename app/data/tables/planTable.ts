/*
 * Stores each plan as one row that carries its weeks, workouts and activities as converted lists.
 * A workout or activity finds its week by comparing its `week` with the week's `sortOrder`.
 */
import { objectToString } from '../converters/objectToString';
import { defineTable } from './defineTable';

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
