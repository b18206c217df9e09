/*
 * Runs a list of commands one after another as a single turn and reports it on the message bus.
 * `run` asks the subclass whether there is work, sets the throughput level for the turn, collects
 * the commands and works through them, then puts the former level back. Unless `failsWithCommand`
 * is set, a failing command leaves only a flag and a log entry, and the next one follows; an
 * aborted signal ends the turn. Real work shows in `isProductive` while a measured command is
 * still running, whereas its waiting time is added once it has succeeded.
 */
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import type { SyncActionName } from '@app/domain/sync/ISyncService';
import { makeObservable, observable, when } from 'mobx';
import { SyncThroughputStrategy, Throughput } from '../pacing';
import type { Command } from './Command';
import { SettingsType } from './Settings';

/** One turn of the queue: commands that run in order, between a "Started" and a "Completed" message. */
export abstract class SyncAction {
  abstract readonly name: SyncActionName;

  /** True once any command has had real work. Observable. */
  isProductive = false;
  /**
   * A cancellation does not set this. When the action goes on after a failure, `run` still
   * resolves, so a caller has to look here to learn of it.
   */
  hasFailedCommands = false;
  /** Milliseconds that the commands spent in pauses and giving way to the screen. */
  totalWaitTime = 0;

  /** If true, the action rejects when a command fails. If false, it continues with the next command. */
  protected readonly failsWithCommand: boolean = false;

  constructor(
    protected readonly container = inject(Container),
    protected readonly settings = inject(SettingsType),
    protected readonly messageBus = inject(MessageBus),
    private readonly throughputStrategy = inject(SyncThroughputStrategy),
    protected readonly logger: ITaggedLogger = inject(TaggedLogger, 'sync'),
  ) {
    // An outer action waits on this field with `when`, which reacts to observable fields only.
    makeObservable(this, { isProductive: observable });
  }

  async run(signal: AbortSignal): Promise<void> {
    const { name, throughputStrategy } = this;
    // Commands read the level from the strategy while they run, so it has to be put back even
    // after a failure or a cancellation.
    const currentThroughput = throughputStrategy.throughput;
    try {
      if (!(await this.shouldRun())) return;
      void this.messageBus.publish({ type: MessageTypes.SyncAction, name, op: 'Started' });
      throughputStrategy.throughput = await this.determineThroughput();
      await this.beforeRun(signal);
      // The commands are asked for only after `beforeRun` has finished, so the list may depend on
      // what that step did.
      await this.runCommands(await this.getCommands(signal), signal);
      await this.afterRunSuccess(signal);
    } finally {
      throughputStrategy.throughput = currentThroughput;
      void this.messageBus.publish({ type: MessageTypes.SyncAction, name, op: 'Completed' });
    }
  }

  protected abstract getCommands(signal: AbortSignal): Command[] | Promise<Command[]>;

  protected shouldRun(): boolean | Promise<boolean> {
    return true;
  }

  protected determineThroughput(): Throughput | Promise<Throughput> {
    return Throughput.Normal;
  }

  /** Runs after the "Started" message. */
  protected async beforeRun(_signal: AbortSignal): Promise<void> {}

  /** Runs unless the action was cancelled, also when commands have failed. */
  protected async afterRunSuccess(_signal: AbortSignal): Promise<void> {}

  /** Runs another action inside this one's turn. */
  protected async runNested(Action: new () => SyncAction, signal: AbortSignal): Promise<void> {
    const nested = this.container.build(Action);
    await this.following(nested, () => nested.run(signal));
    // Reached only if the nested run resolves. The flag is combined with `||=`, so a nested
    // success does not wipe out an earlier failure.
    this.totalWaitTime += nested.totalWaitTime;
    this.hasFailedCommands ||= nested.hasFailedCommands;
  }

  private async runCommands(commands: readonly Command[], signal: AbortSignal): Promise<void> {
    this.logger.logWithoutIndexing(`Running commands for ${this.name}`);
    for (const command of commands) {
      try {
        signal.throwIfAborted();
        await (this.failsWithCommand ? command.execute(signal) : this.runMeasured(command, signal));
      } catch (failure) {
        // The signal decides, not the kind of error: whatever a command throws after an abort
        // counts as cancellation and not as a failed command.
        if (signal.aborted) {
          this.logger.logWithoutIndexing(`Command cancelled: ${command.debugName}`);
          throw failure;
        }
        this.hasFailedCommands = true;
        this.logger.logWithIndexing('Sync command failed', command.debugName, failure);
        if (this.failsWithCommand) throw failure;
      }
    }
    // The last command may end normally although the signal was aborted meanwhile; without this
    // check `afterRunSuccess` would still run.
    signal.throwIfAborted();
  }

  private async runMeasured(command: Command, signal: AbortSignal): Promise<void> {
    const start = performance.now();
    this.logger.logWithoutIndexing(`Executing command: ${command.debugName}`);
    await this.following(command, () => command.execute(signal));
    this.commandMetrics(command, performance.now() - start);
  }

  private async following(worker: { readonly isProductive: boolean }, work: () => Promise<void>): Promise<void> {
    const stopWatching = when(
      () => worker.isProductive,
      () => (this.isProductive = true),
    );
    // If the worker never becomes productive, the watcher would otherwise outlive it.
    await work().finally(stopWatching);
  }

  /**
   * With a total of 1000, waits of 100 and 50, 400 for http and 600 for the database, the rest
   * would be -150, so `other` is reported as 0.
   */
  private commandMetrics(command: Command, total: number): void {
    const { waitTime, httpMetrics: http, fileSystemMetrics: fs, databaseMetrics: db, schedulerMetrics } = command;
    const waiting = waitTime + schedulerMetrics.duration;
    this.totalWaitTime += waiting;
    void this.messageBus.publish(
      trackedAction('SyncCommandExecuted', {
        command: command.debugName,
        total,
        waiting: waitTime,
        waitingOnUserInteractions: schedulerMetrics.duration,
        http: http.duration,
        httpActions: http.actions,
        fs: fs.duration,
        fsActions: fs.actions,
        db: db.duration,
        dbActions: db.actions,
        // Fetching overlaps saving, so the parts may add up to more than the whole.
        other: Math.max(0, total - waiting - http.duration - fs.duration - db.duration),
        productive: command.isProductive,
      }),
    );
  }
}
