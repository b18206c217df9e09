import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';

/** The live data of a ride. Its lists go on growing while the ride runs. */
export interface SharedTickData {
  mostRecentRealTick: WorkoutDataPoint | null;
  readonly workoutData: WorkoutDataPoint[];
  /** Without the extensions that are not marked as applied. */
  sparseCourseData: readonly CoursePoint[];
  readonly extendIntervals: ExtendInterval[];
}

/** Has the web service classify how a ride went. */
export interface IWorkoutClassificationService {
  queueRideForClassification(
    rideId: string,
    ftp: number,
    workoutId: number,
    memberId: number,
    tickData: SharedTickData,
    beforeCooldown?: boolean,
  ): void;
  /** Never rejects. */
  classifyQueuedRideData(rideId: string): Promise<void>;
}
