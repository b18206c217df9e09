/*
 * Checks the intervals of `ThreadTimers` on a fake clock, which also drives `Date.now()`, so the
 * elapsed times are exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ThreadTimers } from './ThreadTimers';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('calls back first when due, then every period, until disposed', () => {
  const calls: number[] = [];
  const start = Date.now();
  const timer = new ThreadTimers().setInterval('tick', 50, 100, () => {
    calls.push(Date.now() - start);
    // Disposing inside the third callback, at 250, must prevent the tick at 350.
    if (calls.length === 3) timer.dispose();
  });
  const early = new ThreadTimers().setInterval('never', 50, 100, () => calls.push(-1));
  early.dispose();
  vi.advanceTimersByTime(1000);
  expect(calls).toEqual([50, 150, 250]);
});
