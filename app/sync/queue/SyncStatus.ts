/*
 * Listens on the message bus and keeps the progress of the current sync, the names of the running
 * actions and whether the prime sync is done as state for the screens. Progress messages go
 * through setProgress and action messages through onAction, while the riding state and the current
 * action are read straight from the runner. A prime sync also starts a timer, which logs and
 * publishes a message when the sync has not ended within a minute.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import type { SyncMessageMetadata } from '@app/core/messages/Message';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import { type ISyncStatus, SyncActionName } from '@app/domain/sync/ISyncService';
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { SyncRunner } from './SyncRunner';

/**
 * In milliseconds.
 */
const PRIME_ALARM = 60_000;

/** Turns the messages of actions and commands into the state that screens watch. Observable. */
export class SyncStatus implements ISyncStatus {
  currentSyncMetadata: SyncMessageMetadata | null = null;
  currentSyncPercentage = 0;
  isPrimeSyncComplete = false;

  /**
   * Holds the names of the actions that have started and not ended. The getters below derive their
   * answers from it, so there is no flag for each action to keep in step.
   */
  private readonly runningActions = observable.set<string>();
  private primeSyncTimeout: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    protected readonly runner = inject(SyncRunner),
    protected readonly messageBus = inject(MessageBus),
    protected readonly logger: ITaggedLogger = inject(TaggedLogger, 'sync'),
  ) {
    // The type argument names the two members that are not public, which MobX's types would
    // otherwise reject as keys.
    makeObservable<this, 'setProgress' | 'onAction'>(this, {
      currentSyncMetadata: observableRef,
      currentSyncPercentage: observable,
      isPrimeSyncComplete: observable,
      isCalendarSyncing: computed,
      setProgress: action,
      onAction: action,
    });
    messageBus.subscribe(MessageTypes.SyncStarted, ({ metadata }) => this.setProgress(metadata, 0));
    // The message carries a fraction: 0.456 becomes 46.
    messageBus.subscribe(MessageTypes.SyncProgress, ({ metadata, info }) =>
      this.setProgress(metadata, Math.round(100 * info.percentage)),
    );
    // Keeps the metadata of the sync that ended. At 100 percent isCalendarSyncing turns false by
    // itself, unless a full sync is still running.
    messageBus.subscribe(MessageTypes.SyncCompleted, () => this.setProgress(this.currentSyncMetadata, 100));
    messageBus.subscribe(MessageTypes.SyncAction, ({ name, op }) => this.onAction(name, op === 'Started'));
  }

  get state() {
    return this.runner.state;
  }

  get isRiding(): boolean {
    return this.runner.isRiding;
  }

  get currentSyncAction(): SyncActionName | null {
    return this.runner.currentSyncAction;
  }

  get isFullSyncInProgress(): boolean {
    return this.runningActions.has(SyncActionName.Full);
  }

  get isCustomPlanPhasesSyncInProgress(): boolean {
    return this.runningActions.has(SyncActionName.CustomPlanPhases);
  }

  get isRidegradesRoleSyncInProgress(): boolean {
    return this.runningActions.has(SyncActionName.RidegradesRole);
  }

  /**
   * Also true before such a sync has ever started.
   */
  get isRidegradesRoleSyncComplete(): boolean {
    return !this.isRidegradesRoleSyncInProgress;
  }

  get isCalendarSyncing(): boolean {
    if (this.isFullSyncInProgress) return true;
    return !!this.currentSyncMetadata?.isCalendarRelated && this.currentSyncPercentage < 100;
  }

  protected setProgress(metadata: SyncMessageMetadata | null, percentage: number): void {
    this.currentSyncMetadata = metadata;
    this.currentSyncPercentage = percentage;
  }

  private onAction(name: string, isStarting: boolean): void {
    if (isStarting) this.runningActions.add(name);
    else this.runningActions.delete(name);
    if (name !== SyncActionName.Prime) return;
    this.isPrimeSyncComplete = !isStarting;
    // Runs for a start as well as an end, so a repeated start begins a new minute and at most one
    // timer is pending.
    clearTimeout(this.primeSyncTimeout);
    if (isStarting) this.primeSyncTimeout = setTimeout(() => this.reportSlowPrime(), PRIME_ALARM);
  }

  private reportSlowPrime(): void {
    this.logger.log('Prime sync is taking a long time, 60s timer triggered.');
    void this.messageBus.publish(trackedAction('PrimeSyncTimeout'));
  }
}
