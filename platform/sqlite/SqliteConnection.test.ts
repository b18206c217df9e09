/*
 * Runs SQL through a connection to an in-memory database and checks values, texts of several
 * statements, transactions, closing and export. Before each test a new database gets an empty
 * `Ride` table, so row ids start at 1 and no test depends on another. Several tests leave calls
 * unawaited on purpose, because the order in which calls are issued is what they check.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { openMemoryDatabase, openMemoryEngine } from './openMemoryDatabase';
import type { SqliteTransaction } from './SqliteBinding';
import { SqliteConnection } from './SqliteConnection';

let db: SqliteConnection;
/**
 * Gives each row as a list of its values in column order. Columns need different names, because a
 * row is a record and equal names would collapse into one.
 */
const read = async (sql: string) => {
  const { rows } = await db.execute(sql);
  return Array.from({ length: rows.length }, (_, index) => Object.values(rows.item(index)!));
};

beforeEach(async () => {
  db = await openMemoryDatabase();
  await db.execute('CREATE TABLE Ride (id INTEGER PRIMARY KEY, name TEXT UNIQUE, started BIGINT)');
});

describe('statements', () => {
  it('takes and gives ticks exactly, as integers', async () => {
    // Too large for a number, which at this size holds only multiples of 128 and would round it.
    const ticks = 638501636967890000n;
    await db.execute('INSERT INTO Ride VALUES (?, ?, ?)', [1, 'é, "; DROP TABLE Ride; --', ticks]);
    expect(await read('SELECT started, typeof(started), name FROM Ride')).toEqual([
      [ticks, 'integer', 'é, "; DROP TABLE Ride; --'],
    ]);
  });

  // The whole numbers sit at limits: 2^40 exceeds 32 bits, 2^53 is the first beyond the safe
  // integers, and -(2^63) is the smallest that SQLite stores. The texts test lengths and ends: a
  // zero character must not cut the text short, and each 🚴 is two UTF-16 units but four bytes in
  // UTF-8.
  it.each([
    [0, 'integer'],
    [-1, 'integer'],
    [2 ** 40, 'integer'],
    [Number.MAX_SAFE_INTEGER, 'integer'],
    [2n ** 53n, 'integer'],
    [-(2n ** 63n), 'integer'],
    [0.1, 'real'],
    [null, 'null'],
    ['', 'text'],
    ['a\0b', 'text'],
    ['ü'.repeat(100_000), 'text'],
    ['🚴'.repeat(20), 'text'],
  ])('gives back a value as it came (%#)', async (value, type) => {
    const { rows } = await db.execute('SELECT ? AS value, typeof(?) AS type', [value, value]);
    expect(rows.item(0)).toEqual({ value, type });
  });

  it('reports an inserted row only when there is one', async () => {
    const run = async (sql: string) => {
      const { insertId, rowsAffected } = await db.execute(sql);
      return [insertId, rowsAffected];
    };
    // Of two inserted rows, the id of the last one is reported.
    expect(await run("INSERT INTO Ride (name) VALUES ('a'), ('b')")).toEqual([2, 2]);
    expect(await run("INSERT OR IGNORE INTO Ride (name) VALUES ('a')")).toEqual([undefined, 0]);
    // The upsert changes a row but inserts none. SQLite's `last_insert_rowid()` still gives 2
    // here, so that value alone does not tell whether a row was inserted.
    expect(await run("INSERT INTO Ride (name) VALUES ('a') ON CONFLICT(name) DO UPDATE SET started = 1")).toEqual([
      undefined,
      1,
    ]);
    expect(await run('UPDATE Ride SET started = 2')).toEqual([undefined, 2]);
    // SQLite's own count of changes still stands at 2 from the update, yet this statement must
    // report 0.
    expect(await run('CREATE TABLE Other (id)')).toEqual([undefined, 0]);
    // The function is evaluated before the new row exists, so it stores the 2 from `Ride`, while
    // the row itself gets id 1 in `Other`.
    expect(await run('INSERT INTO Other VALUES (last_insert_rowid())')).toEqual([1, 1]);
    expect(await read('SELECT id FROM Other')).toEqual([[2]]);
  });

  it('sees the columns of a table that changed', async () => {
    await db.execute("INSERT INTO Ride (name) VALUES ('a')");
    expect((await db.execute('SELECT * FROM Ride')).rows.item(0)).toEqual({ id: 1, name: 'a', started: null });
    await db.execute('ALTER TABLE Ride DROP COLUMN started');
    await db.execute('ALTER TABLE Ride ADD COLUMN distance DEFAULT 5');
    // The same text ran before the change, so column names remembered from that run would no
    // longer fit.
    expect((await db.execute('SELECT * FROM Ride')).rows.item(0)).toEqual({ id: 1, name: 'a', distance: 5 });
  });

  it("fails with the engine's code, and refuses a wrong number of parameters", async () => {
    await db.execute("INSERT INTO Ride (name) VALUES ('a')");
    // These are SQLite's primary result codes: 19 for a violated constraint, 1 for a general error
    // such as bad syntax. The extended code for a unique column, 2067, would not match.
    await expect(db.execute("INSERT INTO Ride (name) VALUES ('a')")).rejects.toMatchObject({ code: 19 });
    await expect(db.execute('SELECT FROM')).rejects.toMatchObject({ code: 1 });
    // SQLite itself would take an unbound parameter for NULL and run the statement.
    await expect(db.execute('SELECT ?', [])).rejects.toThrow('1 parameters');
  });
});

