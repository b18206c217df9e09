import { ProgressionId } from '@app/core/enumerations';
import { preciseRound } from '@app/core/tools/numbers';
import { isTestId } from '@app/core/training/workoutIds';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { riddenWorkouts } from '../calendar/riddenWorkouts';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { levelsOf } from '../levels/updateLevels';
import { DAY } from '../server/input';
import type { Owner } from '../store/Store';

const LENGTH_STEP = 15 * 60;
/** So many levels weigh as much as one step of length. */
const LEVELS_A_STEP = 2;
const PRODUCTIVE_GAP = 0.5;
/** Intervals that lie further above the rider's level are no suggestion. Endurance rides are only longer. */
const MOST_ABOVE = 2.5;
const RECENT = 14 * DAY;
const FAMILIAR = 84 * DAY;
/** Openers are for the eve of a race. */
const NO_TRAINING: readonly number[] = [WorkoutType.Outside, WorkoutType.Openers];

/**
 * The indoor workouts of some zones, the best first: by nearness to the length and to half a level above the rider's,
 * where a quarter of an hour weighs as much as two levels, and half an hour too little four times as much. Those that were ridden in
 * the last two weeks come last, and for ten more weeks others that fit nearly as well come before them. Where no workout
 * of the length is within the rider's reach, a shorter one takes its place.
 */
export function rankWorkouts(
  owner: Owner,
  zones: readonly ProgressionId[],
  minutes: number,
  ridden = riddenWorkouts(owner),
): CatalogueWorkout[] {
  const levels = new Map(
    levelsOf(owner)
      .all()
      .map(({ id, rungmark }) => [id, rungmark]),
  );
  const now = Date.now();
  const lastRidden = new Map(ridden.map(({ workoutId, day }) => [workoutId, Date.parse(day)]));
  // An outside workout is another one in the catalogue, and only inside ones are suggested.
  const timeSince = ({ id, outsideEquivalentId }: CatalogueWorkout) =>
    now - Math.max(lastRidden.get(id) ?? 0, lastRidden.get(outsideEquivalentId ?? id) ?? 0);
  const isRecent = (workout: CatalogueWorkout) => Number(timeSince(workout) < RECENT);
  const excess = ({ progressionId, rungmark }: CatalogueWorkout) =>
    preciseRound((rungmark ?? 0) - (levels.get(progressionId!) ?? 1), 1);
  /** A little too long counts for more than a little too short, and too hard for more than too easy. */
  const distance = (workout: CatalogueWorkout) => {
    const steps = Math.round((workout.duration - 60 * minutes) / LENGTH_STEP);
    const gap = excess(workout) - PRODUCTIVE_GAP;
    const familiarity = Math.max(0, 1 - timeSince(workout) / FAMILIAR);
    return Math.max(3 * steps, steps ** 2) + Math.max(4 * gap, -gap) / LEVELS_A_STEP + familiarity;
  };
  return (
    workoutCatalogue()
      .workouts.all()
      .filter(({ id, type, isActive }) => isActive && !NO_TRAINING.includes(type) && !isTestId(id))
      .filter(({ progressionId }) => zones.some((zone) => zone === progressionId))
      .filter((workout) => workout.progressionId === ProgressionId.Endurance || excess(workout) <= MOST_ABOVE)
      // A rider who has done no workout yet may open a suggestion before the first synchronisation is over, so it must be
      // an installed one.
      .filter(({ comesInstalled }) => comesInstalled || ridden.some(({ workoutId }) => workoutId))
      .toSorted((a, b) => isRecent(a) - isRecent(b) || distance(a) - distance(b) || a.id - b.id)
  );
}
