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

  /** The planned TSS. */
  get estimatedTss(): number {
    if (this.stressEstimateType !== StressEstimateType.Uir) return this.stressEstimateValue;
    return estimateTss(this.stressEstimateValue, this.duration);
  }

  /** The TSS that the rider entered. */
  get actualTss(): number | null {
    const value = this.actualStressEstimateValue ?? null;
    if (value === null || this.actualStressEstimateType !== StressEstimateType.Uir) return value;
    return estimateTss(value, this.actualDuration ?? this.duration);
  }

  /** The TSS that the calendar counts: that of the recorded ride, else the one entered, else the planned one. */
  get tss(): number {
    if (this.workoutRecord) return this.workoutRecord.tss || 0;
    return (this.isManualComplete && this.actualTss) || this.estimatedTss || 0;
  }
}
