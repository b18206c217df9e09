/*
 * Checks that a data context serves a mock table from memory and that writes to it are refused.
 * The data set and its repository are tried side by side, first for reading and then for each kind
 * of write.
 */
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { expect, it } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import type { IDbConnection } from '../connection/IDbConnection';
import { BaseDataContext } from '../context/BaseDataContext';
import { activityProgressionMockedTable } from '../tables/activityProgressionMockedTable';

it('gives the rows of a mock table without a database, and refuses to write', async () => {
  // Has no methods, so a statement sent to it would fail the test.
  const noDatabase = {} as IDbConnection;
  const context = new BaseDataContext(
    noDatabase,
    { current: null },
    new MobileEntityChangeManager(),
    {} as SystemInfoProvider,
    null,
  );
  const set = context.DataSet(activityProgressionMockedTable);
  const { repository } = set;
  // The mock's `all` ignores the filter, so this is simply its first row.
  const row = (await repository.all({ filter: { memberId: 7 } }))[0]!;
  expect([row.delta, row.secondaryProgressions.length]).toEqual([0.8, 5]);
  expect([await repository.find(row.id), await repository.find(1), await repository.get([row.id, 1])]).toEqual([
    row,
    null,
    [row],
  ]);
  expect([await set.get(row.id), await set.get(1)]).toEqual([set.getFromCache(row.id), null]);

  const writes = {
    save: () => set.save(row),
    upsert: () => set.upsertBatch([row]),
    delete: () => set.delete(row),
    // `MockRepository` inherits `update`, which calls `executeUpdate`, hence the name in the
    // message.
    executeUpdate: () => set.update({ id: row.id }),
  };
  for (const [operation, write] of Object.entries(writes)) {
    await expect(write()).rejects.toThrow(`${operation} not supported for mock data yet`);
  }
  await expect(repository.findOrCreate({})).rejects.toThrow('Find or Create not supported for mock data');
});
