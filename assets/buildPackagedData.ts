import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { progressionTable, ridegradeTable } from '@app/data/tables/levelTables';
import { workoutProfileTable, workoutTable } from '@app/data/tables/workoutTables';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { strToU8, zipSync } from 'fflate';
import { buildSeedDatabase } from './seed/buildSeedDatabase';
import { packageCatalogue, profiles, ridegradesOf, ZONE_NAMES } from './workouts/packagedCatalogue';
import { CATALOGUE, CATALOGUE_UPDATED, type PackagedWorkout } from './workouts/packagedWorkout';

/** The files that an installation starts from, by their name under the application's address. */
export async function buildPackagedData(): Promise<Record<string, Uint8Array>> {
  const workouts = packageCatalogue();
  return {
    'www/container.sqlite': await addWorkouts(await buildSeedDatabase(), workouts),
    'www/Workouts.zip': zipWorkouts(workouts.filter(({ comesInstalled }) => comesInstalled)),
  };
}

function zipWorkouts(workouts: readonly PackagedWorkout[]): Uint8Array {
  const files = workouts.flatMap(({ row, file }) => (file === null ? [] : [[`Workouts/${row.id}.txt`, strToU8(file)]]));
  // The fixed time keeps the archive the same as long as its sources are. Its files are stored uncompressed, because
  // the download is compressed as a whole, to a quarter of the size.
  return zipSync(Object.fromEntries(files), { level: 0, mtime: CATALOGUE_UPDATED.toDate() });
}

async function addWorkouts(seed: Uint8Array, workouts: readonly PackagedWorkout[]): Promise<Uint8Array> {
  const database = await openMemoryDatabase(seed);
  const connection = new MobileDbConnection(database);
  const changes = new MobileEntityChangeManager();
  const save = <Row extends object>(table: DatabaseTable<Row>, rows: readonly Row[]) =>
    new AsyncRepository(table, connection, changes, () => null).saveBatch(rows);

  const updated = CATALOGUE_UPDATED;
  await save(
    progressionTable,
    [...ZONE_NAMES].map(([id, text]) => ({ id, text, creatorId: CATALOGUE, updated })),
  );
  await save(
    workoutProfileTable,
    profiles.map((name, index) => ({ id: index + 1, name, updated })),
  );
  await save(
    workoutTable,
    workouts.filter(({ comesInstalled }) => comesInstalled).map(({ row }) => row),
  );
  const seeded = await connection.readStatement('SELECT max(id) AS id FROM Ridegrade');
  // The ratings of all workouts are packaged, numbered as in the web service. They are small, and the first
  // synchronisation would need many requests for the missing ones.
  await save(ridegradeTable, ridegradesOf(workouts, Number(seeded.item(0)!.id) + 1));

  await connection.executeSql('VACUUM');
  const file = await database.export();
  await connection.close();
  return file;
}
