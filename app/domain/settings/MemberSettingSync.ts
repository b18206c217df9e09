import { listOf } from '@app/api/Endpoint';
import { inject } from '@app/core/container/inject';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { MemberSettingRepository } from '@app/data/repositories/plainRepositories';
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import moment from 'moment';
import { getMemberSettingSyncIds, isSynchronized } from './MemberSettingKey';
import { MemberSettingsEndpoint, type ServerMemberSetting } from './MemberSettingsEndpoint';

/** Keeps the member's settings on this device and on the web service in step. A change made here wins until it is sent. */
export class MemberSettingSync {
  static readonly singleton = true;

  constructor(
    private readonly endpoint = inject(MemberSettingsEndpoint),
    private readonly repository = inject(MemberSettingRepository),
    private readonly credentials = inject(ICredentialServiceType),
  ) {}

  async sync(): Promise<void> {
    const { memberId } = this.credentials;
    if (memberId === null) return;
    const response = await this.endpoint.get(getMemberSettingSyncIds());
    if (!this.endpoint.client.isOfCurrentSession(response)) return;
    const remote = listOf(response);
    const local = await this.read(memberId, getMemberSettingSyncIds());
    await this.pull(memberId, remote, new Map(local.map((setting) => [setting.id, setting])));
    await this.push(local.filter((setting) => !setting.isSynchronized));
  }

  async pushOne(id: string): Promise<void> {
    const { memberId } = this.credentials;
    if (memberId !== null && isSynchronized(id)) await this.push(await this.read(memberId, [id]));
  }

  private read(memberId: number, id: readonly string[]): Promise<DbMemberSetting[]> {
    return this.repository.all({ filter: { memberId, id } });
  }

  private async pull(
    memberId: number,
    remote: readonly ServerMemberSetting[],
    local: ReadonlyMap<string, DbMemberSetting>,
  ): Promise<void> {
    for (const setting of remote) {
      const known = local.get(setting.id);
      if (!known) await this.repository.findOrCreate({ id: setting.id, memberId }, toRow(setting, memberId));
      else if (isNever(known) || (known.isSynchronized && isNewer(setting, known))) await this.replace(known, setting);
    }
    const ids = new Set(remote.map(({ id }) => id));
    const gone = [...local.values()].filter((setting) => setting.isSynchronized && !ids.has(setting.id));
    for (const setting of gone) await this.repository.delete(setting);
  }

  /** The first failure ends it: what was not sent keeps its mark, and goes with the next run. */
  private async push(settings: readonly DbMemberSetting[]): Promise<void> {
    for (const setting of settings) {
      if (isNever(setting)) continue;
      // Another rider may have signed in since, whose account must not get these settings.
      if (this.credentials.memberId !== setting.memberId) return;
      const { id, value, updated } = setting;
      const { data } = await this.endpoint.put({ id, value: value ?? null, updated: updated.toISOString() });
      await this.replace(setting, data);
    }
  }

  /** Unless the member has changed the setting since it was read. */
  private async replace(known: DbMemberSetting, setting: ServerMemberSetting): Promise<void> {
    const { id, memberId, updated } = known;
    const row = toRow(setting, memberId);
    if (await this.repository.executeUpdate(row, { id, memberId, updated }))
      this.repository.publishEntitiesSaved([row]);
  }
}

/** Found or added, but never set: there is nothing to send yet. */
const isNever = ({ updated }: DbMemberSetting) => !updated;

const isNewer = (setting: ServerMemberSetting, known: DbMemberSetting) =>
  !!setting.updated && moment.utc(setting.updated).isAfter(known.updated, 'second');

function toRow({ id, value, updated }: ServerMemberSetting, memberId: number): DbMemberSetting {
  const row = { id, value, memberId, isSynchronized: true };
  return (updated ? { ...row, updated: moment.utc(updated) } : row) as DbMemberSetting;
}
