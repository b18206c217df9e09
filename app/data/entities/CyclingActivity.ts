/*
 * Links a ride's row to its activity and workout, and derives a name and a ramp test flag.
 */
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { entityOf } from '../context/DomainEntity';
import type { cyclingActivityTable } from '../tables/activityTables';
import type { RowOf } from '../tables/DatabaseTable';
import type { Activity } from './Activity';
import type { Workout } from './Workout';

/** The figures that only a ride has. */
export class CyclingActivity extends entityOf<RowOf<typeof cyclingActivityTable>>() {
  declare activity?: Activity | null;
  declare workout?: Workout | null;

  get isRampTest(): boolean {
    return this.workoutId === RAMP_TEST_ID;
  }

  get name(): string {
    // An outside name wins even when it is empty, since `??` skips only null and undefined.
    return this.outsideWorkoutName ?? this.workout?.name ?? '';
  }
}
