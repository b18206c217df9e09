/*
 * Sends the requests for joining group workouts and for handling their invitations, and defines
 * the numeric rules for privacy and gender. The methods return the whole Axios response, so
 * callers read `data` themselves and handle rejections.
 */
import { Endpoint } from '@app/api/Endpoint';
import type { AxiosResponse } from 'axios';

export enum PrivacyRule {
  Public = 0,
  Private = 1,
}

/** Who may join a group workout. */
export enum GenderRule {
  Any = 0,
  MaleOnly = 1,
  FemaleOnly = 2,
}

export class GroupWorkoutEndpoint extends Endpoint {
  readonly path = 'v1/groupworkouts';

  /** Joins a group workout. */
  post(id: string, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.post(`${this.path}/join/${encodeURIComponent(id)}`, {}, { signal });
  }

  /**
   * Unlike `post`, this names the workout by its number in the body, not in the path.
   */
  put(workoutId: number, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.put(this.path, { workoutId }, { signal });
  }
}

export class GroupWorkoutInvitationsEndpoint extends Endpoint {
  readonly path = 'v1/groupworkoutinvitations';

  getSelfInvitations(signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.get(this.path, { signal });
  }

  getRoomInvitations(roomId: string, signal?: AbortSignal): Promise<AxiosResponse> {
    // Encoding keeps the id a single query value: `a&b` is sent as `a%26b` instead of starting a
    // second parameter.
    return this.client.get(`${this.path}?roomId=${encodeURIComponent(roomId)}`, { signal });
  }

  putInviteMembers(invitation: object, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.put(this.path, invitation, { signal });
  }

  /**
   * The id in the path is all that is sent; there is no body.
   */
  putRespondToInvitation(id: string, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.put(`${this.path}/${encodeURIComponent(id)}`, undefined, { signal });
  }
}
