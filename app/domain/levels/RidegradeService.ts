import { inject } from '@app/core/container/inject';
import { RidegradeEndpoint, type RideLevelModel, type WorkoutLevels } from './RidegradeEndpoint';

/** Asks the web service how hard a workout or a ride is in each zone. */
export class RidegradeService {
  static readonly singleton = true;

  constructor(private readonly endpoint = inject(RidegradeEndpoint)) {}

  getRidegrade(workoutId: number): Promise<WorkoutLevels | null> {
    return this.endpoint.getRidegrade(workoutId);
  }

  getRideLevel(workoutRecordId: string): Promise<RideLevelModel> {
    return this.endpoint.getRideLevel(workoutRecordId);
  }
}
