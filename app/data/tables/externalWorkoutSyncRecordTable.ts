import { defineTable } from './defineTable';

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
