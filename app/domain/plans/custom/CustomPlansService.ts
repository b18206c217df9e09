/*
 * Holds the signed-in member's plans and works out which one runs today. A load waits for the
 * connection, takes a number, asks the endpoint, and stores the answer without the plans that have
 * ended, unless its number has fallen below `firstWanted`. A change of the signed-in id empties
 * the list, and `init` adds the triggers that start loads by themselves. The filter and
 * `currentPlan` both measure against the shared `today`.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { action, makeObservable, observableRef, reaction, when } from 'mobx';
import { MemberService } from '../../member/MemberService';
import { IMemberSettingServiceType } from '../../settings/IMemberSettingService';
import { MemberSettingKey } from '../../settings/MemberSettingKey';
import { SyncActionName } from '../../sync/ISyncService';
import type { CustomPlan } from './CustomPlan';
import { CustomPlanEndpoint } from './CustomPlanEndpoint';

/** The signed-in member's plans that end today or later. Observable. */
export class CustomPlansService {
  static readonly singleton = true;

  today: StoredDay;
  memberPlans: readonly CustomPlan[] = [];

  /** Loads are numbered, so that a late answer replaces neither a newer one nor another member's plans. */
  private lastStarted = 0;
  /**
   * The lowest load number whose answer is still taken. With loads 1 and 2 under way, the answer
   * to 2 sets this to 2, and 1 is dropped when it arrives. If 2 fails, 1 may still land.
   */
  private firstWanted = 0;
  private readonly subscriptions: (() => void)[];

  constructor(
    private readonly members = inject(MemberService),
    private readonly online = inject(OnlineService),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly bus = inject(MessageBus),
    private readonly endpoint = inject(CustomPlanEndpoint),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'CustomPlansService'),
  ) {
    this.today = todayOf(members);
    makeObservable<this, 'setPlans'>(this, {
      today: observableRef,
      memberPlans: observableRef,
      refreshTodaysDate: action,
      setPlans: action,
    });
    // Set up here, so that a change of id drops the plans even before `init`. One above the last
    // number shuts out the loads under way: after load 2 it is 3, the number that the next load
    // gets.
    this.subscriptions = [
      reaction(
        () => this.signedInId,
        () => this.setPlans([], this.lastStarted + 1),
      ),
    ];
  }

  /** Loads the plans now, at every sign-in, and after every full synchronisation. */
  init(): void {
    const load = (forceUpdate: boolean) => this.inBackground(this.fetchMemberPlans(forceUpdate));
    this.subscriptions.push(
      this.bus.subscribe(MessageTypes.AppActivated, () => this.refreshTodaysDate()),
      this.bus.subscribe(MessageTypes.SyncAction, ({ name, op }) => {
        if (name === String(SyncActionName.Full) && op === 'Completed') load(true);
      }),
      reaction(
        () => this.members.member?.id,
        () => load(false),
        { fireImmediately: true },
      ),
    );
  }

  dispose(): void {
    // `splice` empties the list, so a second call finds nothing left to stop.
    for (const stop of this.subscriptions.splice(0)) stop();
  }

  getCurrent(): readonly CustomPlan[] {
    return this.memberPlans;
  }

  get hasCurrentOrFuturePlans(): boolean {
    return this.memberPlans.length > 0;
  }

  /** The plan that runs today. */
  get currentPlan(): CustomPlan | null {
    // Both ends count: a plan that ends on 03-02 still runs that day.
    return this.memberPlans.find(({ start, end }) => this.today.isBetween(start, end, 'day', '[]')) ?? null;
  }

  refreshTodaysDate(): void {
    this.today = todayOf(this.members);
  }

  refresh(): Promise<void> {
    return this.fetchMemberPlans(true);
  }

  /** Waits until the device is online. A failed request rejects, and leaves the plans as they are. */
  async fetchMemberPlans(forceUpdate = false): Promise<void> {
    await when(() => this.online.isOnline);
    // Checked after the wait, because the member may have signed out while the device was offline.
    if (this.signedInId === null) return;
    const load = ++this.lastStarted;
    const plans = await this.endpoint.getCurrent({ cache: true, forceUpdate });
    if (load < this.firstWanted) return;

    // Must come before the filter, since the day may have changed since the last load.
    this.refreshTodaysDate();
    this.setPlans(
      plans.filter(({ end }) => !end.isBefore(this.today, 'day')),
      load,
    );
    // Not awaited, so a setting that cannot be saved is logged and does not reject the load.
    if (!this.hasCurrentOrFuturePlans && this.settings.value(MemberSettingKey.NeedsAdaptation))
      this.inBackground(this.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, false, { sync: true }));
  }

  private get signedInId(): number | null {
    return this.credentials.isAuthorized ? this.credentials.memberId : null;
  }

  private setPlans(plans: readonly CustomPlan[], firstWanted: number): void {
    this.memberPlans = plans;
    this.firstWanted = firstWanted;
  }

  private inBackground(work: Promise<void>): void {
    work.catch((failure: unknown) => this.logger.log('The plans were not brought up to date:', String(failure)));
  }
}
