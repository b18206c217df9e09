/*
 * Checks how the tablet flag follows from the window's size and the address. The flag is computed
 * while its module loads, so each case stubs the globals first and only then imports a fresh copy.
 */
import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllGlobals());

let starts = 0;

async function startIn(width: number, height: number, search = ''): Promise<typeof import('./startFlags')> {
  vi.stubGlobal('window', { innerWidth: width, innerHeight: height, screen: { width, height } });
  vi.stubGlobal('location', { search });
  // Under another address, the module runs again.
  return import(/* @vite-ignore */ `./startFlags.ts?start=${(starts += 1)}`);
}

test.each([
  ['a phone', 390, 844, '', false],
  ['a phone on its side', 844, 390, '', false],
  ['a tablet', 820, 1180, '', true],
  ['a phone that is asked to be a tablet', 390, 844, '?tablet=1', true],
  ['a tablet that is asked to be a phone', 1180, 820, '?a=b&tablet=0', false],
  ['a parameter that says neither', 1180, 820, '?tablet=maybe', true],
])('%s', async (_name, width, height, search, expected) => {
  expect((await startIn(width, height, search)).isTablet).toBe(expected);
});

test('resizing the window does not change the flag', async () => {
  const flags = await startIn(1180, 820);
  // The flag was computed at 1180 by 820. Computed again now, it would be false, since the smaller
  // side, 390, is under 600.
  vi.stubGlobal('window', { innerWidth: 390, innerHeight: 844 });
  expect(flags.isTablet).toBe(true);
});
