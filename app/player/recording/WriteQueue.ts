import { sendError } from '@app/core/logging/errorReports';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { isDiskFull } from '@platform/storage/isDiskFull';
import type { TimerHandle, Timers } from '@platform/timers/Timers';

const RETRY_AFTER_MS = 5000;
/** The rider is told only of a disk that has failed for this long. */
const ALARM_AFTER_MS = 10_000;
/** A failure because of a full disk does not count, since the rider can free space at any time. */
const ATTEMPTS_PER_STEP = 5;

export interface WriteStep {
  readonly run: () => Promise<void>;
  /** The step is never given up, because no later step makes up for it. */
  readonly isEssential?: boolean;
  /** Called once, when the step is first held up by a failure. */
  readonly onHeldUp?: (error: unknown) => void;
}

interface WriteQueueEvents {
  /** Everything has been written. */
  readonly onEmpty: () => void;
  /** Called once, when nothing could be written for a while. */
  readonly onKeepsFailing: (error: unknown) => void;
}

/**
 * Runs the writes of one ride one after another, and tries again what fails. Every round begins with `catchUp`, so no
 * step can hold up the recording of seconds, and every step finds the file complete.
 */
export class WriteQueue {
  private readonly waiting = new Map<WriteStep, { failures: number; wasHeldUp: boolean }>();
  private readonly rounds = new OneAtATime();
  private isRetryDue = false;
  /** Runs while the writes are failing. */
  private alarm: TimerHandle | null = null;

  constructor(
    private readonly catchUp: () => Promise<void>,
    private readonly events: WriteQueueEvents,
    private readonly timers: Timers,
    private readonly logger: ITaggedLogger,
  ) {}

  /** Resolves when every round that was asked for so far has run, whether or not it succeeded. */
  get idle(): Promise<void> {
    return this.rounds.idle;
  }

  add(step: WriteStep): void {
    this.waiting.set(step, { failures: 0, wasHeldUp: false });
    this.run();
  }

  /** Drops the steps that have not run. */
  clear(): void {
    this.waiting.clear();
  }

  run(): void {
    void this.rounds.run(() => this.runRound().catch((error: unknown) => this.onFailure(error)));
  }

  private async runRound(): Promise<void> {
    do {
      // Chosen before `catchUp`: a step that is added during that write may need seconds that were not written by it.
      const [step] = this.waiting.keys();
      await this.catchUp();
      if (step) await this.runStep(step);
    } while (this.waiting.size > 0);
    if (this.alarm) this.logger.logWithoutIndexing('The ride is being written again.');
    this.alarm?.dispose();
    this.alarm = null;
    this.events.onEmpty();
  }

  private async runStep(step: WriteStep): Promise<void> {
    const state = this.waiting.get(step);
    if (!state) return;
    try {
      await step.run();
    } catch (error) {
      if (step.isEssential || isDiskFull(error) || ++state.failures < ATTEMPTS_PER_STEP) throw error;
      this.logger.logWithIndexing('Giving up a step of saving the ride.', error);
    }
    this.waiting.delete(step);
  }

  /** A ride that is paused or over has no further ticks, so nothing else would try again. */
  private scheduleRetry(): void {
    if (this.isRetryDue) return;
    this.isRetryDue = true;
    this.timers.setTimeout('ride-write-retry', RETRY_AFTER_MS, () => {
      this.isRetryDue = false;
      this.run();
    });
  }

  private onFailure(error: unknown): void {
    this.scheduleRetry();
    if (!this.alarm) {
      this.logger.logWithIndexing('The ride could not be written. It is kept in memory and tried again.', error);
      sendError(error);
      this.alarm = this.timers.setTimeout('ride-write-alarm', ALARM_AFTER_MS, () => this.events.onKeepsFailing(error));
    }
    for (const [step, state] of this.waiting) {
      if (!state.wasHeldUp) step.onHeldUp?.(error);
      state.wasHeldUp = true;
    }
  }
}
