/*
 * Checks the idle time, failed loads, the empty callback and clearing of the cache on a fake
 * clock, with an idle time of 1000 milliseconds throughout.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TimerCache } from './TimerCache';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a value stays while it is read, and is loaded again after an idle time', async () => {
  let loads = 0;
  const cache = new TimerCache(1000, async () => ++loads);
  const read = [];
  // Each read restarts the idle time, so the value outlives two pauses of 999. The pause of 1000
  // lets the timer fire, and the last read loads again.
  for (const pause of [0, 999, 999, 1000]) {
    vi.advanceTimersByTime(pause);
    read.push(await cache.get('run'));
  }
  expect(read).toEqual([1, 1, 1, 2]);
});

test('a failed load is tried again at the next read', async () => {
  const cache = new TimerCache(1000, vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue('swim'));
  await expect(cache.get(1)).rejects.toThrow('offline');
  expect(await cache.get(1)).toBe('swim');
});

test('it tells once when its last value has gone', async () => {
  const onEmpty = vi.fn();
  const cache = new TimerCache(1000, async (key: string) => key, onEmpty);
  await cache.get('run');
  await cache.get('swim');
  // Deleting "run" leaves "swim", so the cache is not empty yet. The second delete finds nothing
  // and returns false.
  expect([cache.delete('run'), cache.delete('run')]).toEqual([true, false]);
  expect(onEmpty).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(onEmpty).toHaveBeenCalledOnce();
});

test('it can be cleared, and no earlier timer ends what is loaded afterwards', async () => {
  const [onMiss, onEmpty] = [vi.fn(async (key: string) => key), vi.fn()];
  const cache = new TimerCache(1000, onMiss, onEmpty);
  await cache.get('run');
  await cache.get('swim');
  vi.advanceTimersByTime(600);
  cache.clear();
  expect(onEmpty).toHaveBeenCalledOnce();
  await cache.get('run');
  // This is 1200 after the first load: a timer left from then would have fired at 1000 and forced
  // a fourth load.
  vi.advanceTimersByTime(600);
  await cache.get('run');
  expect(onMiss).toHaveBeenCalledTimes(3);
});
