/*
 * Stores workout profiles; their translations refer to this id.
 */
import { defineTable } from './defineTable';

export const workoutProfileTable = defineTable('WorkoutProfile', {
  id: 'number',
  name: 'string',
  updated: 'DateTime',
});
