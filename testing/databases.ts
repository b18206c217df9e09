/*
 * Creates in-memory databases for tests of migrations and tables. A migration test starts from the
 * schema file, runs the chain up to a named migration, adds its rows and then runs that one alone.
 * A table test creates its tables straight from their definitions. `insert` and `rowsOf` write and
 * read plain rows on either kind of connection.
 */
import type { IDbConnection } from '@app/data/connection/IDbConnection';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { allMigrations, errorsIn, runMigrations } from '@app/data/migrations/runMigrations';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import type { SqlRow, SqlValue } from '@platform/sqlite/SqliteBinding';
import schema from '../packaging/schema.sql?raw';

/** The database of the first version, without a row. */
export async function oldestDatabase(): Promise<IDbConnection> {
  const connection = new MobileDbConnection(await openMemoryDatabase());
  await connection.executeSql(schema);
  return connection;
}

/** Runs the chain up to the migration of this name, lets `prepare` add rows, and then runs that migration. */
export async function databaseAfter(
  name: string,
  prepare: (connection: IDbConnection) => Promise<void>,
  onProgress?: (text: string) => void,
): Promise<IDbConnection> {
  const connection = await oldestDatabase();
  // The slices below rely on this order. With the named migration at index 3, the first run takes
  // 0 to 2 and the second takes 3 alone.
  const migrations = allMigrations().toSorted((a, b) => a.timestamp - b.timestamp);
  const index = migrations.findIndex((migration) => migration.name === name);
  await runMigrations(connection, migrations.slice(0, index));
  await prepare(connection);
  const errors = errorsIn(await runMigrations(connection, migrations.slice(index, index + 1), onProgress));
  if (errors.length) throw new Error(errors.join('\n'));
  return connection;
}

export async function rowsOf(connection: IDbConnection, sql: string, params?: SqlValue[]): Promise<SqlRow[]> {
  // Copies each row into a plain object, so that a test can compare the result with literals.
  return [...(await connection.readStatement(sql, params))].map((row) => ({ ...row }));
}

type NewRow = Readonly<Record<string, SqlValue>>;

/**
 * Column names become part of the SQL text, while values are bound: `{ id: 1, name: 'a' }` gives
 * `(id, name) VALUES (?, ?)`. Each row has a statement of its own, so rows may differ in their
 * columns.
 */
export async function insert(connection: IDbConnection, table: string, ...rows: NewRow[]): Promise<void> {
  for (const row of rows) {
    const columns = Object.keys(row);
    await connection.executeStatement(
      `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
      Object.values(row),
    );
  }
}

/** A member's row with a value wherever the oldest database asks for one. */
export const member = {
  email: 'ada@example.org',
  ftp: 250,
  isCadenceTriggeringPermitted: 0,
  isMetric: 1,
  isPrivate: 0,
  isSoundMuted: 0,
  isWorkoutTextSoundMuted: 0,
  isWorkoutTextHidden: 0,
  username: 'ada',
  showSpeedwattPanel: 0,
  skipAntHelp: 0,
  referralCount: 0,
};

/** A database in memory with just these tables, as their definitions describe them. */
export async function openTestDatabase(...tables: readonly DatabaseTable<any>[]): Promise<MobileDbConnection> {
  const connection = new MobileDbConnection(await openMemoryDatabase());
  for (const { tableName, columns, columnsArray, databaseKey } of tables) {
    // A column that is not a number gets no declared type, so SQLite stores its values without
    // converting them.
    const list = columnsArray.map(({ columnName, type }) => `[${columnName}] ${type === 'number' ? 'INTEGER' : ''}`);
    // The key lists property names, which can differ from the column names that the SQL needs.
    const key = databaseKey.map((property) => `[${columns[property]!.columnName}]`);
    await connection.executeSql(`CREATE TABLE [${tableName}] (${list.join(', ')}, PRIMARY KEY (${key.join(', ')}))`);
  }
  return connection;
}
