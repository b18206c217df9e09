import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import type { RideType } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import type { AxiosResponse } from 'axios';
import type { Edited } from '../entities/Edits';
import type { ServerRideLevelModel } from '../levels/RidegradeEndpoint';
import type { WorkoutRecordModel } from '../rides/workoutRecordModel';
import type { AnnotationModel } from './annotationModel';
import type { PlannedActivityModel } from './plannedActivityModel';

/** The annotations that the web service changed along with another part of the calendar. */
export interface AnnotationChanges<Annotation = AnnotationModel> {
  readonly AddedOrModified: readonly Annotation[];
  readonly Deleted?: readonly string[];
}

export interface ChangeSet<Row> {
  readonly AddedOrModified: readonly Row[];
  readonly Deleted: readonly string[];
}

/** What a change of a custom plan does to the calendar. */
export interface CalendarChanges {
  readonly Activities: ChangeSet<PlannedActivityModel>;
  readonly Annotations: ChangeSet<AnnotationModel>;
  /** Some of the changed annotations could not be fetched. */
  readonly isIncomplete?: boolean;
}

type NamedAnnotations = AnnotationChanges<{ readonly Id: string }>;

export type WithAnnotations<Answer> = Answer & { readonly Annotations: AnnotationChanges };

export class AnnotationEndpoint extends SyncEndpoint<AnnotationModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v4/annotations', batch: { camelCase: true } }, client);
  }

  put(model: Edited<AnnotationModel>, signal?: AbortSignal): Promise<AxiosResponse<AnnotationModel>> {
    return this.client.put(this.path, model, { camelCase: true, signal });
  }

  delete(ids: readonly string[], signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.delete(`${this.path}?ids=${ids.map(encodeURIComponent).join(',')}`, { signal });
  }

  deleteGroupedAnnotations(groupId: string, typeId: number, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.delete(`${this.path}?groupId=${encodeURIComponent(groupId)}&typeId=${typeId}`, { signal });
  }

  /**
   * Answers about the calendar only name the annotations that changed. This fetches them. It does not fail, because
   * the change itself was accepted: the next synchronisation brings what is missing.
   */
  async replaceAnnotations(changes: NamedAnnotations, signal?: AbortSignal): Promise<AnnotationChanges> {
    const ids = changes.AddedOrModified.map(({ Id }) => Id);
    try {
      return { ...changes, AddedOrModified: ids.length > 0 ? (await this.getBatch(ids, signal)).models : [] };
    } catch (failure) {
      logFailure('The changed annotations could not be fetched', failure);
      return { ...changes, AddedOrModified: [] };
    }
  }

  /** The answer, with whole annotations in place of the named ones. Not every web service names any. */
  async expand<Answer extends object>(
    request: Promise<AxiosResponse<Answer & { Annotations?: NamedAnnotations }>>,
    signal?: AbortSignal,
  ): Promise<WithAnnotations<Answer>> {
    const { data } = await request;
    const named = data.Annotations ?? { AddedOrModified: [] };
    return { ...data, Annotations: await this.replaceAnnotations(named, signal) };
  }
}

/** How the web service answers a change of the calendar that may touch the rider's custom plan. */
export interface SavedActivities {
  readonly Activities: readonly PlannedActivityModel[];
  readonly CanAddToCustomPlan?: boolean;
  readonly CustomPlanId?: string | null;
}

export interface SavedActivity extends SavedActivities {
  readonly UpdatedWorkoutRecord?: WorkoutRecordModel | null;
  readonly UpdatedRungmarks?: ServerRideLevelModel | null;
}

export interface Deletion {
  /** The empty GUID when no custom plan is concerned. */
  readonly CustomPlanId?: string | null;
}

export class PlannedActivityEndpoint extends SyncEndpoint<PlannedActivityModel> {
  private readonly annotations = new AnnotationEndpoint(this.client);

  constructor(client?: HttpClient) {
    super({ path: 'v3/plannedactivities' }, client);
  }

  put(model: Edited<PlannedActivityModel>, signal?: AbortSignal): Promise<WithAnnotations<SavedActivity>> {
    return this.annotations.expand<SavedActivity>(this.client.put(this.path, model, { signal }), signal);
  }

  delete(id: string, memberId: number, signal?: AbortSignal): Promise<WithAnnotations<Deletion>> {
    const url = `${this.path}?id=${encodeURIComponent(id)}&memberid=${memberId}`;
    return this.annotations.expand<Deletion>(this.client.delete(url, { signal }), signal);
  }

  toggleOpenType(
    id: string,
    type: RideType,
    isPreview = false,
    signal?: AbortSignal,
  ): Promise<AxiosResponse<{ Activity: PlannedActivityModel }>> {
    return this.client.post(`${this.path}/${encodeURIComponent(id)}/toggle/${type}`, isPreview, { signal });
  }

  updateGroupWorkout(roomId: string, scheduledStartUtc: DateTime, signal?: AbortSignal): Promise<AxiosResponse> {
    const body = { GroupWorkoutRoomId: roomId, ScheduledStartUtc: scheduledStartUtc };
    return this.client.put(`${this.path}/update-group-workout`, body, { signal });
  }
}
