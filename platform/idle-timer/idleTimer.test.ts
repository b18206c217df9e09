// @vitest-environment document
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import idleTimer from './idleTimer';

class Lock extends EventTarget {
  released = false;

  async release(): Promise<void> {
    // A second call fires no event, so `turnPage` can go through all locks, released ones too.
    if (this.released) return;
    this.released = true;
    this.dispatchEvent(new Event('release'));
  }
}

const locks: Lock[] = [];
const held = () => locks.filter(({ released }) => !released).length;

const request = vi.fn(async () => {
  const lock = new Lock();
  locks.push(lock);
  return lock;
});

async function turnPage(visibilityState: 'visible' | 'hidden'): Promise<void> {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibilityState);
  // The state already reads hidden here, so the `renew` that each release sets off asks for
  // nothing.
  if (visibilityState === 'hidden') for (const lock of locks) await lock.release();
  document.dispatchEvent(new Event('visibilitychange'));
  await Promise.resolve();
}

// Without `configurable`, defining the property again for the second test would throw.
beforeEach(() => void Object.defineProperty(navigator, 'wakeLock', { value: { request }, configurable: true }));

test('the screen stays on, also after the page was hidden, until it may go dark again', async () => {
  await idleTimer.disable();
  // The second lock arrives while the first is held, so `hold` gives it back and one remains.
  await idleTimer.disable();
  expect(held()).toBe(1);

  await turnPage('hidden');
  expect(held()).toBe(0);
  await turnPage('visible');
  expect(held()).toBe(1);

  await idleTimer.enable();
  await turnPage('visible');
  expect(held()).toBe(0);
});

test('a lock that the system takes from a visible page is asked for again, until it is given', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(console, 'warn').mockReturnValue();
  await idleTimer.disable();
  // This refusal meets the request that `renew` makes when the lock below is released.
  request.mockRejectedValueOnce(new Error('battery low'));
  await locks.at(-1)!.release();
  // Advancing by zero lets the rejection reach `renew`, which sets its 30,000 ms retry without
  // running it.
  await vi.advanceTimersByTimeAsync(0);
  expect(held()).toBe(0);
  await vi.runOnlyPendingTimersAsync();
  expect(held()).toBe(1);
  await idleTimer.enable();
  expect(held()).toBe(0);
});

test('a lock that arrives after the screen may go dark is given back', async () => {
  // `enable` runs while the request is pending and finds no lock to release, so `hold` must do it
  // on arrival.
  await Promise.all([idleTimer.disable(), idleTimer.enable()]);
  expect(held()).toBe(0);
});

test('a browser that refuses tells its caller', async () => {
  // `disable` awaits `hold` directly, whereas `renew` would catch the failure and try later.
  request.mockRejectedValueOnce(new Error('battery low'));
  await expect(idleTimer.disable()).rejects.toThrow('battery low');
});
