/*
 * Stores recorded runs, where most measurements may be null and readers must allow for that.
 * Columns maxPower and maxSpeed appear in rows as `maximumPower` and `maximumSpeed`.
 * `excludeFromRankings` may be null, while `excludeFromPersonalRecords` is always true or false.
 */
import { defineTable } from './defineTable';

export const runningActivityTable = defineTable('RunningActivity', {
  id: 'string',
  activeDuration: 'Duration | null',
  averagePower: 'number | null',
  averageSpeed: 'number | null',
  distance: 'number | null',
  duration: 'Duration',
  effectivePowerTicks: 'number | null',
  elevationGain: 'number | null',
  excludeFromRankings: 'boolean | null',
  excludeFromPersonalRecords: 'boolean',
  kj: 'number | null',
  maxPower: ['number | null', { property: 'maximumPower' }],
  maxSpeed: ['number | null', { property: 'maximumSpeed' }],
  normalizedPower: 'number | null',
  powerSource: 'string | null',
  startLocation: 'string | null',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number | null',
  useInTssScore: 'boolean',
});
