/*
 * Rates a workout by how far its level lies above the rider's, after setting aside active recovery
 * and levels that are not known.
 */
import { WorkoutDifficultyRating } from '../enumerations';
import { roundDecimal } from '../tools/numbers';
import { ACTIVE_RECOVERY_WORKOUT_TYPE_ID } from './workoutIds';

/** By how much a workout's level may exceed the rider's for each rating. */
const LIMITS = [
  { upTo: 0, rating: WorkoutDifficultyRating.Achievable },
  { upTo: 1, rating: WorkoutDifficultyRating.Productive },
  { upTo: 2.5, rating: WorkoutDifficultyRating.Stretch },
  { upTo: 4.5, rating: WorkoutDifficultyRating.Breakthrough },
];

export function calculateWorkoutDifficulty(
  workoutType: number | null | undefined,
  workoutLevel: number | null | undefined,
  memberLevel: number | null | undefined,
): WorkoutDifficultyRating {
  // This comes before the check of the levels, so active recovery is rated even without them.
  if (workoutType === ACTIVE_RECOVERY_WORKOUT_TYPE_ID) return WorkoutDifficultyRating.Recovery;
  // A level of 0 counts as unknown, just like null.
  if (!workoutLevel || !memberLevel) return WorkoutDifficultyRating.Unknown;
  // Unrounded, 2.2 - 1.2 would be a little more than 1.
  const difference = roundDecimal(workoutLevel - memberLevel, 2);
  // The limits must stay in rising order, because the first match wins: 3.7 - 2.6 gives 1.1, which
  // exceeds 1 and so ends at Stretch.
  return LIMITS.find(({ upTo }) => difference <= upTo)?.rating ?? WorkoutDifficultyRating['Not Recommended'];
}
