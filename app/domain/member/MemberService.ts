import { OnlineService } from '@app/api/OnlineService';
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { followServiceTime, startStopwatch } from '@app/core/dates/clock';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, todayOf, toStoredDay } from '@app/core/dates/StoredDay';
import type { FitnessThresholdSource } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import type { QueryOptions } from '@app/data/query/Filter';
import { MemberRepository } from '@app/data/repositories/plainRepositories';
import { defaultUpdateOptions, type UpdateOptions } from '@app/data/services/defaultUpdateOptions';
import { DomainService } from '@app/data/services/DomainService';
import type { DbMember } from '@app/data/tables/memberTables';
import { action, computed, makeObservable, observableRef, reaction } from 'mobx';
import moment from 'moment-timezone';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { ISyncServiceType } from '../sync/ISyncService';
import { EarlyAccessWatch } from './EarlyAccessWatch';
import { Member } from './Member';
import { MemberApi } from './MemberApi';
import { areShared, withChangeTimes } from './memberModel';
import { MemberRoles } from './MemberRoles';
import { MemberSyncService } from './MemberSyncService';

const MINUTE = 60_000;

/**
 * The member who is signed in. After a sign-out, `current` keeps the last member: to find out whether anybody is signed
 * in, use `member` or the credentials. Observable.
 */
export class MemberService extends DomainService<Member, DbMember> {
  static readonly singleton = true;

  current: Member | null = null;
  /** The present, updated every minute. */
  utcToday: DateTime | null = null;

  private minuteTimer: ReturnType<typeof setInterval> | undefined = undefined;
  protected override readonly isStampedHere = true;
  private following: Promise<void> = Promise.resolve();

