import { getServerTime } from '@app/api/transport/ClockDrift';
import { isHttpClientError, SessionEnded } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import type { DbMember } from '@app/data/tables/memberTables';
import type { AxiosResponse } from 'axios';
import { MemberApi } from './MemberApi';
import { describeMember, type MemberModel, toEntity, toModel } from './memberModel';
import { MemberStore } from './MemberStore';
import { findChanges, mergeMember } from './mergeMember';

/** Keeps the member on this device and the member on the web service in step. */
export class MemberSyncService {
  static readonly singleton = true;

  constructor(
    private readonly api = inject(MemberApi),
    private readonly store = inject(MemberStore),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MemberSyncService'),
  ) {}

  /**
   * Resolves with the member as the device holds it afterwards. Changes that the web service does not take now are
   * kept and sent the next time: they keep nobody from signing in.
   */
  async sync(signal?: AbortSignal): Promise<DbMember> {
    const { session } = this.api;
    const response = await this.api.get(signal);
    const remote = toMember(response);
    const { local, known } = await this.store.read(remote.Id);
    if (!local) return this.store.create(remote);

    const before = describeMember(local);
    const merged = mergeMember(known, before, remote, getServerTime(response));
    const news = findChanges(remote, merged).filter((field) => field !== 'Updated');
    if (news.length === 0) return this.store.update(before, remote, remote);

    this.logger.log(
      `sending ${news.join(', ')} of member ${merged.Id}; here ${before.Updated}, there ${remote.Updated}`,
    );
    const sent = await this.push(merged, news, session);
    return this.store.update(before, sent ?? merged, sent ?? remote);
  }

  /** Gives the member as the web service has taken it, or null. */
  private async push(
    merged: MemberModel,
    news: readonly (keyof MemberModel)[],
    session: AbortSignal,
  ): Promise<MemberModel | null> {
    try {
      // Once it is on its way, the change is not called back.
      return toMember(await this.api.put(toModel(toEntity(merged)), news, session));
    } catch (failure) {
      if (failure instanceof SessionEnded || (isHttpClientError(failure) && failure.response.status === 401))
        throw failure;
      this.logger.log('the changes could not be sent:', String(failure));
      return null;
    }
  }
}

function toMember({ data }: AxiosResponse<MemberModel>): MemberModel {
  if (!data?.Id) throw new Error('The web service answered without a member');
  return describeMember(toEntity(data));
}
