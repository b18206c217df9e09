/*
 * Checks on a fake clock that the pause between batches runs from the start of the previous batch,
 * not from its end.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { SyncPauses, SyncThroughputStrategy, Throughput } from './pacing';

afterEach(() => vi.useRealTimers());

it('keeps the batches of a first synchronisation 200 ms apart, however long each takes', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  const strategy = new SyncThroughputStrategy(new SyncPauses());
  strategy.throughput = Throughput.Low;
  const waits: number[] = [];
  for (const batchTime of [0, 50, 500, 0]) {
    const waiting = strategy.get().wait();
    await vi.runAllTimersAsync();
    waits.push(await waiting);
    vi.advanceTimersByTime(batchTime);
  }
  // A batch of 50 ms leaves 200 - 50 = 150 ms.
  expect([strategy.get().size, waits]).toEqual([25, [0, 200, 150, 0]]);
});
