/*
 * Reads and writes the settings of the member who is signed in. A write is first noted in latest,
 * which value consults before the cached entities, so a choice shows while its row is still being
 * stored. The row is then compared, stamped, saved, announced on the message bus and, where
 * wanted, handed to the sync service. Cached rows can belong to another member, so reading,
 * fetching and caching each check memberId.
 */
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import type { Filter, QueryOptions } from '@app/data/query/Filter';
import { MemberSettingRepository } from '@app/data/repositories/plainRepositories';
import { defaultUpdateOptions, type UpdateOptions } from '@app/data/services/defaultUpdateOptions';
import { DomainService } from '@app/data/services/DomainService';
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import { LatestChoices, stampAfter } from '../entities/LatestChoices';
import { ISyncServiceType } from '../sync/ISyncService';
import type { IMemberSettingService } from './IMemberSettingService';
import { MemberSetting } from './MemberSetting';
import { Defaults, isSynchronized } from './MemberSettingKey';
import type { MemberSettings } from './MemberSettings';

export class MemberSettingService
  extends DomainService<MemberSetting, DbMemberSetting>
  implements IMemberSettingService
{
  protected override readonly isStampedHere = true;
  private readonly latest = new LatestChoices<unknown>();

  constructor(
    repository = inject(MemberSettingRepository),
    messageBus = inject(MessageBus),
    credentials = inject(ICredentialServiceType),
    changes = inject(EntityChangeManager),
    private readonly syncService = inject.lazy(ISyncServiceType),
  ) {
    super(repository, messageBus, credentials, changes);
  }

  value<Key extends keyof MemberSettings>(key: Key): MemberSettings[Key] {
    const setting = this.latest.find(this.memberId, key) ?? this.find(key);
    // Only null and undefined fall through to the default, so a stored false, 0 or empty text is
    // returned as it is.
    return (setting?.value ?? Defaults[key] ?? null) as MemberSettings[Key];
  }

  updated(key: keyof MemberSettings): DateTime | null {
    // Comes from the cached row alone, so it can lag behind value while a write is under way.
    return this.find(key)?.updated ?? null;
  }

  async addOrUpdate<Key extends keyof MemberSettings>(
    key: Key,
    value: MemberSettings[Key] | null | undefined,
    options: Partial<UpdateOptions> = {},
  ): Promise<void> {
    // Read once, so the row keeps the member who made the choice even if another signs in during
    // the awaits.
    const { memberId } = this;
    if (memberId === null) return;
    const { sync, highPriority, timestamp } = { ...defaultUpdateOptions(), ...options };
    await this.latest.store(memberId, key, value, async () => {
      const known = await this.findOrAddEntity({ id: key, memberId });
      // Compares content, so an equal but new object causes no stamp, message or send. The order
      // of its properties counts.
      if (JSON.stringify(known.value) === JSON.stringify(value ?? null)) return;

      // MemberSettingSync.replace tells by updated whether a setting changed during a send, so a
      // change needs a stamp that differs from the stored one.
      const updated = stampAfter(known, timestamp);
      // The false mark lets a later full sync find a synchronised setting that was written with
      // sync off.
      const setting = { id: key, memberId, value: value ?? null, updated, isSynchronized: false };
      await this.addOrUpdateEntity(new MemberSetting(setting));
      void this.messageBus.publish(trackedAction('MemberSettingChanged', { id: key, value }));
      // Not awaited: the caller waits for the storage, not for the network.
      if (sync && isSynchronized(key)) void this.syncService().syncMemberSetting(key, highPriority);
    });
  }

  override async reload(filter?: Filter<DbMemberSetting>, reset?: boolean): Promise<void> {
    // Until the credentials are ready memberId may be null, and fetch would then return an empty
    // list.
    await this.credentialService.init();
    await super.reload(filter, reset);
  }

  override async fetch(options: QueryOptions<DbMemberSetting> = {}): Promise<DbMemberSetting[]> {
    const { memberId } = this;
    // memberId comes last, so a filter from the caller cannot reach the rows of another member.
    return memberId === null ? [] : super.fetch({ ...options, filter: { ...options.filter, memberId } });
  }

  override canAddOrUpdateEntity(setting: object): boolean {
    return this.memberId !== null && (setting as DbMemberSetting).memberId === this.memberId;
  }

  /** A cached setting of another member is replaced, because the new one must not be merged into it. */
  override setEntity(setting: MemberSetting): MemberSetting {
    if (this.entities.get(setting.id)?.memberId !== setting.memberId) this.unsetEntity(setting.id);
    return super.setEntity(setting);
  }

  protected createDomainEntity(row: DbMemberSetting): MemberSetting {
    return new MemberSetting(row);
  }

  /** A load that another rider started may end after the sign-in of this one. */
  private find(key: string): MemberSetting | null {
    const setting = this.entities.get(key);
    return setting && this.canAddOrUpdateEntity(setting) ? setting : null;
  }
}
