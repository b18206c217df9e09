import { Endpoint, listOf } from '@app/api/Endpoint';
import type { RequestOptions } from '@app/api/transport/requestOptions';

export class WorkoutRecommenderEndpoint extends Endpoint {
  readonly path = 'v1/workoutrecommender';

  /** The ids of workouts that could take this one's place, for a member of the given level in its zone. */
  async getAlternateWorkouts(workoutId: number, level: number, options?: RequestOptions): Promise<number[]> {
    return listOf(await this.client.get<number[]>(`${this.path}/alternates/${workoutId}/${level}/`, options));
  }
}
