/*
 * Checks the times at which repeated requests run.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Backoff } from './Backoff';

afterEach(() => vi.useRealTimers());

it('slows down work that keeps asking for itself, and is prompt again after a calm', async () => {
  vi.useFakeTimers();
  const seconds: number[] = [];
  const start = performance.now();
  const backoff = new Backoff(async () => {
    if (seconds.push((performance.now() - start) / 1000) < 6) setTimeout(() => backoff.request(), 2000);
  }, 50_000);

  backoff.request();
  backoff.request();
  await vi.advanceTimersByTimeAsync(2_000_000);
  backoff.request();
  await vi.advanceTimersByTimeAsync(1);
  // Each run asks again after 2 s: 0 + 2 + 50 = 52, then 52 + 2 + 100 = 154. Waits stop growing at
  // 300 s.
  expect(seconds).toEqual([0, 52, 154, 356, 658, 960, 2000]);
});