it('refuses a value that cannot travel to the worker, and lets the others go', async () => {
  const engine = await openMemoryEngine();
  const distant = new SqliteConnection({
    // Cloning does what a message to a worker does to its contents, and throws on a function.
    run: async (requests) => engine.run(structuredClone(requests)),
    export: async () => engine.export(),
    close: async () => engine.close(),
  });
  // Both are issued in the same turn, so one message could carry them together. The first must not
  // take the second down with it.
  const statements = [distant.execute('SELECT ?', [(() => 1) as never]), distant.execute('SELECT ?', [1])];
  const [refused, done] = await Promise.allSettled(statements);
  expect([refused!.status, done!.status]).toEqual(['rejected', 'fulfilled']);
});

describe('a text of several statements', () => {
  // Rebuilds the table inside a transaction of its own. The caller supplies the copying step,
  // which can thus fail halfway, and the semicolon within the comment must not end a statement.
  const rebuild = (copy: string) => `BEGIN TRANSACTION;
    CREATE TABLE Temp (id INTEGER PRIMARY KEY, name TEXT);
    ${copy}
    DROP TABLE Ride; -- the old one; with a comment
    ALTER TABLE Temp RENAME TO 'Ride';
    COMMIT;
    `;

  it('runs to its end', async () => {
    await db.execute("INSERT INTO Ride (name) VALUES ('a')");
    await db.execute(rebuild('INSERT INTO Temp SELECT id, name FROM Ride;'));
    expect(await read('SELECT * FROM Ride')).toEqual([[1, 'a']]);
    // An empty transaction serves as a probe: SQLite cannot begin one while another is still open.
    await db.transaction(() => undefined);
  });

  // These texts hold no statement at all, or have something other than a statement after the last
  // one.
  it.each(['', ' ; ', '-- nothing', 'SELECT 1;\0SELECT 2', '/* a */; SELECT 1; -- b'])('ends with %j', async (sql) => {
    await expect(db.execute(sql)).resolves.toBeDefined();
  });

  it('leaves no transaction open when one of them fails', async () => {
    // The failure comes after `BEGIN` and `CREATE TABLE` have run, so `Temp` must be gone again
    // and `Ride` still there.
    await expect(db.execute(rebuild('INSERT INTO Temp SELECT nothing FROM Ride;'))).rejects.toThrow('nothing');
    expect(await read("SELECT name FROM sqlite_schema WHERE type = 'table'")).toEqual([['Ride']]);
    await db.transaction(() => undefined);
  });
});

