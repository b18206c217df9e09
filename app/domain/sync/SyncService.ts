/*
 * Keeps the member and the member's settings in step with the web service through a single queue.
 * Activation and reconnection go through `syncMember`, which merges calls that come close
 * together, while a sign-in and a changed setting enter the queue directly. A command that fails
 * resolves with false, and the queue moves on.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { reaction } from 'mobx';
import { MemberSyncService } from '../member/MemberSyncService';
import { MemberSettingSync } from '../settings/MemberSettingSync';
import type { ISyncService } from './ISyncService';
import { MergedCalls } from './MergedCalls';

const MEMBER_PAUSE = 2000;

/**
 * Runs one synchronisation at a time. What cannot be sent now is marked in the database, and goes at the next sign-in,
 * activation or reconnection, also after a restart.
 */
export class SyncService implements ISyncService {
  private last: Promise<unknown> = Promise.resolve();
  private readonly memberRuns: MergedCalls<boolean>;

  constructor(
    memberPause = MEMBER_PAUSE,
    private readonly memberSync: Pick<MemberSyncService, 'sync'> = inject(MemberSyncService),
    private readonly settingSync: Pick<MemberSettingSync, 'sync' | 'pushOne'> = inject(MemberSettingSync),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly online: Pick<OnlineService, 'isOnline'> = inject(OnlineService),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'sync'),
  ) {
    this.memberRuns = new MergedCalls(() => this.runMember(), memberPause);
  }

  /** Follows the application from now on. */
  init(): void {
    // Call this once, since each call subscribes again.
    this.messageBus.subscribe(MessageTypes.AppActivated, () => this.syncMember());
    // The member has just come with the sign-in itself.
    this.messageBus.subscribe(MessageTypes.DidLogin, () =>
      this.enqueue('Member Settings', () => this.settingSync.sync()),
    );
    // A reaction does not run for its initial value, so being online already at this point starts
    // nothing.
    reaction(
      () => this.online.isOnline,
      (isOnline) => {
        if (isOnline) void this.syncMember();
      },
    );
  }

  /** Later also brings the planned activities, whose days depend on the member's time zone. */
  syncMember(_timezoneUpdated = false): Promise<boolean> {
    // With the default pause, calls at 0 and 1500 ms share one run, which is queued at 3500 ms.
    return this.memberRuns.call();
  }

  syncMemberSetting(key: string): Promise<boolean> {
    return this.enqueue('Member Setting', () => this.settingSync.pushOne(key));
  }

  private async runMember(): Promise<boolean> {
    // Both are queued before either is awaited, so no other command comes between them. The
    // settings run even if the member failed, but the result is then false.
    const runs = [
      this.enqueue('Member', () => this.memberSync.sync()),
      this.enqueue('Member Settings', () => this.settingSync.sync()),
    ];
    return (await Promise.all(runs)).every(Boolean);
  }

  private enqueue(name: string, run: () => Promise<unknown>): Promise<boolean> {
    // A plain `then` is enough because `attempt` catches what `run` throws. A rejection here would
    // keep the later commands from running.
    const result = this.last.then(() => this.attempt(name, run));
    this.last = result;
    return result;
  }

  private async attempt(name: string, run: () => Promise<unknown>): Promise<boolean> {
    // Tested when the command's turn comes, because the connection or the sign-in may have gone
    // while it waited.
    if (!this.credentials.isAuthorized || !this.online.isOnline) return false;
    try {
      await run();
      return true;
    } catch (failure) {
      this.logger.log('Sync command failed', name, String(failure));
      return false;
    }
  }
}
