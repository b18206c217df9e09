import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import type { OpenType } from '@app/core/enumerations';
import type { AxiosResponse } from 'axios';
import type { AnnotationModel } from './annotationModel';
import type { PlannedActivityModel } from './plannedActivityModel';

/** The annotations that the web service changed along with another part of the calendar. */
export interface AnnotationChanges<Annotation = AnnotationModel> {
  readonly AddedOrModified: readonly Annotation[];
  readonly Deleted?: readonly string[];
}

type NamedAnnotations = AnnotationChanges<{ readonly Id: string }>;

export class AnnotationEndpoint extends SyncEndpoint<AnnotationModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v4/annotations', batch: { camelCase: true } }, client);
  }

  put(model: AnnotationModel, signal?: AbortSignal): Promise<AxiosResponse<AnnotationModel>> {
    return this.client.put(this.path, model, { camelCase: true, signal });
  }

  delete(ids: readonly string[], signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.delete(`${this.path}?ids=${ids.map(encodeURIComponent).join(',')}`, { signal });
  }

  deleteGroupedAnnotations(groupId: string, typeId: number, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.delete(`${this.path}?groupId=${encodeURIComponent(groupId)}&typeId=${typeId}`, { signal });
  }

  /** Answers about the calendar only name the annotations that changed. This fetches them. */
  async replaceAnnotations(changes: NamedAnnotations, signal?: AbortSignal): Promise<AnnotationChanges> {
    const ids = changes.AddedOrModified.map(({ Id }) => Id);
    return { ...changes, AddedOrModified: ids.length > 0 ? (await this.getBatch(ids, signal)).models : [] };
  }
}

export class PlannedActivityEndpoint extends SyncEndpoint<PlannedActivityModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v3/plannedactivities' }, client);
  }

  /** `Answer` describes the rest of the answer: the activities and the ride that changed. */
  async put<Answer extends object = object>(
    model: PlannedActivityModel,
    signal?: AbortSignal,
  ): Promise<AxiosResponse<Omit<Answer, 'Annotations'> & { Annotations: AnnotationChanges }>> {
    const response = await this.client.put<Answer & { Annotations: NamedAnnotations }>(this.path, model, { signal });
    const Annotations = await new AnnotationEndpoint(this.client).replaceAnnotations(response.data.Annotations, signal);
    return { ...response, data: { ...response.data, Annotations } };
  }

  /** The answer lists the annotations that changed with the deletion. */
  delete<Answer = unknown>(id: string, memberId: number, signal?: AbortSignal): Promise<AxiosResponse<Answer>> {
    return this.client.delete(`${this.path}?id=${encodeURIComponent(id)}&memberid=${memberId}`, { signal });
  }

  toggleOpenType(
    id: string,
    type: OpenType,
    flag = false,
    signal?: AbortSignal,
  ): Promise<AxiosResponse<{ Activity: PlannedActivityModel }>> {
    return this.client.post(`${this.path}/${encodeURIComponent(id)}/toggle/${type}`, flag, { signal });
  }

  updateGroupWorkout(roomId: string, scheduledStartUtc: DateTime, signal?: AbortSignal): Promise<AxiosResponse> {
    const body = { GroupWorkoutRoomId: roomId, ScheduledStartUtc: scheduledStartUtc };
    return this.client.put(`${this.path}/update-group-workout`, body, { signal });
  }
}
