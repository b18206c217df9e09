/*
 * Runs queued synchronisation actions one after another and tells each caller whether its action
 * ran. Enqueuing starts a processing loop unless one is active; the loop waits for the web
 * service, then takes entries until the queue is empty or the service is gone. Each action gets a
 * child container and an abort signal. Stopping, loading a ride or the end of the client's session
 * cancels the action in flight and drops the waiting entries. What failed or was dropped is
 * remembered in two flags, from which isWorkLeft is derived.
 */
import { HttpClient } from '@app/api/HttpClient';
import { OnlineService } from '@app/api/OnlineService';
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { ISignedInMemberType } from '@app/core/session/ISignedInMember';
import { DbContext } from '@app/data/context/DbContext';
import { MemberRepository } from '@app/data/repositories/plainRepositories';
import type { DbMember } from '@app/data/tables/memberTables';
import { SyncActionName, SyncState } from '@app/domain/sync/ISyncService';
import { action, makeObservable, observable, runInAction, when } from 'mobx';
import { SettingsType } from '../commands/Settings';
import { unlessAborted } from '../pacing';
import { type QueueEntry, SyncActionQueue } from './SyncActionQueue';

interface RunResult {
  readonly executed: boolean;
  readonly totalWaitTime: number;
}

/**
 * Stands for a refusal, a cancellation and a failure alike.
 */
const NOT_EXECUTED: RunResult = { executed: false, totalWaitTime: 0 };

/** Takes the queue's entries one at a time, and runs each action in a container of its own. Observable. */
export class SyncRunner {
  static readonly singleton = true;

  state = SyncState.Stopped;
  currentSyncAction: SyncActionName | null = null;
  isRiding = false;
  /** Some action or command has failed, or was turned away, since the last full synchronisation began. */
  isBehind = false;
  /** The last synchronisation of the member has failed. A full one leaves the member out, so it does not mend that. */
  isMemberBehind = false;

  private readonly queue = new SyncActionQueue();
  private isProcessing = false;
  private isStopped = false;
  /**
   * Set only while executeAction is past its ride check. It is what cancel acts on.
   */
  private inFlight: { readonly debugName: string; readonly controller: AbortController } | null = null;

