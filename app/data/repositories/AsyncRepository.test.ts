/*
 * Runs `AsyncRepository` over a test database that is opened anew before each test, and checks
 * what is stored, returned and announced. The tables, the change manager and its two `Ride`
 * listeners are made once and shared, so the mocks' calls are cleared each time. Rides have a
 * single numeric key and no member; settings have a key of `id` and `memberId`, with the current
 * member supplied by a function.
 */
import { fromMilliseconds } from '@app/core/dates/DateTime';
import { openTestDatabase } from '@testing/databases';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import type { MobileDbConnection } from '../connection/MobileDbConnection';
import { objectToString } from '../converters/columnConverters';
import { defineTable } from '../tables/defineTable';
import { massUpdateTable } from '../tables/systemTables';
import { AsyncRepository } from './AsyncRepository';

const rideTable = defineTable('Ride', {
  id: 'number',
  rideName: ['string | null', { property: 'name' }],
  started: 'DateTime | null',
  length: 'Duration',
  isDone: 'boolean',
  laps: ['number[]', { converter: objectToString }],
});
const settingTable = defineTable('Setting', { id: 'string', memberId: 'number', value: 'string | null' }, [
  'id',
  'memberId',
]);

const changes = new MobileEntityChangeManager();
let connection: MobileDbConnection;
let rides: AsyncRepository<any>;
let memberId: number | null;
let settings: AsyncRepository<any>;
const saved = vi.fn();
const deleted = vi.fn();

changes.addEntitiesSavedListener('Ride', saved);
changes.addEntitiesDeletedListener('Ride', deleted);

beforeEach(async () => {
  // This forgets the recorded calls but leaves the listeners registered. Spies on the connection
  // need no restoring, because the next line but one replaces it.
  vi.clearAllMocks();
  memberId = 1;
  connection = await openTestDatabase(rideTable, settingTable);
  rides = new AsyncRepository(rideTable, connection, changes, () => null);
  settings = new AsyncRepository(settingTable, connection, changes, () => memberId);
});

const names = async () => (await rides.all()).map(({ name }) => name);

describe('values', () => {
  it('come back as they were, dates to the tick and as integers', async () => {
    const started = fromMilliseconds(Date.parse('2024-05-01T12:34:56.789Z'));
    // The same date is saved in a column of its own and inside the `laps` list, which is kept as
    // text, so both ways of restoring a date are checked below.
    await rides.save({ id: 1, started, length: null, isDone: false, laps: [started, 2], name: null });
    const stored = await connection.readStatement(
      'SELECT started, typeof(started) AS type, rideName, length, isDone FROM Ride',
    );
    expect(stored.item(0)).toEqual({
      started: 638501636967890000n,
      type: 'integer',
      rideName: null,
      length: null,
      isDone: 0,
    });
    const ride = await rides.find(1);
    expect(ride).toMatchObject({ id: 1, name: null, length: null, isDone: false });
    expect([ride.started, ride.laps[0]].map((date) => date.toISOString())).toEqual(
      Array(2).fill('2024-05-01T12:34:56.789Z'),
    );
  });

  // The texts cover SQL quotes, LIKE wildcards, a path, JSON escapes and a length of 1,200,000
  // bytes in UTF-8. The title shows only the case's index, which keeps the long one out of the
  // report.
  it.each(['\'"; DROP TABLE Ride; --', '%_%', '../../container', '\\"]', '🚴'.repeat(300_000)])(
    'change nothing but themselves, whatever they hold (%#)',
    async (text) => {
      await rides.saveBatch([
        { id: 1, name: 'other' },
        { id: 2, name: text },
      ]);
      expect(await rides.all({ filter: { name: text } })).toMatchObject([{ id: 2, name: text }]);
      // A list takes another route than a single value: it is encoded as JSON and unpacked by the
      // database, so escaping matters here.
      expect(await rides.all({ filter: { name: [text, 'none'] }, columns: ['id'] })).toEqual([{ id: 2 }]);
      expect(await rides.all({ exclude: { name: [text] }, columns: ['id'] })).toEqual([{ id: 1 }]);
      await settings.save({ id: text, memberId: 1, value: text });
      expect(await settings.find(text)).toEqual({ id: text, memberId: 1, value: text });
      await rides.update({ id: 2, name: 'changed' });
      expect(await names()).toEqual(['other', 'changed']);
    },
  );
});

