import { HttpClient } from '@app/api/HttpClient';
import { inject } from '@app/core/container/inject';
import { sendError } from '@app/core/logging/errorReports';
import { logFailure, logFailureOf } from '@app/core/logging/failures';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { ICredentialService } from '@app/core/session/ICredentialService';
import { SecureStoreType } from '@app/core/system/platformTokens';
import { action, makeAutoObservable, reaction, runInAction, when } from 'mobx';
import { MemberApi } from '../member/MemberApi';
import { RidesUnderWay } from '../rides/RidesUnderWay';

type Entry = 'memberId' | 'username' | 'password';

/**
 * Who is signed in on this device, kept in its secure store. Values change here at once; the promises settle when the
 * store has been written. If that fails, the rider only has to sign in again at the next start.
 */
export class MobileCredentialService implements ICredentialService {
  static readonly singleton = true;

  isInitialized = false;
  /** The secure store failed when it was read, so nobody knows whether there are credentials in it. */
  isUnreadable = false;
  /** The web service no longer takes the credentials. The sign-out may have to wait for a ride, and leaves this true. */
  isRefused = false;
  memberId: number | null = null;
  username: string | null = null;
  password: string | null = null;
  private opening: Promise<void> | null = null;
  private changing: Promise<unknown> | null = null;

  constructor(
    private readonly memberApi = inject(MemberApi),
    private readonly client = inject(HttpClient),
    private readonly store = inject(SecureStoreType),
    private readonly messageBus = inject(MessageBus),
    private readonly ridesUnderWay = inject(RidesUnderWay),
  ) {
    makeAutoObservable<this, 'changing'>(this, { changing: false }, { deep: false });
    reaction(
      () => this.authToken,
      (token) => {
        if (token) this.memberApi.setAuthToken(token);
      },
    );
    this.client.addResponseSniffer((response) => {
      if (response.status !== 401) return;
      const judge = () => {
        // While somebody else tries to sign in, the client has another token.
        if (this.client.isOfCurrentSession(response) && this.client.authToken === this.authToken) this.refuse();
      };
      if (this.changing) void this.changing.then(judge, judge);
      else judge();
    });
  }

  get authToken(): string | null {
    return toAuthToken(this.username, this.password);
  }

  get isAuthorized(): boolean {
    return this.authToken !== null && !!this.memberId;
  }

  /** Reads the store once, however often it is called. */
  init(): Promise<void> {
    return (this.opening ??= this.open());
  }

  /** The rider is known, but not the password. */
  goOnWithoutPassword(memberId: number): void {
    this.memberId = memberId;
  }

  updateMemberId(memberId: number): Promise<void> {
    this.memberId = memberId;
    return this.write('memberId', String(memberId));
  }

  updatePassword(password: string): Promise<void> {
    this.password = password;
    return this.write('password', password);
  }

  updateUsername(username: string): Promise<void> {
    this.username = username;
    return this.write('username', username);
  }

  async updateUsernameAndPassword(username: string, password: string): Promise<void> {
    this.username = username;
    this.password = password;
    this.isRefused = false;
    await Promise.all([this.write('password', password), this.write('username', username)]);
  }

  /**
   * Runs a change of the credentials on the web service. Another request may be refused before the change's own answer
   * arrives, so a refusal counts only if the credentials are still the same afterwards.
   */
  whileChanging<Result>(change: () => Promise<Result>): Promise<Result> {
    const changing = change().finally(() => {
      if (this.changing === changing) this.changing = null;
    });
    this.changing = changing;
    return changing;
  }

  /** Rejects when something stays in the store. */
  async clear(): Promise<void> {
    this.memberId = null;
    this.username = null;
    this.password = null;
    this.memberApi.setAuthToken(null);
    const outcomes = await Promise.all([this.erase('password'), this.erase('username'), this.erase('memberId')]);
    if (outcomes.includes(false)) throw new Error('The credentials are still stored on this device');
  }

  /** Signs out, but only after a ride under way has ended and been stored, because it belongs to this member. */
  refuse(): void {
    if (this.isRefused) return;
    this.isRefused = true;
    const { authToken } = this;
    const signOut = () => {
      this.isRefused = this.authToken === authToken;
      if (!this.isRefused) return;
      logFailureOf(this.clear(), 'The refused credentials were not removed');
      void this.messageBus.publish({ type: MessageTypes.RequestLogout });
    };
    when(() => !this.ridesUnderWay.isAny, action(signOut));
  }

  private async open(): Promise<void> {
    const [memberId, username, password] = await Promise.all([
      this.read('memberId'),
      this.read('username'),
      this.read('password'),
    ]);
    runInAction(() => {
      this.memberId = memberId === null ? null : Number.parseInt(memberId, 10);
      this.username = username;
      this.password = password;
      this.isInitialized = true;
    });
  }

  private read(entry: Entry): Promise<string | null> {
    return this.store.get(entry).catch((failure: unknown) => {
      runInAction(() => (this.isUnreadable = true));
      return report('getValue', entry, failure);
    });
  }

  private async write(entry: Entry, value: string): Promise<void> {
    await this.store.set(entry, value).catch((failure: unknown) => report('setValue', entry, failure));
  }

  private erase(entry: Entry): Promise<boolean> {
    const failed = (failure: unknown) => report('clearValue', entry, failure) !== null;
    return this.store.remove(entry).then(() => true, failed);
  }
}

function report(operation: string, entry: Entry, failure: unknown): null {
  logFailure(`${operation} ${entry}`, failure);
  if (operation !== 'clearValue') sendError(failure, { operation, entry });
  return null;
}

/** The web service reads one byte for each character, so characters above U+00FF keep their low byte only. */
export function toAuthToken(username: string | null, password: string | null): string | null {
  if (!username || !password) return null;
  const signs = `${username}:${password}`.split('');
  return btoa(signs.map((sign) => String.fromCharCode(sign.charCodeAt(0) & 0xff)).join(''));
}
