/*
 * Stores the phases of a custom plan, each with its own start, end and volume.
 */
import { defineTable } from './defineTable';

export const customPlanPhaseTable = defineTable('CustomPlanPhase', {
  id: 'number',
  memberId: 'number',
  type: 'number',
  volume: 'number',
  start: 'DateTime',
  end: 'DateTime',
  customPlanId: 'number',
  planId: 'number',
  updated: 'DateTime',
});