describe('batches', () => {
  const batch = (...names: string[]) => names.map((name) => ({ id: null as number | null, name }));
  const written = async () => (await names()).toSorted();

  it('write every row but those that cannot be written, and then announce nothing', async () => {
    // The trigger makes chosen rows fail inside the database, so that a batch holds both good and
    // bad ones.
    await connection.executeSql(
      `CREATE TRIGGER refuse BEFORE INSERT ON Ride WHEN new.rideName LIKE 'bad%' BEGIN SELECT RAISE(ABORT, 'refused'); END`,
    );
    const transactions = vi.spyOn(connection, 'transaction');
    await expect(rides.saveBatch(batch('1', '2', 'bad', '4', '5'))).rejects.toThrow('refused');
    expect(await written()).toEqual(['1', '2', '4', '5']);
    // Five is what halving takes: the whole batch fails, one half succeeds, the half with 'bad'
    // fails and its two parts are tried. One failed batch and then a transaction per row would
    // take six.
    expect(transactions).toHaveBeenCalledTimes(5);
    // A single failing row surfaces with its own error, as above, whereas several are counted in a
    // summary.
    const summary = 'Failed to upsert batch of 3 entities. 2 errors occurred.';
    await expect(rides.upsertBatch(batch('bad 1', '6', 'bad 2'))).rejects.toThrow(summary);
    expect(await written()).toEqual(['1', '2', '4', '5', '6']);
    expect(saved).not.toHaveBeenCalled();
  });

  it('give rows their keys and announce them once', async () => {
    const rows = batch('a', 'b');
    await rides.saveBatch(rows, 'source');
    // The keys are written into the objects that were passed in, so the caller's `rows` change,
    // and the announcement carries the same rows.
    expect(rows).toEqual([
      { id: 1, name: 'a' },
      { id: 2, name: 'b' },
    ]);
    expect(saved.mock.calls).toEqual([[{ type: 'mobile', entities: rows, isPartialEntity: false }]]);
  });

  it('delete keys as long as a whole table, announced only when all were there', async () => {
    await connection.executeSql(
      'INSERT INTO Ride (id) WITH RECURSIVE n(id) AS (SELECT 0 UNION ALL SELECT id + 1 FROM n LIMIT 40000) SELECT id FROM n',
    );
    // The table holds the ids 0 to 39,999 and this list stops at 39,998, which leaves one row for
    // the last step. Bound one by one, so many keys would exceed SQLite's usual limit of 32,766
    // parameters.
    const ids = Array.from({ length: 39_999 }, (_, id) => id);
    expect(await rides.get(ids)).toHaveLength(39_999);
    await rides.deleteByIdBatch(ids);
    expect(deleted.mock.calls).toEqual([[ids]]);
    // Id 39,999 exists and 50,000 does not. Both are returned and the existing row is deleted, but
    // the listener's count stays at one.
    expect(await rides.deleteByIdBatch([39_999, 50_000])).toEqual([39_999, 50_000]);
    expect([deleted.mock.calls.length, await names()]).toEqual([1, []]);
  });
});

it('writes only what it is given of a row that exists', async () => {
  await rides.save({ id: 1, name: 'Hills', isDone: true });
  await rides.upsert({ id: 1, isDone: false });
  // An update with nothing but a key still tells whether the row exists.
  expect([await rides.update({ id: 1 }), await rides.update({ id: 9 })]).toEqual([true, false]);
  expect(await rides.find(1)).toMatchObject({ name: 'Hills', isDone: false });
});

it('reports writes that met no row, and announces nothing', async () => {
  expect([await rides.update({ id: 9, name: 'x' }), await rides.deleteById(9), await rides.find(9)]).toEqual([
    false,
    false,
    null,
  ]);
  expect([saved.mock.calls, deleted.mock.calls]).toEqual([[], []]);
});

it('finds or creates by all constraints', async () => {
  const created = await rides.findOrCreate({ name: 'new' }, { isDone: true });
  expect(created).toMatchObject({ id: 1, name: 'new', isDone: true });
  // The constraints find the first row, so the new default is not applied, and the single call to
  // `saved` shows that nothing was written again.
  expect(await rides.findOrCreate({ name: 'new' }, { isDone: false })).toEqual(created);
  expect(saved).toHaveBeenCalledTimes(1);
  await settings.save({ id: 'volume', memberId: 2, value: 'theirs' });
  // Another member's row has the same id. Matching on `id` alone would return 'theirs'.
  expect(await settings.findOrCreate({ id: 'volume', memberId: 1 }, { value: 'mine' })).toMatchObject({
    value: 'mine',
  });
});

it('reads once for finds that overlap, and again after a failure', async () => {
  // Only the first read fails. Both finds are rejected by it, which shows that they share one
  // read, and the third find has to read again and not reuse the failure.
  const read = vi.spyOn(connection, 'repositoryReadStatement').mockRejectedValueOnce(new Error('busy'));
  const both = await Promise.allSettled([rides.find(1), rides.find(1)]);
  expect(both.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(await rides.find(1)).toBeNull();
  expect(read).toHaveBeenCalledTimes(2);
});

it('reads anew after a write, also while an earlier find is under way', async () => {
  await rides.save({ id: 1, name: 'old' });
  // Not awaited, so that the save starts while this find is pending. The find after the save must
  // not join it, or it would return 'old'.
  const earlier = rides.find(1);
  await rides.save({ id: 1, name: 'new' });
  expect([await earlier, await rides.find(1)]).toMatchObject([{ name: 'old' }, { name: 'new' }]);
});

it("tells of deleted rows only those that were the member's", async () => {
  const gone = vi.fn();
  settings.onDeleted(gone);
  const [mine, theirs] = [1, 2].map((owner) => ({ id: 'volume', memberId: owner, value: 'x' }));
  await settings.saveBatch([mine!, theirs!]);
  await settings.delete(theirs!);
  await settings.delete(mine!);
  // The current member is 1, so deleting member 2's row reports an empty list and deleting member
  // 1's reports 'volume'. `waitFor` allows the calls to arrive after the deletes have resolved.
  await vi.waitFor(() => expect(gone.mock.calls).toEqual([[[]], [['volume']]]));
});

it('replaces a row whose key has no member', async () => {
  const general = new AsyncRepository(massUpdateTable, await openTestDatabase(massUpdateTable), changes, () => null);
  const update = { id: 'a', memberId: null, isDone: false, ranOnAppVersion: '1' };
  // The third entity has the key of the first, 'a' without a member, and takes its place. The one
  // with member 1 is a different key, so four entities leave three rows.
  await general.saveBatch([update, { ...update, memberId: 1 }, { ...update, isDone: true }, { ...update, id: 'b' }]);
  expect((await general.all()).map(({ id, memberId: owner, isDone }) => [id, owner, isDone])).toEqual([
    ['a', null, true],
    ['a', 1, false],
    ['b', null, false],
  ]);
});
