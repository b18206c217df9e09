import { HttpClient } from '@app/api/HttpClient';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { isHttpClientError, isNetworkError, SessionEnded } from '@app/api/transport/failureKinds';
import { ContainerType } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { AsyncStatus } from '@app/core/enumerations';
import { sendError } from '@app/core/logging/errorReports';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { delay } from '@app/core/tools/timing';
import { tStr } from '@app/core/translation/tStr';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import type { DbMember } from '@app/data/tables/memberTables';
import { isAxiosError } from 'axios';
import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { MemberSyncService } from '../member/MemberSyncService';
import { OfflineAllowance } from '../member/OfflineAllowance';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { CycleDataOwner } from './CycleDataOwner';
import { MemberCacheType } from './MemberCache';
import { MobileCredentialService, toAuthToken } from './MobileCredentialService';
import { SignedInRider } from './SignedInRider';

export const serverUnavailable =
  'Trouble connecting to Velantor. Check your network. Click here to email support for assistance.';
const ALLOWANCE_OVER = 'Offline mode not allowed please contact support';

type Attempt = () => Promise<DbMember | null>;
type OfflineRefusal = 'NoUser' | 'TimeOutExpired';

/** Signs riders in and out. The web service has no sessions, so signing in means reading the member. Observable. */
export class LoginService {
  static readonly singleton = true;

  /** Why the last sign-in failed, or why one would fail now. */
  error: Error | null = null;
  isLoggedIn = false;
  /** The login screen offers to send the logs to support, because no sign-in is possible. */
  shareWithSupport = false;
  status = AsyncStatus.None;
  autoLoggingIn = false;
  /** For how many milliseconds a known rider waits at the start for a web service that is silent. */
  patienceAtStart = 8000;

  constructor(
    private readonly credentials = inject(MobileCredentialService),
    private readonly members = inject(MemberService),
    private readonly memberSync = inject(MemberSyncService),
    private readonly client = inject(HttpClient),
    private readonly online = inject(MobileOnlineService),
    private readonly network = inject(NetworkInfoType),
    private readonly allowance = inject(OfflineAllowance),
    private readonly cycleData = inject(CycleDataOwner),
    private readonly signedIn = inject(SignedInRider),
    private readonly workouts = inject(WorkoutRepository),
    private readonly messageBus = inject(MessageBus),
    private readonly container = inject(ContainerType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'LoginService'),
  ) {
    makeAutoObservable(this, {}, { deep: false });
    reaction(
      () => this.online.serverIsAvailable,
      () => this.setServerError(),
    );
    reaction(
      () => this.online.isOnline,
      (isOnline) => isOnline && this.onOnlineAgain(),
    );
    // The shell signs out then. The login screen tells the rider why.
    this.messageBus.subscribe(MessageTypes.RequestLogout, () => {
      const why = this.credentials.isUnreadable ? passwordUnreadable : credentialsRefused;
      if (this.isLoggedIn) runInAction(() => (this.error = why()));
    });
  }

  /** Resolves with whether the rider is signed in now. */
  async login(username: string, password: string): Promise<boolean> {
    await this.invoke(() =>
      this.online.connectionOnline ? this.loginOnline(username, password) : this.loginOffline(username, password),
    );
    return this.isLoggedIn;
  }

  /** The sign-in at the start, with what this device has stored. */
  async autoLogIn(): Promise<boolean> {
    this.autoLoggingIn = true;
    await this.credentials.init();
    // The online state is false until the browser has reported on its network.
    await this.network.fetch();
    const member = await this.invoke(() => this.resume());
    runInAction(() => {
      this.autoLoggingIn = false;
      // Another request may have been refused before the sign-in, which then fails for want of credentials.
      if (this.credentials.isRefused) this.error = credentialsRefused();
    });
    return member !== null;
  }

  /** Signs out at once. Rejects when the credentials could not be removed from the device. */
  async logout(): Promise<void> {
    const forgetting = Promise.all([this.credentials.clear(), this.signedIn.forget()]);
    this.emptyMemberCaches();
    this.client.resetCache();
    this.isLoggedIn = false;
    void this.messageBus.publish({ type: MessageTypes.DidLogout });
    await forgetting;
  }

