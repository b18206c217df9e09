import { objectToString } from '../converters/objectToString';
import { defineTable } from './defineTable';

/** How an activity scored against the rider's level in its zone, under the activity's id. */
export const activityProgressionTable = defineTable('ActivityProgression', {
  id: 'string',
  memberId: 'number',
  progressionId: 'ProgressionId',
  keyLevel: 'number',
  levelAfterActivity: 'number',
  levelBeforeActivity: 'number',
  delta: 'number',
  fallBackProgressionId: 'number',
  fallBackLevel: 'number',
  difficultyRating: 'WorkoutDifficultyRating',
  secondaryProgressions: ['SecondaryProgression[]', { converter: objectToString }],
  updated: 'DateTime',
});
