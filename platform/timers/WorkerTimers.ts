import type { TimerHandle, Timers } from './Timers';
import type { IntervalMessage } from './timers.worker';

const ONCE = 1000;

/** Timers for a ride that goes on while the page is hidden: a worker ticks, and browsers let workers keep time. */
export class WorkerTimers implements Timers {
  private worker: Worker | null = null;
  private readonly callbacks = new Map<number, () => void>();
  private lastId = 0;

  setTimeout(name: string, ms: number, callback: () => void): TimerHandle {
    const timer = this.setInterval(name, ms, ONCE, () => {
      timer.dispose();
      callback();
    });
    return timer;
  }

  setInterval(name: string, due: number, period: number, callback: () => void): TimerHandle {
    const id = ++this.lastId;
    this.callbacks.set(id, callback);
    this.post({ id, due, period });
    return {
      name,
      dispose: () => {
        if (this.callbacks.delete(id)) this.post({ id });
      },
    };
  }

  private post(message: IntervalMessage): void {
    this.worker ??= this.start();
    this.worker.postMessage(message);
  }

  private start(): Worker {
    const worker = new Worker(new URL('./timers.worker.ts', import.meta.url), { type: 'module' });
    worker.addEventListener('message', ({ data }: MessageEvent<number>) => this.callbacks.get(data)?.());
    return worker;
  }
}