  private emptyMemberCaches(): void {
    for (const cache of this.container.getAll(MemberCacheType)) cache.unloadService();
  }

  private async loginOnline(username: string, password: string): Promise<DbMember | null> {
    this.client.authToken = toAuthToken(username, password);
    try {
      return await this.authenticate({ username, password });
    } catch (failure) {
      this.client.authToken = this.credentials.authToken;
      if (isRefusal(failure) || !(await this.findStoredRider(username, password))) throw failure;
      return this.loginOffline(username, password);
    }
  }

  /** Only credentials that the web service has just taken are stored. */
  private async authenticate(accepted?: { readonly username: string; readonly password: string }): Promise<DbMember> {
    const token = this.client.authToken;
    const member = await this.memberSync.sync();
    // A rider who has signed out meanwhile stays signed out.
    if (this.client.authToken !== token) throw new SessionEnded();
    const isKnown = member.id === this.credentials.memberId;
    if (!isKnown) this.emptyMemberCaches();
    await Promise.all([
      accepted && this.credentials.updateUsernameAndPassword(accepted.username, accepted.password),
      (accepted || !isKnown) && this.credentials.updateMemberId(member.id),
    ]);
    return member;
  }

  private async resume(): Promise<DbMember | null> {
    const { authToken } = this.credentials;
    if (!authToken) return this.credentials.isUnreadable ? this.resumeWithoutPassword() : null;
    this.client.authToken = authToken;
    if (this.online.isOnline) return this.resumeOnline();
    const isOnlyDeviceOffline = this.online.serverIsAvailable && this.online.connectionOnline;
    return isOnlyDeviceOffline ? this.memberFallback() : this.resumeOffline();
  }

  private async resumeOnline(): Promise<DbMember | null> {
    const answer = this.authenticate();
    const known = delay(this.patienceAtStart).then(() => this.memberFallback());
    try {
      // An answer that comes later still counts: a 401 then signs out.
      return (await Promise.race([answer, known])) ?? (await answer);
    } catch (failure) {
      if (isRefusal(failure)) throw failure;
      // A failure on this device alone, such as a full disk, must not prevent the sign-in.
      if (!isAxiosError(failure) || !this.online.isOnline) return this.memberFallback();
      return this.resumeOffline();
    }
  }

  /** With a network, the rider can type the password, and everything is synchronised. */
  private async resumeWithoutPassword(): Promise<DbMember | null> {
    const memberId = await this.signedIn.find();
    if (!memberId || (await this.canReachService())) return null;
    this.credentials.goOnWithoutPassword(memberId);
    return this.memberFallback();
  }

  private async canReachService(): Promise<boolean> {
    if (!this.online.isOnline) return false;
    const answer = this.client.get('v1/ping').then(
      () => true,
      () => false,
    );
    return Promise.race([answer, delay(this.patienceAtStart).then(() => false)]);
  }

  private resumeOffline(): Promise<DbMember | null> {
    const { username, password } = this.credentials;
    return this.loginOffline(username!, password!);
  }

  /** The stored member, as this device last knew it. */
  private async memberFallback(): Promise<DbMember | null> {
    const { memberId } = this.credentials;
    return memberId ? this.members.get(memberId) : null;
  }

  private async loginOffline(username: string, password: string): Promise<DbMember | null> {
    const result = await this.offlineModeAllowed(username, password);
    if (typeof result === 'object') return result;
    runInAction(() => {
      this.shareWithSupport ||= result === 'TimeOutExpired';
      this.error = new Error(result === 'TimeOutExpired' ? ALLOWANCE_OVER : serverUnavailable);
    });
    return null;
  }

  private async offlineModeAllowed(username: string, password: string): Promise<DbMember | OfflineRefusal> {
    const member = await this.findStoredRider(username, password);
    if (!member) return 'NoUser';
    return (await this.allowance.use(member.id)) ? member : 'TimeOutExpired';
  }

