import { getServerTime } from '@app/api/transport/ClockDrift';
import { isHttpClientError, SessionEnded } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { pick } from '@app/core/tools/collections';
import type { MemberModel } from '@app/data/tables/memberTables';
import type { DbMember } from '@app/data/tables/memberTables';
import type { AxiosResponse } from 'axios';
import { ISyncServiceType } from '../sync/ISyncService';
import { ServiceData } from '../sync/ServiceData';
import { MemberApi } from './MemberApi';
import { type DatedMember, describeDated, describeMember, toEntity, toModel } from './memberModel';
import { MemberStore } from './MemberStore';
import { findChanges, type KnownMember, mergeMember, noteSending, splitChanges } from './mergeMember';
import { OfflineAllowance } from './OfflineAllowance';

/** Synchronises the member on this device with the member on the web service. */
export class MemberSyncService {
  static readonly singleton = true;

  constructor(
    private readonly api = inject(MemberApi),
    private readonly store = inject(MemberStore),
    private readonly serviceData = inject(ServiceData),
    private readonly allowance = inject(OfflineAllowance),
    private readonly queue = inject.lazy(ISyncServiceType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MemberSyncService'),
  ) {}

  /**
   * Does not use the queue, which refuses everything while a ride is loaded. Resolves with the member as stored on the
   * device afterwards. Changes that could not be sent are left to the queue, so that they do not prevent a sign-in.
   */
  async sync(signal?: AbortSignal): Promise<DbMember> {
    const { member, isSent } = await this.exchange(signal);
    if (!isSent) void this.queue().syncMember();
    return member;
  }

  /** Never rejects. If the member cannot be synchronised now, that is left to the queue. */
  async trySync(): Promise<void> {
    await this.sync().catch((failure: unknown) => {
      this.logger.log('the member will be synchronised later:', String(failure));
      void this.queue().syncMember();
    });
  }

  /** `isSent` is false while the web service lacks something that the rider has changed. */
  async exchange(signal?: AbortSignal): Promise<{ readonly member: DbMember; readonly isSent: boolean }> {
    const { session } = this.api;
    const { response, isLost, stored } = await this.fetch(signal);
    const remote = toMember(response);
    await this.allowance.end(remote.Id);
    const { local, known } = stored;
    if (!local) return { member: await this.store.create(remote), isSent: true };
    const before = describeDated(local);
    const now = getServerTime(response);
    // What the web service has lost would look like changes that it has made.
    const served = isLost && known ? mergeMember(null, known, remote, now) : remote;
    const merged = mergeMember(known, before, served, now);
    const news = findChanges(remote, merged).filter((field) => field !== 'Updated');
    const isNews = news.length > 0;
    if (isNews) {
      const stamps = `here ${before.Updated}, there ${remote.Updated}`;
      this.logger.log(`sending ${news.join(', ')} of member ${merged.Id}; ${stamps}`);
    }
    // The application may end before the answer comes.
    const noted = isNews && known ? noteSending(known, remote, pick(merged, news)) : known;
    if (noted && noted !== known) await this.store.note(noted);
    const { held, isSent } = isNews ? await this.push(merged, news, remote, session) : { held: remote, isSent: true };
    const member = await this.store.update({ local, known: noted }, isSent ? held : merged, held);
    if (isLost && isSent) await this.serviceData.settle(merged.Id, 'Member');
    if (known) this.fetchFollowing(known, held);
    return { member, isSent };
  }

  /** `isLost` is true when the web service answers from data that lacks what this device has seen. */
  private async fetch(signal?: AbortSignal) {
    const response = await this.api.get(signal);
    const { Id } = toMember(response);
    const [isLost, stored] = await Promise.all([this.serviceData.owes(Id, 'Member'), this.store.read(Id)]);
    if (!isLost) return { response, isLost, stored };
    return { response: await this.api.get(signal), isLost, stored: await this.store.read(Id) };
  }

  /**
   * The web service adds each new FTP and weight to the history, and has texts of its own in each language.
   */
  private fetchFollowing(known: MemberModel, held: MemberModel): void {
    if (known.Ftp !== held.Ftp || known.WeightKg !== held.WeightKg) void this.queue().syncFitnessThresholds();
    if (known.Locale !== held.Locale) void this.queue().syncTranslations();
  }

  /** Gives the member as the web service holds it afterwards. If it refuses a value, the others are sent without it. */
  private async push(
    merged: DatedMember,
    news: readonly (keyof MemberModel)[],
    remote: MemberModel,
    session: AbortSignal,
  ): Promise<{ readonly held: KnownMember; readonly isSent: boolean }> {
    try {
      // Only a sign-out aborts this request. A cancelled synchronisation lets it finish.
      const model = { ...toModel(toEntity(merged)), ChangeTimes: pick(merged.ChangeTimes ?? {}, news) };
      return { held: toMember(await this.api.put(model, news, session)), isSent: true };
    } catch (failure) {
      const status = isHttpClientError(failure) ? failure.response.status : null;
      if (failure instanceof SessionEnded || status === 401) throw failure;
      this.logger.log(`${news.join(', ')} could not be sent:`, String(failure));
      if (status !== 400) return { held: { ...remote, Unanswered: pick(merged, news) }, isSent: false };
      const parts = splitChanges(news);
      if (parts.length < 2) return { held: remote, isSent: false };
      let result: { held: KnownMember; isSent: boolean } = { held: remote, isSent: true };
      for (const part of parts) {
        const { held, isSent } = await this.push(merged, part, result.held, session);
        result = { held, isSent: result.isSent && isSent };
      }
      return result;
    }
  }
}

function toMember({ data }: AxiosResponse<DatedMember>): DatedMember {
  if (!data?.Id) throw new Error('The web service answered without a member');
  return { ...describeMember(toEntity(data)), ChangeTimes: data.ChangeTimes };
}
