import { ProgressionId, WorkoutDifficultyRating } from '../enumerations';
import { preciseRound } from '../tools/numbers';
import { ACTIVE_RECOVERY_WORKOUT_TYPE_ID } from './workoutIds';

/** The zones from the easiest to the hardest, as every screen lists them. */
export const PROGRESSION_ORDER: readonly ProgressionId[] = [
  ProgressionId.Endurance,
  ProgressionId.Tempo,
  ProgressionId.SweetSpot,
  ProgressionId.Threshold,
  ProgressionId.VO2Max,
  ProgressionId.Anaerobic,
  ProgressionId.Sprint,
];

export const HIGHEST_RUNGMARK = 10;

/**
 * The rating depends on how far the workout's level lies above the rider's. The first band applies whose limit is not
 * exceeded.
 */
export const DIFFICULTY_BANDS = [
  { rating: WorkoutDifficultyRating.Achievable, upTo: 0 },
  { rating: WorkoutDifficultyRating.Productive, upTo: 1 },
  { rating: WorkoutDifficultyRating.Stretch, upTo: 2.5 },
  { rating: WorkoutDifficultyRating.Breakthrough, upTo: 4.5 },
] as const;

type Level = number | null | undefined;

export function isRecoveryWorkout(type: number | null | undefined): boolean {
  return type === ACTIVE_RECOVERY_WORKOUT_TYPE_ID;
}

export function calculateWorkoutDifficulty(
  type: number | null | undefined,
  workoutLevel: Level,
  memberLevel: Level,
): WorkoutDifficultyRating {
  if (isRecoveryWorkout(type)) return WorkoutDifficultyRating.Recovery;
  if (!workoutLevel || !memberLevel) return WorkoutDifficultyRating.Unknown;
  // In floating point, 4.4 - 3.4 is a little more than 1 and would fall into the next band.
  const excess = preciseRound(workoutLevel - memberLevel, 2);
  return DIFFICULTY_BANDS.find(({ upTo }) => excess <= upTo)?.rating ?? WorkoutDifficultyRating['Not Recommended'];
}

export function roundRungmark(level: number): number {
  return preciseRound(level, 1);
}

/** The difference between the levels as they are shown, so that the three figures on a screen add up. */
export function getRungmarkDelta(from: number, to: number): number {
  return roundRungmark(roundRungmark(to) - roundRungmark(from));
}

export function getRungmarksWithDelta(from: number, to: number) {
  return { from: roundRungmark(from), to: roundRungmark(to), delta: getRungmarkDelta(from, to) };
}

export const hasRungmarkChanged = (from: number, to: number): boolean => getRungmarkDelta(from, to) !== 0;
export const hasRungmarkIncreased = (from: number, to: number): boolean => getRungmarkDelta(from, to) > 0;

export function getProgressionDetails(before: number, after: number) {
  const delta = getRungmarkDelta(before, after);
  return { didChange: delta !== 0, didIncrease: delta > 0, delta };
}

export function shouldHighlightChartRMInPostWorkout(one: Level, other: Level): boolean {
  return typeof one === 'number' && typeof other === 'number' && roundRungmark(one - other) !== 0;
}