  /** Only the last rider who signed in and did not sign out can come back, with the same password. */
  private async findStoredRider(username: string, password: string): Promise<DbMember | null> {
    const member = await this.memberFallback();
    const names = [member?.username, member?.email, this.credentials.username].map((name) => name?.toLowerCase());
    const isSame = names.includes(username.toLowerCase()) && this.credentials.password === password;
    return isSame ? member : null;
  }

  private async invoke(attempt: Attempt): Promise<DbMember | null> {
    this.status = AsyncStatus.Pending;
    this.error = null;
    try {
      const member = await this.attemptTwice(attempt);
      if (member) await this.onLoggedIn(member);
      runInAction(() => (this.status = member ? AsyncStatus.Success : AsyncStatus.None));
      return member;
    } catch (failure) {
      this.fail(failure);
      return null;
    }
  }

  /** Without a network, the second attempt finds the connection marked as lost and signs in offline. */
  private async attemptTwice(attempt: Attempt): Promise<DbMember | null> {
    try {
      return await attempt();
    } catch (failure) {
      if (!isAxiosError(failure) || !isNetworkError(failure)) throw failure;
      this.logger.log('Error logging in', failure.message);
      return attempt();
    }
  }

  private async onLoggedIn(member: DbMember): Promise<void> {
    // Listeners to the sign-in must find this member and this member's settings.
    await Promise.all([
      this.members.whenCurrent(),
      this.members.memberSettingService.reload(),
      this.cycleData.handOverTo(member.id),
      this.signedIn.note(member.id),
      this.workouts.giveCatalogueTo(member.id),
    ]);
    await this.askForAdaptationsAgain();
    if (this.credentials.memberId === null) throw new SessionEnded();
    this.logger.log(`"${member.username}" logging in`);
    runInAction(() => (this.isLoggedIn = true));
    void this.messageBus.publish({ type: MessageTypes.DidLogin, id: member.id });
    this.logger.log(`"${member.username}" (${member.id}) logged in`);
  }

  /** The first screen after a sign-in offers to adapt the plan, whatever was asked before. */
  private async askForAdaptationsAgain(): Promise<void> {
    const settings = this.members.memberSettingService;
    if (!settings.value(MemberSettingKey.HasCalledInitialAdaptCheck)) return;
    await settings
      .addOrUpdate(MemberSettingKey.HasCalledInitialAdaptCheck, false)
      .catch((failure: unknown) => this.logger.log('The adaptation check was not reset:', String(failure)));
  }

  private fail(failure: unknown): void {
    const { message } = failure instanceof Error ? failure : new Error(String(failure));
    const status = isAxiosError(failure) ? failure.response?.status : undefined;
    this.logger.log('Error logging in', status, message);
    // Only the message is reported, because the failure itself holds the request with its credentials.
    if (!status) sendError(new Error(message));
    // The messages of the database or of the code do not help the rider.
    this.error = isAxiosError(failure) ? failure : new Error(tStr('Something went wrong, please try again.'));
    this.status = AsyncStatus.Error;
  }

  /** Signs in again, which restarts the count of days without the web service. */
  private onOnlineAgain(): void {
    if ([serverUnavailable, this.online.internetError].includes(this.error?.message ?? '')) this.error = null;
    const { authToken } = this.credentials;
    if (this.isLoggedIn && !authToken) return this.credentials.refuse();
    // A different token belongs to a sign-in that is under way.
    if (!authToken || authToken !== this.client.authToken) return;
    this.authenticate().catch((failure: unknown) => this.logger.log('Error signing in again', String(failure)));
  }

  private setServerError(): void {
    if (this.error) return;
    if (!this.online.serverIsAvailable) this.error = new Error(serverUnavailable);
    else if (!this.online.isOnline) this.error = new Error(this.online.internetError);
  }
}

/** Any other status may come from a proxy, a filter or a web service that has broken down: it says nothing of the rider. */
const isRefusal = (failure: unknown) =>
  failure instanceof SessionEnded || (isHttpClientError(failure) && failure.response.status === 401);

const credentialsRefused = () => new Error(tStr('You were logged out. Your username or password may have changed.'));

const passwordUnreadable = () =>
  new Error(tStr('The browser could not read your password. Log in again, so that your training is synchronized.'));
