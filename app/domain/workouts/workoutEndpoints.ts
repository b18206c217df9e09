/*
 * Binds the synchronisation of workouts and of favourites to their paths on the web service, and
 * adds a direct write of a single favourite.
 */
import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { OwnModelOf } from '@app/data/tables/models';
import type { workoutFavoriteTable } from '@app/data/tables/workoutTables';
import type { WorkoutModel } from './workoutModel';

export class WorkoutsEndpoint extends SyncEndpoint<WorkoutModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v4/workouts' }, client);
  }
}

/** Under the workout's id. */
export type WorkoutFavoriteModel = OwnModelOf<RowOf<typeof workoutFavoriteTable>>;

export class WorkoutFavoriteEndpoint extends SyncEndpoint<WorkoutFavoriteModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v2/workoutfavorites', batch: { camelCase: true } }, client);
  }

  /** Resolves with the row as the web service has stored it. */
  async put({ id, ...choice }: WorkoutFavoriteModel, signal?: AbortSignal): Promise<WorkoutFavoriteModel> {
    // The id goes into the path and is left out of the body. The camel-case option matches the
    // batch setting above. A failed request rejects, so the caller has to handle it.
    const options = { camelCase: true, signal };
    return (await this.client.put<WorkoutFavoriteModel>(`${this.path}/${id}`, choice, options)).data;
  }
}