  constructor(
    private readonly container = inject(Container),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly client = inject(HttpClient),
    private readonly members = inject(MemberRepository),
    private readonly online = inject(OnlineService),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'sync'),
  ) {
    makeObservable(this, {
      state: observable,
      currentSyncAction: observable,
      isRiding: observable,
      onRideIsLoaded: action,
    });
  }

  get isWorkLeft(): boolean {
    return !this.isStopped && (this.isBehind || this.isMemberBehind);
  }

  /** Nothing runs from now on. */
  stop(reason: string): void {
    this.isStopped = true;
    // cancel leaves the queue alone when no action is in flight, for instance while entries wait
    // for the web service, so they are dropped here first.
    this.queue.clear();
    this.cancel(reason);
  }

  /**
   * Resolves with false for an entry that was refused, dropped, cancelled or failed. True means
   * that the action ran to its end, even if some of its commands failed.
   */
  async enqueue(entry: Omit<QueueEntry, 'callback'>, priority: boolean): Promise<boolean> {
    if (this.isStopped) return false;
    return new Promise((callback) => {
      this.queue.enqueue({ ...entry, callback }, priority);
      void this.processQueue();
    });
  }

  /** Does nothing while no action is in flight. */
  cancel(reason: string): void {
    if (!this.inFlight) return;
    this.logger.logWithoutIndexing(`Cancel sync ${this.inFlight.debugName} because ${reason}`);
    // The dropped entries never reach the loop in runWhileAvailable, which would otherwise record
    // them as not executed.
    this.isBehind = true;
    this.queue.clear();
    this.inFlight.controller.abort();
  }

  onRideIsLoaded(workoutRecordId: string | null): void {
    // Setting this also wakes a processing loop that waits for the web service. Its entries are
    // then taken and refused, although cancel had nothing in flight to abort.
    this.isRiding = workoutRecordId !== null;
    if (this.isRiding) this.cancel(`ride is loaded ${workoutRecordId}`);
  }

  private async processQueue(): Promise<void> {
    // One loop serves all callers. An entry that arrives meanwhile is picked up by that loop.
    if (this.isProcessing) return;
    this.isProcessing = true;
    while (this.queue.length > 0) {
      await when(() => this.online.serverIsAvailable || this.isRiding);
      await this.runWhileAvailable();
    }
    // Nothing is awaited between the last look at the queue and this line, so no entry can slip in
    // unnoticed.
    this.isProcessing = false;
  }

  private async runWhileAvailable(): Promise<void> {
    this.logger.logWithoutIndexing('Process Sync Queue');
    runInAction(() => (this.state = SyncState.Running));
    // When the service goes away between two actions, the remaining entries stay queued and
    // processQueue waits again.
    for (let entry = this.next(); entry; entry = this.next()) {
      const start = performance.now();
      const { executed, totalWaitTime } = await this.executeAction(entry);
      this.trackSyncAction(entry.debugName, performance.now() - start, totalWaitTime);
      // Recorded before the callback, so a caller that learns of the refusal already finds
      // isWorkLeft up to date.
      this.isBehind ||= !executed;
      entry.callback(executed);
    }
    runInAction(() => {
      this.currentSyncAction = null;
      this.state = SyncState.Stopped;
    });
    this.logger.logWithoutIndexing('Sync Queue processing complete');
  }

  /** During a ride the callers get their refusal at once, whatever the state of the web service. */
  private next(): QueueEntry | undefined {
    return this.online.serverIsAvailable || this.isRiding ? this.queue.dequeue() : undefined;
  }

  private async executeAction(entry: QueueEntry): Promise<RunResult> {
    const { debugName } = entry;
    const log = (...values: unknown[]) => this.logger.logWithoutIndexing('Action', debugName, ...values);
    log('start');
    if (this.isRiding) {
      log('abort because ride is in-progress');
      return NOT_EXECUTED;
    }
    // The action can be cancelled from here on: a ride may load while the member or the code is being read.
    const controller = new AbortController();
    this.inFlight = { debugName, controller };
    // Held in a constant so that the listener is removed from the same signal it was added to,
    // even if the client has a new session by then.
    const { session } = this.client;
    const onSessionEnded = () => this.cancel('another sign-in has begun');
    session.addEventListener('abort', onSessionEnded);
    try {
      const member = await this.auth();
      if (member) return await this.run(entry, member, controller.signal);
      log('abort because member is not authorized');
    } catch (failure) {
      // An abort surfaces as an exception too, so the signal is asked first to tell a cancellation
      // from a real failure.
      if (controller.signal.aborted) log('canceled', failure);
      else log(this.online.serverIsAvailable ? 'unhandled error' : 'Server is offline', failure);
    } finally {
      session.removeEventListener('abort', onSessionEnded);
      this.inFlight = null;
      log('end');
    }
    return NOT_EXECUTED;
  }

  /** Null also while the client tries other credentials: another rider is signing in. */
  private async auth(): Promise<DbMember | null> {
    const { authToken, memberId } = this.credentials;
    if (!authToken || !memberId || authToken !== this.client.authToken) return null;
    return this.members.find(memberId);
  }

  private async run(entry: QueueEntry, member: DbMember, signal: AbortSignal): Promise<RunResult> {
    // The signal may have been aborted while the member was read. unlessAborted only listens for a
    // future abort and would miss that one.
    signal.throwIfAborted();
    const Action = await unlessAborted(entry.loadAction(), signal);

    const scope = this.container.createChild();
    scope.bind(SettingsType).toConstant({ ...entry.settings, member });
    scope.bind(ISignedInMemberType).toConstant({ current: member });
    // As a singleton of this scope, the context is shared by what the scope builds, and the
    // finally block below disposes that same instance.
    scope.bind(DbContext).toSelf().asSingleton();

    const syncAction = scope.build(Action);
    runInAction(() => (this.currentSyncAction = syncAction.name));
    // Fires at most once, when the action first becomes productive. The finally block ends the
    // watch for an action that never does.
    const stopWatching = when(
      () => syncAction.isProductive,
      () => (this.state = SyncState.Productive),
    );
    try {
      await syncAction.run(signal);
      const { name, hasFailedCommands } = syncAction;
      const isMember = name === SyncActionName.Member;
      // One full synchronisation is enough for a change of the member that the web service refuses each time.
      this.isBehind ||= hasFailedCommands && !(isMember && this.isMemberBehind);
      // Must follow the line above, which needs the result of the previous member run. A first
      // failure sets both flags; a second in a row leaves isBehind as it is; a success clears only
      // this one.
      if (isMember) this.isMemberBehind = hasFailedCommands;
      return { executed: true, totalWaitTime: syncAction.totalWaitTime };
    } finally {
      stopWatching();
      scope.get(DbContext).dispose();
    }
  }

  private trackSyncAction(syncAction: string, completedIn: number, timeSpentWaiting: number): void {
    // An action that took 1500 ms and paused for 400 ms of them was active for 1100 ms.
    const activeTime = completedIn - timeSpentWaiting;
    const queueLength = this.queue.length;
    void this.messageBus.publish(
      trackedAction('SyncActionExecuted', { syncAction, completedIn, timeSpentWaiting, activeTime, queueLength }),
    );
  }
}
