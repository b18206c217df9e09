import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { MigrationKind } from '@app/data/migrations/Migration';
import { allMigrations, errorsIn, runMigrations } from '@app/data/migrations/runMigrations';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import schema from './schema.sql?raw';

/**
 * The database file of a new installation. It is made from the oldest schema by the migrations that riders' databases
 * go through, and lists them as done. The first start runs only those that need an installation's files.
 */
export async function buildSeedDatabase(): Promise<Uint8Array> {
  const migrations = allMigrations().filter(({ kind }) => kind !== MigrationKind.MobileOnly);
  const database = await openMemoryDatabase();
  const connection = new MobileDbConnection(database);
  await connection.executeSql(schema);
  const failures = errorsIn(await runMigrations(connection, migrations));
  if (failures.length) throw new Error(`The seed database cannot be made:\n${failures.join('\n')}`);
  await connection.executeSql('VACUUM');
  const file = await database.export();
  await connection.close();
  return file;
}
