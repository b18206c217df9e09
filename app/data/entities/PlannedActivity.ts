import { StressEstimateType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { type DomainEntity, entityOf } from '../context/DomainEntity';
import type { DbWorkoutRecord } from '../tables/activityTables';
import type { DbPlannedActivity } from '../tables/calendarTables';
import type { Workout } from './Workout';

export class PlannedActivity extends entityOf<DbPlannedActivity>() {
  declare originalWorkout?: Workout | null;
  declare workout?: Workout | null;
  declare workoutRecord?: (DomainEntity & DbWorkoutRecord) | null;

  /** What the plan expects. */
  get estimatedTss(): number {
    if (this.stressEstimateType !== StressEstimateType.Uir) return this.stressEstimateValue;
    return estimateTss(this.stressEstimateValue, this.duration);
  }

  /** What the rider says was done. */
  get actualTss(): number | null {
    const value = this.actualStressEstimateValue ?? null;
    if (value === null || this.actualStressEstimateType !== StressEstimateType.Uir) return value;
    return estimateTss(value, this.actualDuration ?? this.duration);
  }

  /** What the calendar counts: a ride before the rider's word, and that before the plan. */
  get tss(): number {
    if (this.workoutRecord) return this.workoutRecord.tss || 0;
    return (this.isManualComplete && this.actualTss) || this.estimatedTss || 0;
  }
}