describe('a transaction', () => {
  const insert = (transaction: SqliteTransaction, name: string) =>
    transaction.executeAsync('INSERT INTO Ride (name) VALUES (?)', [name]);

  it('keeps what was started before its function settled, awaited or not', async () => {
    let started: Promise<unknown>[] = [];
    // The function returns at once, with three inserts under way. The second breaks the unique
    // name and fails alone; as the function itself did not reject, the other two are committed.
    await db.transaction((transaction) => {
      started = ['a', 'a', 'b'].map((name) => insert(transaction, name));
    });
    expect((await Promise.allSettled(started)).map(({ status }) => status)).toEqual([
      'fulfilled',
      'rejected',
      'fulfilled',
    ]);
    expect(await read('SELECT name FROM Ride')).toEqual([['a'], ['b']]);
  });

  it('undoes everything when its function fails, and refuses what comes later', async () => {
    let late: SqliteTransaction | undefined;
    const failing = db.transaction(async (transaction) => {
      late = transaction;
      void insert(transaction, 'a');
      await insert(transaction, 'b');
      throw new Error('no');
    });
    await expect(failing).rejects.toThrow('no');
    // Run now, this insert would stand outside the transaction that was rolled back, and would
    // stay.
    await expect(insert(late!, 'c')).rejects.toThrow('already ended');
    expect(await read('SELECT name FROM Ride')).toEqual([]);
  });

  it('runs alone: others wait, in order', async () => {
    const order: string[] = [];
    const note = (what: string) => () => order.push(what);
    const first = db.transaction(async (transaction) => {
      await insert(transaction, 'a');
      // Keeps the transaction open while the calls below are issued.
      await new Promise((resolve) => setTimeout(resolve, 5));
      order.push('first');
      // The rollback must undo only 'a'. Had 'outside' been let in while the transaction was open,
      // it would be lost too.
      throw new Error('undone');
    });
    const outside = db.execute("INSERT INTO Ride (name) VALUES ('outside')").then(note('outside'));
    const second = db.transaction(async (transaction) => {
      order.push('second');
      await insert(transaction, 'b');
    });
    const last = db.execute('SELECT 1').then(note('last'));
    await Promise.allSettled([first, outside, second, last]);
    expect(order).toEqual(['first', 'outside', 'second', 'last']);
    expect(await read('SELECT name FROM Ride ORDER BY id')).toEqual([['outside'], ['b']]);
  });

  it('fails as a whole when the engine gave it up, and writes nothing afterwards', async () => {
    await db.execute("INSERT INTO Ride (name) VALUES ('a')");
    const given = db.transaction(async (transaction) => {
      await insert(transaction, 'b');
      // On a conflict, `OR ROLLBACK` ends the whole transaction and undoes 'b' as well. The
      // failure is caught, so the function goes on and resolves as if nothing had happened.
      await transaction.executeAsync("INSERT OR ROLLBACK INTO Ride (name) VALUES ('a')").catch(() => undefined);
      // With no transaction open any more, SQLite would commit this insert by itself, and 'c'
      // would remain.
      await insert(transaction, 'c').catch(() => undefined);
    });
    await expect(given).rejects.toThrow('undone');
    expect(await read('SELECT name FROM Ride')).toEqual([['a']]);
  });
});

it('closes after what was issued before, and refuses the rest', async () => {
  const before = db.execute('SELECT 1');
  // Not awaited, so that the next statement arrives while the closing is still under way.
  const closing = db.close();
  await expect(db.execute('SELECT 2')).rejects.toThrow('closed');
  await expect(before).resolves.toBeDefined();
  await closing;
});

it('exports what another database can start with', async () => {
  await db.execute("INSERT INTO Ride (name) VALUES ('a')");
  const copy = await openMemoryDatabase(await db.export());
  // Deleting from the original after the export shows that the copy has its own data; the insert
  // below shows that it can be written to.
  await db.execute('DELETE FROM Ride');
  await copy.execute("INSERT INTO Ride (name) VALUES ('b')");
  expect((await copy.execute('SELECT group_concat(name) AS names FROM Ride')).rows.item(0)).toEqual({ names: 'a,b' });
});
