/*
 * Tests the connection in two ways. A fake handle that fails on demand shows which failures are
 * repeated and how long that takes, on a simulated clock. An in-memory database then shows the
 * shape of the results, and what `inTransaction` says before and after a transaction's function
 * ends, whether it returns or throws.
 */
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import type { SqliteHandle, SqlResult } from '@platform/sqlite/SqliteBinding';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { IDbTransaction } from './IDbConnection';
import { MobileDbConnection } from './MobileDbConnection';

// The connection logs every failed attempt, which would otherwise fill the test output.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => undefined));
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('a failing statement', () => {
  const done: SqlResult = { rows: { length: 0, item: () => undefined }, rowsAffected: 1 };

  /** Fails this many times, then succeeds. */
  function connectionOver(failures: number, code: number) {
    const execute = vi.fn(async () => {
      // The current call is already counted here, so with `failures` at 2 the first and second
      // calls throw and the third returns.
      if (execute.mock.calls.length <= failures) throw Object.assign(new Error('failed'), { code });
      return done;
    });
    return { execute, connection: new MobileDbConnection({ execute } as unknown as SqliteHandle) };
  }

  // Each repeat is preceded by a pause of 250 ms: two pauses make 500, and 17 pauses make 4250
  // with 18 runs in all.
  it.each([
    { what: 'twice with code 0', failures: 2, code: 0, runs: 3, waited: 500, outcome: 'done' },
    { what: 'always with code 0', failures: 99, code: 0, runs: 18, waited: 4250, outcome: 'failed' },
    { what: 'with another code', failures: 99, code: 1, runs: 1, waited: 0, outcome: 'failed' },
  ])('$what: $runs runs, then $outcome', async ({ failures, code, runs, waited, outcome }) => {
    // The clock starts at 0, so `Date.now()` at the end is the total time waited.
    vi.useFakeTimers({ now: 0 });
    const { execute, connection } = connectionOver(failures, code);
    const result = connection.executeStatement('DELETE FROM Ride').then(
      () => 'done',
      (failure: Error) => failure.message,
    );
    // The async variant lets promises settle between timers, so the pause that a failed repeat
    // schedules is run as well.
    await vi.runAllTimersAsync();
    expect([await result, execute.mock.calls.length, Date.now()]).toEqual([outcome, runs, waited]);
  });
});

describe('over the real engine', () => {
  let connection: MobileDbConnection;

  beforeEach(async () => {
    connection = new MobileDbConnection(await openMemoryDatabase());
    await connection.executeSql('CREATE TABLE Ride (id INTEGER PRIMARY KEY, name TEXT)');
  });

  it('gives uniform results', async () => {
    const inserted = await connection.executeStatement("INSERT INTO Ride (name) VALUES ('a'), ('b')");
    expect([inserted.insertId, inserted.rowsAffected, inserted.length]).toEqual([2, 2, 0]);
    const rows = await connection.readStatement('SELECT name FROM Ride WHERE id > ?', [0]);
    expect([rows.insertId, rows.length, rows.item(1), rows.item(2)]).toEqual([-1, 2, { name: 'b' }, undefined]);
    expect([...rows]).toEqual(rows.map((row) => row));
    const none = await connection.readStatement('SELECT name FROM Ride WHERE id > 9');
    expect([none.length, none.item(0), none.map(String), [...none]]).toEqual([0, undefined, [], []]);
  });

  it("says while a transaction's function runs", async () => {
    const seen: boolean[] = [];
    let started: Promise<unknown> | null = null;
    const work = async (transaction: IDbTransaction) => {
      started = transaction.executeStatement("INSERT INTO Ride (name) VALUES ('a')");
      await transaction.readStatement('SELECT 1');
      seen.push(connection.inTransaction);
      // The first run leaves one entry in `seen` and returns. By the second run there are three,
      // so it throws and its insert is rolled back: the statement itself resolved with id 2, yet
      // the table keeps one row.
      if (seen.length > 1) throw new Error('no');
      return 7;
    };
    expect(await connection.transaction(work)).toBe(7);
    seen.push(connection.inTransaction);
    await expect(connection.readTransaction(work)).rejects.toThrow('no');
    seen.push(connection.inTransaction);
    expect(seen).toEqual([true, false, true, false]);
    await expect(started).resolves.toMatchObject({ insertId: 2 });
    expect((await connection.readStatement('SELECT * FROM Ride')).length).toBe(1);
  });
});
