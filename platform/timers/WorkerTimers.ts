import { ThreadTimers } from './ThreadTimers';
import type { TimerHandle, Timers } from './Timers';
import type { IntervalMessage } from './timers.worker';

const ONCE = 1000;

interface Interval {
  readonly callback: () => void;
  /** Starts the interval anew on this thread. */
  readonly takeOver: () => void;
}

/** Timers for a ride that goes on while the page is hidden: a worker ticks, and browsers let workers keep time. */
export class WorkerTimers implements Timers {
  private worker: Worker | null = null;
  private hasWorkerFailed = false;
  private readonly intervals = new Map<number, Interval>();
  private lastId = 0;

  setTimeout(name: string, ms: number, callback: () => void): TimerHandle {
    const timer = this.setInterval(name, ms, ONCE, () => {
      timer.dispose();
      callback();
    });
    return timer;
  }

  setInterval(name: string, due: number, period: number, callback: () => void): TimerHandle {
    const startHere = () => new ThreadTimers().setInterval(name, due, period, callback);
    if (this.hasWorkerFailed) return startHere();
    const id = ++this.lastId;
    let takenOver: TimerHandle | undefined;
    this.intervals.set(id, { callback, takeOver: () => (takenOver = startHere()) });
    this.post({ id, due, period });
    return {
      name,
      dispose: () => {
        takenOver?.dispose();
        if (this.intervals.delete(id)) this.post({ id });
      },
    };
  }

  private post(message: IntervalMessage): void {
    this.worker ??= this.start();
    this.worker.postMessage(message);
  }

  private start(): Worker {
    const worker = new Worker(new URL('./timers.worker.ts', import.meta.url), { type: 'module' });
    worker.addEventListener('message', ({ data }: MessageEvent<number>) => this.intervals.get(data)?.callback());
    worker.addEventListener('error', () => this.doWithoutWorker());
    return worker;
  }

  /** The worker's script may fail to load. Throttled timers on this thread are better than none. */
  private doWithoutWorker(): void {
    console.warn('the timers run without their worker');
    this.hasWorkerFailed = true;
    for (const { takeOver } of this.intervals.values()) takeOver();
    this.intervals.clear();
  }
}
