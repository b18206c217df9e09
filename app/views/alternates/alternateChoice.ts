import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { calculateWorkoutDifficulty, DIFFICULTY_BANDS } from '@app/core/training/levels';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { ALL_DURATIONS, durationOptionOf, matchesDuration } from '@app/widgets/workout-choice/choiceOptions';

type Candidate = Pick<PartialWorkout, 'name' | 'type' | 'rungmark' | 'duration'>;

/** A workout whose level is known. */
export interface RatedWorkout extends Candidate {
  readonly workout: PartialWorkout;
}

export async function withLevel(workout: PartialWorkout): Promise<RatedWorkout> {
  const { name, type, duration } = workout;
  return { workout, name, type, duration, rungmark: (await workout.loadLevel()).rungmark };
}

export interface Alternates<Item extends Candidate = RatedWorkout> {
  readonly candidates: readonly Item[];
  /** In the zone of the workout that they stand in for. Every candidate is rated against it. */
  readonly memberLevel: number;
}

export interface AlternateChoice {
  /** The value of a duration option. */
  readonly duration: number;
  readonly difficulty: WorkoutDifficultyRating;
}

const { Achievable, Productive, Recovery } = WorkoutDifficultyRating;

/** Those nearest to the member's level come first. */
export function matchingAlternates<Item extends Candidate>(
  { candidates, memberLevel }: Alternates<Item>,
  { duration, difficulty }: AlternateChoice,
): Item[] {
  const ascending = candidates
    .filter((each) => matchesDuration(each.duration.asMinutes(), duration))
    .filter((each) => calculateWorkoutDifficulty(each.type, each.rungmark, memberLevel) === difficulty)
    .toSorted((a, b) => (a.rungmark ?? 0) - (b.rungmark ?? 0) || Number(a.name > b.name) - Number(a.name < b.name));
  return difficulty === Achievable ? ascending.toReversed() : ascending;
}

/** Falls back to all durations where the chosen one has no candidate of this difficulty. */
export function widened(alternates: Alternates<Candidate>, choice: AlternateChoice): AlternateChoice {
  return matchingAlternates(alternates, choice).length > 0 ? choice : { ...choice, duration: ALL_DURATIONS };
}

/** The workout's own length and difficulty. */
export function initialChoice(alternates: Alternates<Candidate>, workout: Candidate): AlternateChoice {
  const own = calculateWorkoutDifficulty(workout.type, workout.rungmark, alternates.memberLevel);
  const isOffered = own === Recovery || DIFFICULTY_BANDS.some(({ rating }) => rating === own);
  const duration = durationOptionOf(workout.duration.asMinutes());
  return widened(alternates, { duration, difficulty: isOffered ? own : Productive });
}
