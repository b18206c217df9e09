// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import idleTimer from './idleTimer';

const locks: { released: boolean; release: () => Promise<void> }[] = [];
const held = () => locks.filter(({ released }) => !released).length;

const request = vi.fn(async () => {
  const lock = { released: false, release: async () => void (lock.released = true) };
  locks.push(lock);
  return lock;
});

async function turnPage(visibilityState: 'visible' | 'hidden'): Promise<void> {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibilityState);
  if (visibilityState === 'hidden') for (const lock of locks) lock.released = true;
  document.dispatchEvent(new Event('visibilitychange'));
  await Promise.resolve();
}

beforeEach(() => void Object.defineProperty(navigator, 'wakeLock', { value: { request }, configurable: true }));

test('the screen stays on, also after the page was hidden, until it may go dark again', async () => {
  await idleTimer.disable();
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

test('a lock that arrives after the screen may go dark is given back', async () => {
  await Promise.all([idleTimer.disable(), idleTimer.enable()]);
  expect(held()).toBe(0);
});

test('a browser that refuses tells its caller', async () => {
  request.mockRejectedValueOnce(new Error('battery low'));
  await expect(idleTimer.disable()).rejects.toThrow('battery low');
});
