/*
 * Checks that one identifier is created and stored per installation, using in-memory settings
 * whose rows outlive each instance built on them.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { expect, test, vi } from 'vitest';
import { UniqueInstanceId } from './UniqueInstanceId';

function makeSettings() {
  const rows = new Map<string, string>();
  return {
    getKey: vi.fn(async (memberId: number, key: string) => {
      const id = `${key}-${memberId}`;
      // Null for a missing row makes `init` draw a new identifier and store it.
      return rows.has(id) ? { id, value: rows.get(id)!, updated: utcNow() } : null;
    }),
    setKey: vi.fn(async (memberId: number, key: string, value?: string | null) => {
      rows.set(`${key}-${memberId}`, value!);
      return true;
    }),
  };
}

test('an installation keeps its first identifier, also when two callers ask for it at once', async () => {
  const settings = makeSettings();
  const first = new UniqueInstanceId(settings);
  // Nothing is held before `init`, so two reads differ.
  expect(first.id).not.toBe(first.id);
  await Promise.all([first.init(), first.init()]);
  expect(settings.setKey).toHaveBeenCalledOnce();

  // A new instance on the same settings finds the stored row, so the write count stays at one.
  const afterRestart = new UniqueInstanceId(settings);
  await afterRestart.init();
  expect(afterRestart.id).toBe(first.id);
  expect(settings.setKey).toHaveBeenCalledOnce();
});

test('an identifier that could not be stored serves until the process ends', async () => {
  const settings = makeSettings();
  settings.setKey.mockRejectedValueOnce(new Error('disk full'));
  const instance = new UniqueInstanceId(settings);
  await expect(instance.init()).rejects.toThrow('disk full');
  // The identifier is held before the write is tried, so a rejected write leaves it in place.
  expect(instance.id).toBe(instance.id);
});