  constructor(
    repository = inject(MemberRepository),
    messageBus = inject(MessageBus),
    credentials = inject(ICredentialServiceType),
    changes = inject(EntityChangeManager),
    private readonly api = inject(MemberApi),
    private readonly online: Pick<OnlineService, 'isOnline'> = inject(OnlineService),
    private readonly systemInfo: Pick<SystemInfoProvider, 'timezone'> = inject(SystemInfoProvider),
    private readonly earlyAccess = inject.ofRider(EarlyAccessWatch),
    private readonly settings = inject.lazy(IMemberSettingServiceType),
    private readonly syncService = inject.lazy(ISyncServiceType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MemberService'),
    private readonly memberSync = inject.lazy(MemberSyncService),
    container = inject(Container),
  ) {
    super(repository, messageBus, credentials, changes);
    makeObservable(this, {
      current: observableRef,
      utcToday: observableRef,
      member: computed,
      roles: computed,
      today: computed,
      todayId: computed,
      setCurrent: action,
      setUtcToday: action,
    });
    // This is the first reaction to the member, so the others find the new rider's services.
    reaction(
      () => this.member?.id,
      (id) => (id === undefined ? container.endSignIn() : container.beginSignIn()),
    );
    this.followCredentials();
    this.followClock();
    reaction(
      () => this.member?.roles,
      (roles) => void this.earlyAccess()?.follow(roles ?? []),
    );
  }

  get memberSettingService() {
    return this.settings();
  }

  /** The member while signed in. Unlike `current`, this is null after a sign-out. */
  get member(): Member | null {
    return this.current?.id === this.memberId ? this.current : null;
  }

  get roles(): MemberRoles {
    return new MemberRoles(this.current?.roles ?? []);
  }

  /** The current time in the member's time zone. Its calendar day is the member's today. */
  get today(): DateTime | null {
    const { current, utcToday } = this;
    return current && utcToday?.isValid() ? utcToday.clone().tz(current.tzdbIdentifier || this.timezoneId) : null;
  }

  /** The id of the member's today. What is shown by it follows the day on a page that stays open. */
  get todayId(): string {
    const { today } = this;
    return dayIdOf(today ? toStoredDay(today) : todayOf(this));
  }

  get timezoneId(): string {
    return this.current?.tzdbIdentifier || this.systemInfo.timezone;
  }

  get loggedInMember(): Member {
    if (!this.current) throw new Error('<MemberService.loggedInMember> the current user is null');
    return this.current;
  }

  /** Settles when `current` is the member that the credentials name. */
  async whenCurrent(): Promise<void> {
    await this.following;
    const { memberId } = this;
    // On a device that has lost its database, the member's row is missing until the sign-in has fetched it.
    if (memberId && this.current?.id !== memberId) await this.loadCurrent(memberId);
  }

  setCurrent(member: Member): void {
    this.current = member;
    clearInterval(this.minuteTimer);
    this.minuteTimer = setInterval(() => this.showTime(), MINUTE);
    this.readServiceTime();
  }

  /** Takes a time that the web service has told, at some moment of a request that took so many milliseconds. */
  setUtcToday(value: moment.MomentInput, requestDuration = 0): void {
    followServiceTime(moment.utc(value).valueOf(), requestDuration);
    this.showTime();
  }

  async setMemberToday(): Promise<void> {
    if (!this.api.hasAuthToken) throw new Error('member date needs an auth token set');
    const elapsed = startStopwatch();
    this.setUtcToday(await this.api.getDate(), elapsed());
  }

  /** With `sync`, settles when the synchronisation of the change has ended; without it, resolves at once. */
  update(changes: Partial<DbMember>, options?: Partial<UpdateOptions>, timezoneUpdated = false): Promise<unknown> {
    return this.updateWithCompositePromises(changes, options, timezoneUpdated).aggregate;
  }

  updateWithCompositePromises(
    changes: Partial<DbMember>,
    options: Partial<UpdateOptions> = {},
    timezoneUpdated = false,
  ) {
    const member = this.current;
    const nothing = Promise.resolve();
    if (!member || member.id !== this.memberId) return { save: nothing, aggregate: nothing };
    const { sync, timestamp } = { ...defaultUpdateOptions(), ...options };
    const save = this.write(member, changes, timestamp);
    const aggregate: Promise<unknown> = sync
      ? save.then(() => this.syncService().syncMember(timezoneUpdated))
      : nothing;
    // A caller that awaits only the save learns of the failure from that promise.
    aggregate.catch(() => undefined);
    return { save, aggregate };
  }

  async updateFtp(ftp: number, source: FitnessThresholdSource, sync = false): Promise<void> {
    const member = this.loggedInMember;
    const now = utcNow();
    await this.write(member, { ftp, ftpUpdated: now, ftpSource: source }, now);
    // An FTP test changes the FTP while its ride is loaded, when the queue would refuse the request.
    if (sync) await this.memberSync().trySync();
  }

  /** For settings that earlier versions kept with the member. They stay on this device. */
  async deprecatedUpdateNonSyncedMemberSetting(key: string, value: unknown): Promise<void> {
    const { current } = this;
    if (!current) return;
    await this.write(current, { memberSettings: { ...current.memberSettings, [key]: value } }, utcNow());
  }

  override async fetch(options: QueryOptions<DbMember> = {}): Promise<DbMember[]> {
    const { memberId } = this;
    return memberId === null ? [] : super.fetch({ ...options, filter: { ...options.filter, id: memberId } });
  }

  override canAddOrUpdateEntity(entity: object): boolean {
    return this.current !== null && (entity as DbMember).id === this.current.id;
  }

  protected createDomainEntity(row: DbMember): Member {
    return new Member(row);
  }

  /** Writes only the changed fields, because a synchronisation may be writing others of the row. */
  private async write(member: Member, changes: Partial<DbMember>, timestamp: DateTime): Promise<void> {
    // The web service's clock may be ahead: what is written last must also look newest. A change of this device's own
    // fields leaves the time, or older choices that are still to be sent would look new.
    const isShared = areShared(changes);
    const updated = isShared ? moment.max(timestamp, member.updated).clone() : member.updated;
    const { id } = member;
    const written = isShared ? withChangeTimes(member, changes, updated) : changes;
    if (await this.repository.update({ ...written, id, updated }, this._identifier, true)) return;
    throw new Error(`Failed to update Member${'ftp' in changes ? ' FTP' : ''}. ID: ${id}`);
  }

  private followCredentials(): void {
    reaction(
      () => this.memberId,
      (memberId) => {
        if (memberId) this.following = this.loadCurrent(memberId);
      },
      { fireImmediately: true },
    );
  }

  private async loadCurrent(memberId: number): Promise<void> {
    // The cached copy of a rider who was signed in earlier may be out of date.
    if (this.current?.id !== memberId) this.unsetEntity(memberId);
    const member = await this.get(memberId);
    if (member && memberId === this.memberId) this.setCurrent(member);
  }

  private followClock(): void {
    this.messageBus.subscribe(MessageTypes.AppActivated, () => this.readServiceTime());
    reaction(
      () => this.online.isOnline,
      (isOnline) => isOnline && this.readServiceTime(),
    );
  }

  private readServiceTime(): void {
    this.showTime();
    if (!this.current || !this.api.hasAuthToken) return;
    this.setMemberToday().catch((failure: unknown) =>
      this.logger.log("the web service's date is unknown:", String(failure)),
    );
  }

  /** Reads the clock instead of counting minutes, as the timer stops while the device sleeps or the page is hidden. */
  private readonly showTime = action(() => {
    this.utcToday = utcNow();
  });
}
