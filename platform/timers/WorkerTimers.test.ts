/*
 * Checks that `WorkerTimers` moves its pending intervals to this thread once the worker reports an
 * error, and starts later ones here directly.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { WorkerTimers } from './WorkerTimers';

test('the timers go on when their worker cannot be loaded', () => {
  class UnreachableWorker extends EventTarget {
    constructor() {
      super();
      // Deferred, because the error listener is added only after the constructor returns.
      setTimeout(() => this.dispatchEvent(new Event('error')));
    }

    postMessage(): void {}
  }
  vi.useFakeTimers();
  vi.stubGlobal('Worker', UnreachableWorker);
  vi.spyOn(console, 'warn').mockReturnValue();
  onTestFinished(() => void vi.unstubAllGlobals().useRealTimers());

  const timers = new WorkerTimers();
  const calls: string[] = [];
  const clock = timers.setInterval('clock', 100, 100, () => calls.push('tick'));
  timers.setTimeout('dropped', 50, () => calls.push('dropped')).dispose();
  vi.advanceTimersByTime(250);
  clock.dispose();
  timers.setTimeout('later', 50, () => calls.push('later'));
  // Far beyond 50, so a one-off timer that failed to dispose its interval of 1000 would show up as
  // repeats.
  vi.advanceTimersByTime(5000);
  expect(calls).toEqual(['tick', 'tick', 'later']);
});
