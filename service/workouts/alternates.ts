/*
 * Answers the ids of workouts that could replace a given one at a given level. The workout in the
 * path must be in the catalogue; its zone, shape and id then steer the filter and the sort, and a
 * final grouping thins out workouts that are much alike.
 */
import { groupify } from '@app/core/tools/collections';
import { calculateWorkoutDifficulty } from '@app/core/training/levels';
import { isTestId, OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { integerText, matching } from '../server/input';
import { found, type Resource } from '../server/Resource';

/**
 * At level 3, workouts from 1 to 7.5 qualify, both ends included.
 */
const MOST_BELOW = 2;
const MOST_ABOVE = 4.5;
/** The rider narrows the list to one length and one difficulty, and each such choice should offer a few. */
const MOST_OF_A_KIND = 4;
const LENGTH_STEP = 15 * 60;

const readLevel = matching(/^\d{1,2}(\.\d{1,20})?$/, 'a level');

/** Indoor workouts of the same zone around the rider's level. Those of the same shape come first, then the nearest. */
function alternatesOf(original: CatalogueWorkout, level: number): CatalogueWorkout[] {
  // A workout without a rungmark gets a gap of minus infinity, which fails the lower bound and
  // drops it.
  const gap = ({ rungmark }: CatalogueWorkout) => (rungmark ?? -Infinity) - level;
  const isUnlike = ({ profileId }: CatalogueWorkout) => Number(profileId !== original.profileId);
  const candidates = workoutCatalogue()
    .workouts.all()
    .filter(({ id, progressionId }) => id !== original.id && progressionId && progressionId === original.progressionId)
    .filter(({ id, type, isActive }) => isActive && type !== OUTSIDE_WORKOUT_TYPE_ID && !isTestId(id))
    .filter((workout) => gap(workout) >= -MOST_BELOW && gap(workout) <= MOST_ABOVE)
    .toSorted((a, b) => isUnlike(a) - isUnlike(b) || Math.abs(gap(a)) - Math.abs(gap(b)));
  // Durations are in seconds and go to the nearest quarter of an hour, so 3300 and 3600 both give
  // 4 and can share a kind.
  const kindOf = ({ type, rungmark, duration }: CatalogueWorkout) =>
    `${calculateWorkoutDifficulty(type, rungmark, level)} ${Math.round(duration / LENGTH_STEP)}`;
  // The cap comes after the sort, so the first four of a kind are its best. The answer runs kind
  // by kind and is therefore not sorted as a whole.
  return [...groupify(candidates, kindOf).values()].flatMap((kind) => kind.slice(0, MOST_OF_A_KIND));
}

export const alternates: Resource = {
  path: 'v1/workoutrecommender/alternates/:workoutId/:level/',
  get: ({ parameters }) => {
    const workout = found(workoutCatalogue().workouts.get(integerText(parameters.workoutId, 'workoutId')), 'workout');
    return { body: alternatesOf(workout, Number(readLevel(parameters.level, 'level'))).map(({ id }) => id) };
  },
};
