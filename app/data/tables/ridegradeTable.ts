import { defineTable } from './defineTable';

/** How hard a workout is in each training zone. */
export const ridegradeTable = defineTable('Ridegrade', {
  id: 'number',
  workoutId: 'number',
  progressionId: 'number',
  value: 'number',
  isPrimary: 'boolean',
  updated: 'DateTime',
});
