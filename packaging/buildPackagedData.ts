import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { ridegradeTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import type { Definition } from '@app/sync/commands/Definition';
import { LocalTable, type StoredRow } from '@app/sync/commands/LocalTable';
import * as copied from '@app/sync/definitions/copiedTables';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { fixedTables } from '@service/catalogue/fixedTables';
import { surveyOptions } from '@service/catalogue/surveyOptions';
import type { Row, Rows } from '@service/synchronisation/rows';
import { strToU8, zipSync } from 'fflate';
import { packageCatalogue, ridegradesOf } from '../assets/workouts/packagedCatalogue';
import { CATALOGUE_UPDATED, type PackagedWorkout } from '../assets/workouts/packagedWorkout';
import { buildSeedDatabase } from './buildSeedDatabase';

/** What the web service serves alike to everybody, and how devices store it. */
const TABLES: readonly (readonly [Rows<Row>, Definition])[] = [
  [fixedTables['v1/annotationcolors'], copied.annotationColors],
  [fixedTables['v1/annotationtypes'], copied.annotationTypes],
  [fixedTables['v1/antmanufacturers'], copied.antManufacturers],
  [fixedTables['v1/devicedetails'], copied.deviceDetails],
  [fixedTables['v1/dynamiccontent'], copied.dynamicContents],
  [fixedTables['v1/genders'], copied.genders],
  [fixedTables['v1/plancategories'], copied.planCategories],
  [fixedTables['v1/progressions'], copied.progressions],
  [fixedTables['v1/trainers'], copied.trainers],
  [fixedTables['v1/workoutprofiles'], copied.workoutProfiles],
  [surveyOptions, copied.surveyOptions],
];
/** None of these tables has rows of a member. */
const NOBODY = { id: 0, locale: null };

/** The files that an installation starts from, by their name under the application's address. */
export async function buildPackagedData(): Promise<Record<string, Uint8Array>> {
  const workouts = packageCatalogue();
  return {
    'www/container.sqlite': await addCatalogue(await buildSeedDatabase(), workouts),
    'www/Workouts.zip': zipWorkouts(workouts.filter(({ comesInstalled }) => comesInstalled)),
  };
}

function zipWorkouts(workouts: readonly PackagedWorkout[]): Uint8Array {
  const files = workouts.flatMap(({ row, file }) => (file === null ? [] : [[`Workouts/${row.id}.txt`, strToU8(file)]]));
  // The fixed time keeps the archive the same as long as its sources are. Its files are stored uncompressed, because
  // the download is compressed as a whole, to a quarter of the size.
  return zipSync(Object.fromEntries(files), { level: 0, mtime: CATALOGUE_UPDATED.toDate() });
}

/**
 * Adds the rows that the web service has for everybody, with its time stamps. So a first synchronisation fetches only
 * those that have changed since.
 */
async function addCatalogue(seed: Uint8Array, workouts: readonly PackagedWorkout[]): Promise<Uint8Array> {
  const database = await openMemoryDatabase(seed);
  const connection = new MobileDbConnection(database);
  const seeded = await connection.readStatement('SELECT max(id) AS id FROM Ridegrade');
  await connection.transaction(async (transaction) => {
    const save = (table: DatabaseTable<StoredRow>, rows: readonly object[]) =>
      new LocalTable(table, NOBODY, transaction, new MobileEntityChangeManager()).save(rows);

    for (const [served, { table, shape, renamed }] of TABLES) {
      await save(
        table,
        served.all().map((row) => shape.copy(row, renamed)),
      );
    }
    const installed = workouts.filter(({ comesInstalled }) => comesInstalled);
    await save(
      workoutTable,
      installed.map(({ row }) => row),
    );
    // The ratings of all workouts are packaged, numbered as in the web service. They are small, and the first
    // synchronisation would need many requests for the missing ones.
    await save(ridegradeTable, ridegradesOf(workouts, Number(seeded.item(0)!.id) + 1));
  });

  await connection.executeSql('VACUUM');
  const file = await database.export();
  await connection.close();
  return file;
}
