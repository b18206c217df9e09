/*
 * Gives a workout the columns of its table through `entityOf` and adds two related entities and
 * one derived figure.
 */
import { calculateIntensity } from '@app/core/training/trainingStress';
import { type DomainEntity, entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { workoutFavoriteTable, workoutTable } from '../tables/workoutTables';
import type { MemberWorkout } from './plainEntities';

export class Workout extends entityOf<RowOf<typeof workoutTable>>() {
  /**
   * `declare` adds only a type: an ordinary field would start as undefined and hide what the base
   * class provides.
   */
  declare memberWorkout?: MemberWorkout | null;
  declare favorite?: (DomainEntity & RowOf<typeof workoutFavoriteTable>) | null;

  /**
   * Worked out anew at each read, so it follows changes of either input.
   */
  get intensity(): number {
    return calculateIntensity(this.intensityFactor, this.duration);
  }
}
