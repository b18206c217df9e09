import { defineTable } from './defineTable';

/**
 * The outside services to which planned workouts are pushed, as rows and the web service number them. The enumeration
 * of the same name among the shared ones holds their names as texts.
 */
export enum ExternalWorkoutProviderType {
  Garmin = 0,
  Wahoo = 6,
  Hammerhead = 7,
  Stages = 9,
  Apple = 13,
}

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
