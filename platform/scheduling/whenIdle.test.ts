// @vitest-environment document
import { afterEach, expect, test, vi } from 'vitest';
import { whenIdle } from './whenIdle';

// Keeps the fake clock, the silenced console and the stubbed global out of the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('jobs run one at a time, past one that fails and one that is withdrawn', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const started: string[] = [];
  let failFirst = () => {};
  whenIdle(() => {
    started.push('first');
    // Stays pending until the test rejects it, which holds up the two jobs behind it.
    return new Promise((_, reject) => (failFirst = () => reject(new Error('Unreadable'))));
  });
  const withdraw = whenIdle(async () => void started.push('second'));
  whenIdle(async () => void started.push('third'));
  await vi.runAllTimersAsync();
  expect(started).toEqual(['first']);

  // The second job is withdrawn while it still waits, before the failure of the first lets the
  // queue go on.
  withdraw();
  failFirst();
  await vi.runAllTimersAsync();
  expect(started).toEqual(['first', 'third']);
});

test('jobs wait while the rider scrolls, and no longer than a frame or so once the page stands still', async () => {
  vi.useFakeTimers();
  // Calls back only when the timeout has run out, as in a browser that is never idle.
  vi.stubGlobal('requestIdleCallback', (resume: () => void, { timeout }: { timeout: number }) =>
    setTimeout(resume, timeout),
  );
  let done = 0;
  dispatchEvent(new Event('scroll'));
  for (let count = 0; count < 6; count++) whenIdle(async () => void done++);
  await vi.advanceTimersByTimeAsync(150);
  expect(done).toBe(0);
  // Six jobs in 200 ms leave each about 33 ms.
  await vi.advanceTimersByTimeAsync(200);
  expect(done).toBe(6);
});
