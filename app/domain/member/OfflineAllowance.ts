import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { MemberSettingRepository } from '@app/data/repositories/plainRepositories';
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import { UnsynchronizedMemberSettingKeys } from '../settings/MemberSettingKey';

export const OFFLINE_LOGIN_DAYS = 30;

/**
 * For how long a member may sign in without the web service. The days count from the first such sign-in, and start
 * again whenever the web service has accepted the member.
 */
export class OfflineAllowance {
  static readonly singleton = true;

  constructor(
    private readonly settings = inject(MemberSettingRepository),
    private readonly messageBus = inject(MessageBus),
  ) {}

  async getMarker(memberId: number): Promise<DbMemberSetting | null> {
    const [marker] = await this.settings.all({
      filter: { id: UnsynchronizedMemberSettingKeys.OfflineLogin, memberId },
    });
    return marker ?? null;
  }

  /** False when the days are over. */
  async use(memberId: number): Promise<boolean> {
    const marker = await this.getMarker(memberId);
    const isAllowed = !marker || (marker.value === true && utcNow().diff(marker.updated, 'days') <= OFFLINE_LOGIN_DAYS);
    if (!isAllowed) return false;
    if (!marker) await this.begin(memberId);
    void this.messageBus.publish(trackedAction('serverOffline'));
    return true;
  }

  async end(memberId: number): Promise<void> {
    const marker = await this.getMarker(memberId);
    if (!marker) return;
    void this.messageBus.publish(trackedAction('serverOfflineRecovered'));
    await this.settings.delete(marker);
  }

  /** Administrators set a start in the past to test the refusal. */
  async setStart(memberId: number, updated: DateTime): Promise<void> {
    const id = UnsynchronizedMemberSettingKeys.OfflineLogin;
    await this.settings.save({ id, memberId, value: true, updated, isSynchronized: false });
  }

  private async begin(memberId: number): Promise<void> {
    void this.messageBus.publish(trackedAction('serverOfflineInitial'));
    await this.setStart(memberId, utcNow());
  }
}
