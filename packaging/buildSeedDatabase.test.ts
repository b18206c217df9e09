/*
 * Builds the seed database once and opens the exported bytes anew in memory, so the SQL checks
 * cover the file itself rather than the connection that made it.
 */
import { MigrationKind } from '@app/data/migrations/Migration';
import { allMigrations } from '@app/data/migrations/runMigrations';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { expect, test } from 'vitest';
import { buildSeedDatabase } from './buildSeedDatabase';

test('the packaged database is a database file, and lacks only the migrations of an installation', async () => {
  const database = await openMemoryDatabase(await buildSeedDatabase());
  const count = async (rows: string) => (await database.execute(`SELECT 1 FROM ${rows}`)).rows.length;
  const toAllDatabases = allMigrations().filter(({ kind }) => kind !== MigrationKind.MobileOnly);
  expect(await count('Migration')).toBe(toAllDatabases.length);
  expect(await count(`Migration WHERE name = 'ImportExistingAppData'`)).toBe(0);
  // SQLite's typeof tells how each value is stored, whatever type its column declares, so a row
  // whose value is stored as an integer would not count.
  expect(await count(`Ridegrade WHERE typeof(updated) = 'text' AND typeof(value) = 'real'`)).toBe(4);
  expect((await database.execute('PRAGMA integrity_check')).rows.item(0)).toMatchObject({ integrity_check: 'ok' });
});
