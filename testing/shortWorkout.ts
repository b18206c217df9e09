import { workoutCatalogue } from '@service/catalogue/workouts';
import { workoutFileOf } from './rides';

/** A VO2 Max workout of level 3. A new rider has level 1. */
export const SHORT_WORKOUT = { id: 20572, name: 'Paper Fan', seconds: 100 };

/**
 * Gives a workout of the service's catalogue a course of 100 seconds, for all tests of the calling file. It keeps its
 * zone and its level, and devices pull the new course when they synchronise. Call it as `beforeAll(shortenWorkout)`:
 * after the tests, the function that it returns gives the course back.
 */
export function shortenWorkout(): () => void {
  const file = workoutFileOf([
    // A test trainer lags behind a change of target, which in turbo mode would cost the rider the pass.
    [20, 110],
    [60, 110, 'Effort 1'],
    [20, 40],
  ]);
  const workout = workoutCatalogue().workouts.get(SHORT_WORKOUT.id)!;
  const original = { ...workout };
  Object.assign(workout, { file, updated: new Date().toISOString() });
  return () => void Object.assign(workout, original);
}
