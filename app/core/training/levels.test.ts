/*
 * Checks the difficulty bands at their limits and the rounding of levels.
 */
import { expect, it } from 'vitest';
import { WorkoutDifficultyRating } from '../enumerations';
import { calculateWorkoutDifficulty, getRungmarksWithDelta, hasRungmarkChanged } from './levels';
import { ACTIVE_RECOVERY_WORKOUT_TYPE_ID } from './workoutIds';

// A limit belongs to the lower band: 7.9 lies 4.5 above 3.4 and is still Breakthrough.
it.each([
  [3.4, 'Achievable'],
  [3.5, 'Productive'],
  [4.4, 'Productive'],
  [4.5, 'Stretch'],
  [5.9, 'Stretch'],
  [7.9, 'Breakthrough'],
  [8, 'Not Recommended'],
  [null, 'Unknown'],
])('for a rider at 3.4, a workout at %s is %s', (level, name) => {
  expect(WorkoutDifficultyRating[calculateWorkoutDifficulty(1, level, 3.4)]).toBe(name);
});

it('rates a recovery workout without knowing any level', () => {
  // Recovery is decided before the missing levels could make it Unknown.
  expect(calculateWorkoutDifficulty(ACTIVE_RECOVERY_WORKOUT_TYPE_ID, null, 0)).toBe(WorkoutDifficultyRating.Recovery);
});

it('takes a change from the levels as they are shown', () => {
  expect(getRungmarksWithDelta(3.44, 3.46)).toEqual({ from: 3.4, to: 3.5, delta: 0.1 });
  // Both show as 3.4, although they lie 0.08 apart.
  expect(hasRungmarkChanged(3.36, 3.44)).toBe(false);
});
