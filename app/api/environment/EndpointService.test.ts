/*
 * Runs EndpointService against a store that is only a Map, so each case can compare what the
 * service holds with what is stored. The first table covers a start: what init makes of a known, a
 * production, an unknown and a missing name. The second changes a choice that is already loaded. A
 * refused or failed change must leave both sides as they were, and a provider built before the
 * change keeps its address either way.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { DEV02_ENDPOINT } from '../configuration';
import { BaseUrlProvider, MobileBaseUrlProvider } from './BaseUrlProvider';
import { EndpointService } from './EndpointService';

const KEY = 'endpointOverrideName';

function setUp({
  stored,
  isAdministrator = true,
  fails = false,
}: {
  stored?: string;
  isAdministrator?: boolean;
  fails?: boolean;
}) {
  const entries = new Map(stored === undefined ? [] : [[KEY, stored]]);
  const store = {
    get: async (key: string) => entries.get(key) ?? null,
    set: async (key: string, value: string) => {
      if (fails) throw new Error('locked');
      entries.set(key, value);
    },
    remove: async (key: string) => void entries.delete(key),
  };
  // The outer function takes the place of the lazy lookup, the inner one is the test for
  // administrators.
  return { entries, service: new EndpointService(store, () => () => isAdministrator) };
}

afterEach(() => void vi.restoreAllMocks());

it.each([
  { stored: 'Dev02', override: 'Dev02', address: DEV02_ENDPOINT, kept: 'Dev02' },
  { stored: 'Prod', override: null, address: null, kept: undefined },
  { stored: 'Gone01', override: null, address: null, kept: undefined },
  { stored: undefined, override: null, address: null, kept: undefined },
])('starts with $override when $stored is stored', async ({ stored, override, address, kept }) => {
  const { service, entries } = setUp({ stored });
  await service.init();
  expect(service).toMatchObject({ override, endpointOverride: address });
  // The service does not await the removal of a useless name, but this store deletes before it
  // first yields, so the entry is gone by now.
  expect(entries.get(KEY)).toBe(kept);
});

it.each([
  { name: 'Dev02', isAdministrator: true, fails: false, isTaken: true, kept: 'Dev02' },
  { name: 'Prod', isAdministrator: true, fails: false, isTaken: true, kept: undefined },
  { name: 'Dev02', isAdministrator: false, fails: false, isTaken: false, kept: 'Beta01' },
  { name: 'Dev02', isAdministrator: true, fails: true, isTaken: false, kept: 'Beta01' },
])(
  'takes $name: $isTaken (administrator: $isAdministrator, store fails: $fails)',
  async ({ name, isTaken, kept, ...given }) => {
    vi.spyOn(console, 'debug').mockImplementation(() => {});
    const { service, entries } = setUp({ stored: 'Beta01', ...given });
    await service.init();
    const provider = new MobileBaseUrlProvider(service);
    const address = provider.get();
    expect(await service.set(name)).toBe(isTaken);
    expect(service.override).toBe(kept ?? null);
    expect(entries.get(KEY)).toBe(kept);
    expect(provider.get()).toBe(address);
    // Without this, a provider that ignored the stored Beta01 would pass the check above too.
    expect(address).not.toBe(new BaseUrlProvider().get());
  },
);
