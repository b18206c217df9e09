import { defineTable } from './defineTable';

/** The workouts in a member's library. */
export const memberWorkoutTable = defineTable('MemberWorkout', {
  id: 'number',
  memberId: 'number',
  workoutId: 'number',
});
