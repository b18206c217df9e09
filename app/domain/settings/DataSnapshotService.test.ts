/*
 * Gives one name a value of 1 in memory and 2 in the database, checks that each store returns its
 * own, and that neither the write nor the removal calls syncMemberSetting.
 */
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { DataSnapshotService } from './DataSnapshotService';

it('keeps its two stores apart, and synchronises neither', async () => {
  const { container, sync } = await openDeviceAlone();
  const send = vi.spyOn(sync, 'syncMemberSetting');
  const snapshots = container.get(DataSnapshotService);
  snapshots.persistInMemory('levels', 1);
  await snapshots.persistToDB('levels', 2);
  expect([snapshots.retrieveFromMemory('levels'), snapshots.retrieveFromDB('levels')]).toEqual([1, 2]);
  await snapshots.removeDataFromDB('levels');
  expect(snapshots.retrieveFromDB('levels') ?? null).toBeNull();
  expect(send).not.toHaveBeenCalled();
});
