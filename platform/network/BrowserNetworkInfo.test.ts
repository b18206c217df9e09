/*
 * Runs the class against stubbed browser globals and checks that a fetch and a listener report the
 * same state, also for a loopback host while the browser is offline.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { BrowserNetworkInfo } from './BrowserNetworkInfo';

afterEach(() => void vi.unstubAllGlobals());

it.each([
  { hostname: 'velantor.example', onLine: true, isConnected: true },
  { hostname: 'velantor.example', onLine: false, isConnected: false },
  { hostname: '127.0.0.1', onLine: false, isConnected: true },
])('$hostname, browser online $onLine: $isConnected', async ({ hostname, onLine, isConnected }) => {
  // A bare event target is enough, as the class only adds and removes listeners on it.
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  vi.stubGlobal('location', { hostname });
  vi.stubGlobal('navigator', { onLine });
  const info = new BrowserNetworkInfo();
  const states: unknown[] = [];
  const stop = info.addEventListener((state) => void states.push(state));
  page.dispatchEvent(new Event('offline'));
  stop();
  // Comes after unsubscribing, so a second entry in the states would fail the test.
  page.dispatchEvent(new Event('online'));
  expect([await info.fetch(), states]).toEqual([{ isConnected }, [{ isConnected }]]);
});
