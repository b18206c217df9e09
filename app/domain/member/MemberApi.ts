import { HttpClient } from '@app/api/HttpClient';
import { inject } from '@app/core/container/inject';
import type { MemberModel } from '@app/data/tables/memberTables';
import type { AxiosResponse } from 'axios';
import { type SymptomOption, symptomOptions } from './symptomOptions';

export enum ChangeEmailCode {
  Error = 0,
  Changed = 1,
  NewWasSameAsCurrent = 2,
  AlreadyInUse = 3,
  Invalid = 4,
}

export enum ChangeUsernameCode {
  Error = 0,
  Changed = 1,
  InvalidLength = 2,
  InvalidCharacter = 3,
  AlreadyInUse = 4,
}

export interface EmailChange {
  readonly Result: ChangeEmailCode;
  readonly ResultEmail: string;
}

export interface UsernameChange {
  readonly Result: ChangeUsernameCode;
  readonly ResultUsername: string;
}

/** The web service's resources of the member who is signed in. */
export class MemberApi {
  static readonly singleton = true;

  private takeEarlyAnswer: ReturnType<typeof this.client.getAhead<MemberModel>> | null = null;

  constructor(private readonly client = inject(HttpClient)) {}

  /** The token that every later request sends; null when nobody is signed in. */
  setAuthToken(token: string | null): void {
    this.client.authToken = token;
  }

  get hasAuthToken(): boolean {
    return this.client.authToken !== null;
  }

  /** For `put`: the changes of one rider must not reach the next one's account. */
  get session(): AbortSignal {
    return this.client.session;
  }

  /** For a start: sends the request of the coming sign-in. Only the next `get` takes its answer. */
  askAhead(): void {
    this.takeEarlyAnswer = this.client.getAhead('v4/members');
  }

  /** Bypasses the cache, so that the answer includes a change that was just sent. */
  get(signal?: AbortSignal): Promise<AxiosResponse<MemberModel>> {
    const early = this.takeEarlyAnswer?.();
    this.takeEarlyAnswer = null;
    return early ?? this.client.get('v4/members', { signal }, false);
  }

  /** Names the fields that the rider has changed. Another device may have changed the others since they were read. */
  put(
    model: MemberModel,
    changed: readonly (keyof MemberModel)[],
    session?: AbortSignal,
  ): Promise<AxiosResponse<MemberModel>> {
    return this.client.put('v4/members', { ...model, ChangedFields: changed }, { session });
  }

  async getDate(signal?: AbortSignal): Promise<string> {
    return (await this.client.get<string>('v4/members/date', { signal })).data;
  }

  async changeEmail(email: string, signal?: AbortSignal): Promise<EmailChange> {
    return (await this.client.post<EmailChange>('v1/emailchange', email, { signal, isSentOnce: true })).data;
  }

  async changeUsername(username: string, signal?: AbortSignal): Promise<UsernameChange> {
    return (await this.client.post<UsernameChange>('v1/usernamechange', username, { signal, isSentOnce: true })).data;
  }

  /** The answer's body tells whether the current password was right. */
  changePassword(currentPassword: string, newPassword: string, signal?: AbortSignal): Promise<AxiosResponse<boolean>> {
    return this.client.post(
      'v1/passwordchange',
      { CurrentPassword: currentPassword, NewPassword: newPassword },
      { signal, isSentOnce: true },
    );
  }

  /** Makes no request: the options come with the application. */
  getSymptomOptions(): { readonly data: readonly SymptomOption[] } {
    return { data: symptomOptions };
  }
}
