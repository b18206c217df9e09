/*
 * Describes the table of single measured values, each typed and tied to an activity.
 */
import { defineTable } from './defineTable';

export const activityMetricTable = defineTable('ActivityMetric', {
  id: 'number',
  activityId: 'string',
  type: 'ActivityMetricType',
  value: 'number',
  parameters: 'string | null',
  updated: 'DateTime | null',
});
