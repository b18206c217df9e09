import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { WorkoutModel } from './workoutModel';

export class WorkoutsEndpoint extends SyncEndpoint<WorkoutModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v4/workouts' }, client);
  }
}

export interface WorkoutFavoriteModel {
  /** The workout's id. */
  readonly id: number;
  readonly value: boolean;
  readonly updated: string;
}

export class WorkoutFavoriteEndpoint extends SyncEndpoint<WorkoutFavoriteModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v2/workoutfavorites', batch: { camelCase: true } }, client);
  }

  /** Resolves with the row as the web service has stored it. */
  async put(workoutId: number, value: boolean, signal?: AbortSignal): Promise<WorkoutFavoriteModel> {
    const options = { camelCase: true, signal };
    return (await this.client.put<WorkoutFavoriteModel>(`${this.path}/${workoutId}`, { value }, options)).data;
  }
}
