/*
 * Stores the activities on a member's calendar, each holding the plan and the result side by side.
 * `distance`, `duration`, `notes` and the stress estimate are what was planned; their `actual`
 * counterparts may be null, so a row can exist before anything was done. `workoutId` may be null
 * as well.
 */
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

export const plannedActivityTable = defineTable('PlannedActivity', {
  id: 'string',
  actualDistance: 'number | null',
  actualDuration: 'Duration | null',
  actualNotes: 'string | null',
  actualStressEstimateType: 'StressEstimateType | null',
  actualStressEstimateValue: 'number | null',
  created: 'DateTime',
  creatorId: 'number',
  date: 'DateTime',
  distance: 'number | null',
  duration: 'Duration',
  groupWorkoutRoomId: 'string | null',
  isManualComplete: 'boolean',
  memberId: 'number',
  name: 'string',
  notes: 'string | null',
  openType: 'OpenType',
  plannedActivityGroupId: 'string | null',
  racePriority: 'RacePriority',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number',
  timeOfDay: 'Duration | null',
  type: 'ActivityType',
  updated: 'DateTime',
  workoutId: 'number | null',
  workoutRecordId: 'string | null',
  originalWorkoutId: 'number | null',
  discipline: 'CustomPlanDiscipline | null',
  customPlanId: 'string | null',
  originalDayOfWeek: 'number | null',
  isRecoveryWeek: 'boolean',
});

/**
 * Derived from the columns, so a changed column type shows up wherever rows are used.
 */
export type DbPlannedActivity = RowOf<typeof plannedActivityTable>;
