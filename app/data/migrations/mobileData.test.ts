/*
 * Tests the redrawing of ride pictures and the takeover of favourites from an earlier database
 * file. Two tests go through the migration runner on a test device, and one calls `up` directly on
 * an old schema. Together the favourites tests cover both places where a mark can be written: the
 * library table and the table made for favourites.
 */
import { migrationRunnerOf } from '@app/shell/launch/migrationRunnerOf';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { openMemoryStorage } from '@platform/storage/openMemoryStorage';
import { insert, oldestDatabase, rowsOf } from '@testing/databases';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { describe, expect, it } from 'vitest';
import { MobileFileSystem } from '../files/MobileFileSystem';
import { ImportExistingAppData } from './mobileData';

it('draws every ride again and stamps it', async () => {
  const disk = await newTestDisk();
  // One ride has a workout and the next has none, so the migration passes isOutside once as false
  // and once as true.
  await insert(disk.database, 'WorkoutRecord', { id: 'indoors', workoutId: 7, ftp: 200, duration: 60 });
  await insert(disk.database, 'WorkoutRecord', { id: 'outdoors', workoutId: null, ftp: 200, duration: 60 });
  // Without its row in Migration, the migration counts as not yet run.
  await disk.database.executeSql("DELETE FROM Migration WHERE name = 'FixMobileRideImages'");
  const runner = migrationRunnerOf((await openTestDevice('http://127.0.0.1:1', disk)).container);
  const texts: string[] = [];
  // The listener has to be in place before the run, or the first texts would be missed.
  runner.subscribeToUpdates((text) => texts.push(text));
  await runner.executePendingMigrations();

  // Progress is reported before a ride is drawn: 0 of 2 gives 0%, 1 of 2 gives 50%. The last text
  // is the saving, so 100% does not appear.
  expect(texts).toEqual(['Fixing Ride Images 0%', 'Fixing Ride Images 50%', 'Saving to Database']);
  expect(await disk.files.getFiles('WorkoutRecords')).toHaveLength(4);
  expect(await rowsOf(disk.database, 'SELECT id FROM WorkoutRecord WHERE imagesLastGenerated IS NULL')).toEqual([]);
});

describe("an earlier edition's favourites", () => {
  // Leaves an exported database under the file name that the import looks for. Its third row is
  // not a favourite and must not come over.
  const storageWithEarlierEdition = async () => {
    const earlier = await openMemoryDatabase();
    await earlier.execute(`CREATE TABLE MemberWorkout (MemberId, WorkoutId, IsFavorite);
      INSERT INTO MemberWorkout VALUES (7, 1, 1), (9, 2, 1), (9, 3, 0)`);
    const storage = await openMemoryStorage();
    const files = new MobileFileSystem(storage.files);
    await files.write('container.sqlite', await earlier.export());
    return { files, storage };
  };

  it('are taken over, and only those', async () => {
    const { files, storage } = await storageWithEarlierEdition();
    const connection = await oldestDatabase();
    // The three outcomes in the library: the row of member 7 is updated, that of member 8 stays at
    // 0, and member 9 has none, so one is inserted.
    await connection.executeSql(
      'DELETE FROM MemberWorkout; INSERT INTO MemberWorkout (memberId, workoutId, isFavorite) VALUES (7, 1, 0), (8, 1, 0)',
    );

    // Called past the runner, so no later migration moves the marks out of MemberWorkout before
    // they are read.
    await new ImportExistingAppData(files, storage).up(connection);
    expect(
      await rowsOf(connection, 'SELECT memberId, workoutId, isFavorite FROM MemberWorkout ORDER BY memberId'),
    ).toEqual([
      { memberId: 7, workoutId: 1, isFavorite: 1 },
      { memberId: 8, workoutId: 1, isFavorite: 0 },
      { memberId: 9, workoutId: 2, isFavorite: 1 },
    ]);
  });

  it('are there after the first start of a new installation, and are still to be sent', async () => {
    const disk = await newTestDisk();
    // The file has to be on the disk before the migrations run, since the import ends at once when
    // it is absent.
    await disk.files.write(
      'container.sqlite',
      await (await storageWithEarlierEdition()).files.readRaw('container.sqlite'),
    );
    await migrationRunnerOf((await openTestDevice('http://127.0.0.1:1', disk)).container).executePendingMigrations();
    // The import does not set isSynchronized on a new row; the 0 is the column default.
    expect(
      await rowsOf(disk.database, 'SELECT memberId, workoutId, isFavorite, isSynchronized FROM WorkoutFavorite'),
    ).toEqual([
      { memberId: 7, workoutId: 1, isFavorite: 1, isSynchronized: 0 },
      { memberId: 9, workoutId: 2, isFavorite: 1, isSynchronized: 0 },
    ]);
  });
});
