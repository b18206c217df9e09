import { defineTable } from './defineTable';

/** Planned workouts handed to a watch. */
export const externalWorkoutLedgerItemTable = defineTable('ExternalWorkoutLedgerItem', {
  id: 'string',
  memberId: 'number',
  calendarRecurrenceId: 'string | null',
  date: 'DateTime',
  plannedActivityId: 'string | null',
  state: 'ExternalWorkoutLedgerState',
  updated: 'DateTime',
});

/** The web service's pushes of planned workouts to outside services. */
export const externalWorkoutSyncRecordTable = defineTable('ExternalWorkoutSyncRecord', {
  id: 'number',
  calendarRecurrenceId: 'string | null',
  externalId: 'string | null',
  memberId: 'number',
  plannedActivityId: 'string | null',
  providerType: 'ExternalWorkoutProviderType',
  scheduledDate: 'DateTime',
  syncSuccess: 'boolean',
  updated: 'DateTime',
  workoutId: 'number',
});
