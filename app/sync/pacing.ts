// How a synchronisation leaves room for the screen and for the web service.

import { inject } from '@app/core/container/inject';
import { giveWay } from '@platform/scheduling/giveWay';

export enum Throughput {
  Low,
  Normal,
  High,
}

/** Every fixed pause of the synchronisation, in milliseconds. */
export class SyncPauses {
  static readonly singleton = true;

  /** Requests for a member synchronisation that are this close together end in one run. */
  memberSync = 2000;
  /** The web service has this long to work on an uploaded ride before the results are fetched. */
  postRide = 10_000;
  /** The first screen has this long to render the prime's rows before their pictures are drawn. */
  primeImages = 1000;
  /** Background work holds back by this much at each step while the rider answers a survey. */
  userInput = 250;
  /** Catching up waits this long, and then ever longer, when the connection keeps dropping and returning. */
  reconnection = 1000;
  /** Work that has failed is tried again after this time, and then ever later. */
  retry = 5000;
  beforeBatch = { [Throughput.Low]: 200, [Throughput.Normal]: 100, [Throughput.High]: 0 };
}

/** Resolves with the milliseconds that it waited. Rejects as soon as the signal is aborted. */
export async function pause(milliseconds: number, signal?: AbortSignal): Promise<number> {
  signal?.throwIfAborted();
  if (milliseconds <= 0) return 0;
  await new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    signal?.addEventListener('abort', end);
  });
  signal?.throwIfAborted();
  return milliseconds;
}

/** For work that may go on during a ride. Rejects as soon as the signal is aborted, and does not wait for the work. */
export function unlessAborted<Result>(work: Promise<Result>, signal: AbortSignal): Promise<Result> {
  const aborted = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason as Error));
  });
  return Promise.race([work, aborted]);
}

const BATCH_SIZES = { [Throughput.Low]: 25, [Throughput.Normal]: 100, [Throughput.High]: 100 };

/** How many rows are asked for at once, and how far apart those requests begin. The running action sets the level. */
export class SyncThroughputStrategy {
  static readonly singleton = true;

  throughput = Throughput.Normal;

  private lastBatchAt = -Infinity;

  constructor(private readonly pauses = inject(SyncPauses)) {}

  get(): { readonly size: number; readonly wait: (signal?: AbortSignal) => Promise<number> } {
    const { throughput } = this;
    return { size: BATCH_SIZES[throughput], wait: (signal) => this.waitForTurn(throughput, signal) };
  }

  /** The time that the previous batch took counts towards the pause. */
  private async waitForTurn(throughput: Throughput, signal?: AbortSignal): Promise<number> {
    const waited = await pause(this.lastBatchAt + this.pauses.beforeBatch[throughput] - performance.now(), signal);
    this.lastBatchAt = performance.now();
    return waited;
  }
}

/** The pause between the steps of work that nobody waits for. */
export class SyncThrottlingStrategy {
  static readonly singleton = true;

  private isUserBusy = false;

  constructor(private readonly pauses = inject(SyncPauses)) {}

  setWait(isUserBusy: boolean): void {
    this.isUserBusy = isUserBusy;
  }

  async wait(signal?: AbortSignal): Promise<void> {
    await pause(this.isUserBusy ? this.pauses.userInput : 0, signal);
  }
}

/** Commands wait on it between their steps. */
export abstract class Scheduler {
  abstract wait(): Promise<void>;
}

export class AfterInteractionsScheduler extends Scheduler {
  wait(): Promise<void> {
    return giveWay();
  }
}

/** For the rows that the rider is waiting to see. */
export class SynchronousScheduler extends Scheduler {
  async wait(): Promise<void> {}
}
