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
