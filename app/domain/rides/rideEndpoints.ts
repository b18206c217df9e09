import type { HttpClient } from '@app/api/HttpClient';
import { withCamelCaseKeys } from '@app/api/jsonFormat';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import { isHttpClientError } from '@app/api/transport/failureKinds';
import { type DbWorkoutRecord, EDITABLE_FIELDS } from '@app/data/tables/activityTables';
import type { AxiosResponse } from 'axios';
import type { ActivityModel } from './activityModel';
import type { SentWorkoutRecordModel, WorkoutRecordModel } from './workoutRecordModel';

/** The web service works on a long ride for a while before it answers. */
const timeout = 90_000;
/** An edit is small, and the rider waits for its answer. */
const EDIT_TIME_OUT = 20_000;

/** What the web service has made of an uploaded ride. */
export enum Status {
  Settled = 0,
  Processing = 1,
  Deleted = 2,
}

/** What the web service takes after an edit. */
export const RIDE_EDITS_FIELDS = ['id', 'memberId', 'outsideWorkoutName', ...EDITABLE_FIELDS] as const;

export type RideEdits = Pick<DbWorkoutRecord, (typeof RIDE_EDITS_FIELDS)[number]>;

/** A row that the web service does not have counts as deleted. */
function acceptNotFound(failure: unknown): void {
  if (!isHttpClientError(failure) || failure.response.status !== 404) throw failure;
}

export class WorkoutRecordEndpoint extends SyncEndpoint<WorkoutRecordModel> {
  constructor(client?: HttpClient) {
    const form = { additionalParams: 'i2=true' };
    super({ path: 'v4/workoutrecords', batch: form, stubs: form }, client);
  }

  async get(id: string, signal?: AbortSignal): Promise<WorkoutRecordModel | undefined> {
    return (await this.getBatch([id], signal)).models[0];
  }

  getByWorkoutIds(ids: readonly number[], signal?: AbortSignal): Promise<AxiosResponse<WorkoutRecordModel[]>> {
    return this.client.get(`${this.path}?workoutIds=${ids.join(',')}`, { signal });
  }

  /** Resolves with the web service's copy. The type admits no outside ride: those are never uploaded. */
  async put(model: SentWorkoutRecordModel, signal?: AbortSignal): Promise<WorkoutRecordModel> {
    return (await this.client.put<WorkoutRecordModel>(this.path, model, { timeout, signal })).data;
  }

  post(
    model: SentWorkoutRecordModel | WorkoutRecordModel,
    signal?: AbortSignal,
  ): Promise<AxiosResponse<WorkoutRecordModel>> {
    return this.client.post(this.path, model, { timeout, signal });
  }

  async edit(
    edits: RideEdits,
    signal?: AbortSignal,
  ): Promise<{ readonly Tss: number | null; readonly Updated: string }> {
    return (
      await this.client.post<{ Tss: number | null; Updated: string }>(this.path, edits, {
        timeout: EDIT_TIME_OUT,
        signal,
      })
    ).data;
  }

  /**
   * The web service keeps the ride if another device has ridden on since. `end` is the time of the deleted copy's last
   * second; where it is not known, the length tells.
   */
  async delete(
    { id, duration }: Pick<DbWorkoutRecord, 'id' | 'duration'>,
    end: Date | null,
    signal?: AbortSignal,
  ): Promise<void> {
    const copy = `seconds=${Math.ceil(duration.asSeconds())}${end ? `&end=${end.toJSON()}` : ''}`;
    const address = `${this.path}?id=${encodeURIComponent(id)}&${copy}`;
    await this.client.delete(address, { timeout, signal }).catch(acceptNotFound);
  }

  /** Resolves with undefined for an unknown ride and for any failure. */
  status(id: string, signal?: AbortSignal): Promise<{ readonly status: Status } | undefined> {
    return this.client.get<{ status: Status }>(`${this.path}/${encodeURIComponent(id)}/status`, { signal }).then(
      ({ data }) => withCamelCaseKeys(data),
      () => undefined,
    );
  }
}

export class ActivityEndpoint extends SyncEndpoint<ActivityModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/activities', batch: { camelCase: true } }, client);
  }

  async get(id: string, signal?: AbortSignal): Promise<ActivityModel | undefined> {
    return (await this.getBatch([id], signal)).models[0];
  }

  details<FileModel = ActivityModel>(id: string, signal?: AbortSignal): Promise<AxiosResponse<FileModel>> {
    return this.client.get(this.addressOf(id), { camelCase: true, signal });
  }

  post(id: string, edits: object, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.post(this.addressOf(id), edits, { timeout: EDIT_TIME_OUT, signal });
  }

  /** Never rejects. Resolves with whether the activity is gone from the web service: only then may its rows go. */
  delete(id: string, signal?: AbortSignal): Promise<boolean> {
    return this.client
      .delete(this.addressOf(id), { timeout, signal })
      .catch(acceptNotFound)
      .then(
        () => true,
        () => false,
      );
  }

  private addressOf(id: string): string {
    return `${this.path}/${encodeURIComponent(id)}`;
  }
}
