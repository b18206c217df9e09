import type { TimerHandle, Timers } from './Timers';

/**
 * The timers of this thread, for use inside a worker and in tests. In a hidden page they would fire only once a minute.
 */
export class ThreadTimers implements Timers {
  setTimeout(name: string, ms: number, callback: () => void): TimerHandle {
    const timer = setTimeout(callback, ms);
    return { name, dispose: () => clearTimeout(timer) };
  }

  setInterval(name: string, due: number, period: number, callback: () => void): TimerHandle {
    let interval: ReturnType<typeof setInterval> | undefined;
    const first = setTimeout(() => {
      interval = setInterval(callback, period);
      callback();
    }, due);
    return {
      name,
      dispose() {
        clearTimeout(first);
        clearInterval(interval);
      },
    };
  }
}
