/*
 * Runs the encrypted store on an in-memory IndexedDB and looks past its interface, at the raw
 * records and keys, to check what is really stored. The factory is stubbed once, so the tests
 * share one database and each sets the entries it needs.
 */
import { IDBFactory } from 'fake-indexeddb';
import { expect, it, vi } from 'vitest';
import { BrowserSecureStore } from './BrowserSecureStore';
import { readRawEntries } from './readRawEntries';

vi.stubGlobal('indexedDB', new IDBFactory());

it('keeps entries over a restart, and none of them in readable form', async () => {
  const store = new BrowserSecureStore();
  await store.set('password', 'grün:łąka 🚵');
  await store.set('username', 'robin');
  await store.remove('username');

  // A new instance has no vault in memory, so it must find the key in the database again.
  const reopened = new BrowserSecureStore();
  expect(await reopened.get('password')).toBe('grün:łąka 🚵');
  expect(await reopened.get('username')).toBeNull();

  const raw = await readRawEntries();
  expect(raw.keys.map((key) => key.extractable)).toEqual([false]);
  expect(raw.bytes).not.toContain('łąka');
});

it('ends in the state that was asked for last', async () => {
  const store = new BrowserSecureStore();
  // Nothing is awaited here, so only the queue of the store keeps the order.
  void store.set('password', 'first');
  void store.remove('password');
  void store.set('password', 'second');
  expect(await store.get('password')).toBe('second');
  void store.remove('password');
  expect(await store.get('password')).toBeNull();
});

it('destroys the key of a removed entry, and keeps the other entries', async () => {
  const store = new BrowserSecureStore();
  await store.set('password', 'hill');
  await store.set('endpoint', 'Staging');
  // The key cannot be exported for a comparison. With a fixed nonce, AES-GCM gives the same bytes
  // for the same key, so different bytes mean a new key.
  const iv = new Uint8Array(12);
  const encryptedWithKey = async () => {
    const { keys } = await readRawEntries();
    return new Uint8Array(await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, keys[0]!, iv));
  };
  const before = await encryptedWithKey();
  await store.remove('password');
  expect(await encryptedWithKey()).not.toEqual(before);
  expect([await store.get('password'), await store.get('endpoint')]).toEqual([null, 'Staging']);
});
