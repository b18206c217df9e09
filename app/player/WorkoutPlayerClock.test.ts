/*
 * Checks the clock against fake timers, with its two sources of time moved apart on purpose. An
 * offset shifts only the monotonic time that the clock is given, and `vi.setSystemTime` shifts
 * only the wall time. Each test starts a clock through one helper and compares the ticks it has
 * collected.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ThreadTimers } from '@platform/timers/ThreadTimers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WorkoutPlayerClock } from './WorkoutPlayerClock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Seeks before it starts, because the clock decides at the start whether its first tick is due at
 * once.
 */
function startClock(firstTick = 0) {
  const bus = new MessageBus();
  let lateBy = 0;
  const clock = new WorkoutPlayerClock(
    new ThreadTimers(),
    () => performance.now() + lateBy,
    bus,
    loggerTo(() => {}),
  );
  const ticks: number[] = [];
  const stalled = vi.fn<() => void>();
  clock.tick$.subscribe((tick) => ticks.push(tick));
  clock.stalled$.subscribe(stalled);
  clock.seek(firstTick);
  clock.start();
  /** Time passes without a sample, and then one comes. */
  const wakeLate = (ms: number) => {
    // The last 100 ms pass through the timers and fire one sample at normal speed. The rest is a
    // jump: 3500 adds 3400 to the offset.
    lateBy += ms - 100;
    vi.advanceTimersByTime(100);
  };
  return { clock, bus, ticks, stalled, wakeLate };
}

// Tick 0 comes with the first sample, so tick 1 follows at 1000 ms. Tick 300 has to wait out a
// full period.
test.each([
  [0, [0], [0, 1]],
  [300, [], [300]],
])('starting at tick %i', (firstTick, atOnce, afterOneSecond) => {
  const { ticks } = startClock(firstTick);
  vi.advanceTimersByTime(999);
  expect(ticks).toEqual(atOnce);
  vi.advanceTimersByTime(1);
  expect(ticks).toEqual(afterOneSecond);
});

// Tick 200 falls at 1000 ms and tick 50 at 2000 ms, despite the seek at 1500. The new run then
// needs a whole second for 51.
test('paused time is not counted, and a seek keeps the rhythm', () => {
  const { clock, ticks, stalled } = startClock(200);
  vi.advanceTimersByTime(1500);
  clock.seek(50);
  vi.advanceTimersByTime(500);
  clock.pause();
  vi.advanceTimersByTime(600_000);
  clock.start();
  vi.advanceTimersByTime(1000);
  expect(ticks).toEqual([200, 50, 51]);
  expect(stalled).not.toHaveBeenCalled();
});

test('a late sample catches up, until a subscriber stops the clock', () => {
  const { clock, ticks, wakeLate } = startClock(94);
  clock.tick$.subscribe((tick) => tick === 99 && clock.pause());
  wakeLate(3500);
  expect(ticks).toEqual([94, 95, 96]);
  // In all 8500 ms have passed, so eight ticks are due and 101 would be the last. The pause at 99
  // cuts this short.
  wakeLate(5000);
  expect(ticks.slice(3)).toEqual([97, 98, 99]);
  // The next tick moves on even when a subscriber pauses during the current one.
  expect(clock.nextTick).toBe(100);
});

// The first gap exceeds the limit of 15 000 ms in monotonic time, the second only in wall time.
test.each([
  ['the page was frozen', (wakeLate: (ms: number) => void) => wakeLate(16_000)],
  ['the device slept and monotonic time stood still', () => vi.setSystemTime(Date.now() + 3_600_000)],
])('no second is invented when %s', (_, gap) => {
  const { clock, ticks, stalled, wakeLate } = startClock();
  vi.advanceTimersByTime(2000);
  gap(wakeLate);
  vi.advanceTimersByTime(5000);
  expect(ticks).toEqual([0, 1, 2]);
  expect(clock.nextTick).toBe(3);
  expect(stalled).toHaveBeenCalledOnce();
});

// The wall time difference turns negative, so the larger, monotonic one of 100 ms counts.
test('setting the wall clock back changes nothing', () => {
  const { ticks } = startClock();
  vi.advanceTimersByTime(1000);
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(1000);
  expect(ticks).toEqual([0, 1, 2]);
});

// Starting at 1 avoids the immediate tick, which would make eleven. The second toggle must not
// revive the disposed clock.
test('turbo mode runs ten times as fast until the clock is disposed', () => {
  const { clock, bus, ticks } = startClock(1);
  void bus.publish({ type: MessageTypes.ToggleTurboMode });
  vi.advanceTimersByTime(1000);
  clock.dispose();
  void bus.publish({ type: MessageTypes.ToggleTurboMode });
  vi.advanceTimersByTime(1000);
  expect(ticks).toHaveLength(10);
});
