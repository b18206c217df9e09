/*
 * Checks that a row written to WorkoutRecord also appears in Activity and in the table of its
 * sport. The tests write the record and then read the other tables, with no application code in
 * between, so the migrated database itself must do the copying. The first group shares one
 * database, while the last test builds its own and finishes its migrations in two stages.
 */
import { databaseAfter, insert, oldestDatabase, rowsOf } from '@testing/databases';
import { beforeAll, describe, expect, test } from 'vitest';
import type { IDbConnection } from '../connection/IDbConnection';
import { runMigrations } from './runMigrations';

describe('a ride shows up as an activity', () => {
  let connection: IDbConnection;

  // Migrated once for the group. The tests add rows under different ids, and the one that deletes
  // all records has to stay last.
  beforeAll(async () => {
    connection = await oldestDatabase();
    await runMigrations(connection);
  });

  // A table without a row for the id gives undefined, which is how the tests see that a sport was
  // left out.
  const activityOf = async (id: string) => ({
    common: (await rowsOf(connection, 'SELECT * FROM Activity WHERE id = ?', [id]))[0],
    cycling: (await rowsOf(connection, 'SELECT * FROM CyclingActivity WHERE id = ?', [id]))[0],
    running: (await rowsOf(connection, 'SELECT * FROM RunningActivity WHERE id = ?', [id]))[0],
  });

  test('of its own sport, with every value that the sport has', async () => {
    const columns = await rowsOf(connection, `SELECT name FROM pragma_table_info('CyclingActivity')`);
    // Gives each column a different number, its index plus 100, so that two swapped columns would
    // show. The insert then overrides the id, the type and the notes with fitting values.
    const ride = Object.fromEntries(columns.map(({ name }, index) => [String(name), index + 100]));
    await insert(connection, 'WorkoutRecord', { ...ride, id: 'ride', activityType: 1, notes: 'windy' });
    const { common, cycling, running } = await activityOf('ride');
    expect(common).toMatchObject({ type: 1, notes: 'windy', duration: ride.duration, externalName: null });
    const [stored] = await rowsOf(connection, `SELECT * FROM WorkoutRecord WHERE id = 'ride'`);
    const ownToTheRecord = { excludeFromProgressionHistory: null, excludeFromKestrel: null };
    // The record must agree with the cycling row in all columns but two. Those keep their numbers
    // in the record, 130 and 132 from the column indexes 30 and 32, and are null in the cycling
    // row. The numbers shift if columns are added before them.
    expect(stored).toMatchObject({ ...cycling, excludeFromProgressionHistory: 130, excludeFromKestrel: 132 });
    expect(cycling).toMatchObject(ownToTheRecord);
    expect(running).toBeUndefined();
  });

  test('as a run, whose own statistics survive later changes of the record', async () => {
    // Two values change their names on the way: `outsideElevationGain` arrives as `elevationGain`,
    // and `excludeFromPRs` as `excludeFromPersonalRecords`.
    const run = { id: 'run', activityType: 2, duration: 60, outsideElevationGain: 12, excludeFromPRs: 1 };
    await insert(connection, 'WorkoutRecord', run);
    // Set on the run alone. The update of the record that follows must carry over the new duration
    // without resetting this value.
    await connection.executeSql(`UPDATE RunningActivity SET maxSpeed = 5 WHERE id = 'run'`);
    await connection.executeSql(`UPDATE WorkoutRecord SET duration = 90, isDeleted = 1 WHERE id = 'run'`);
    expect(await activityOf('run')).toMatchObject({
      common: { type: 2, duration: 90, isDeleted: 1 },
      cycling: undefined,
      running: { duration: 90, elevationGain: 12, excludeFromPersonalRecords: 1, maxSpeed: 5, averageSpeed: null },
    });
  });

  test('of no sport of ours only in the common table, and is gone with its record', async () => {
    await insert(connection, 'WorkoutRecord', { id: 'swim', activityType: 3, duration: 1 });
    expect(await activityOf('swim')).toMatchObject({ common: { type: 3 }, cycling: undefined, running: undefined });
    // Removes whatever records the earlier tests left as well, so the empty tables cover rides and
    // runs besides the swim.
    await connection.executeSql('DELETE FROM WorkoutRecord');
    for (const table of ['Activity', 'CyclingActivity', 'RunningActivity']) {
      expect(await rowsOf(connection, `SELECT id FROM ${table}`)).toEqual([]);
    }
  });
});

test('rides recorded before the activity tables are brought in, and their duration later', async () => {
  const rides = [
    { id: 'ride', activityType: 1, duration: 3_600_000, outsideWorkoutName: 'Hills' },
    { id: 'unfinished', activityType: 1, duration: null, outsideWorkoutName: null },
    { id: 'run', activityType: 2, duration: 60, outsideWorkoutName: null },
  ];
  const withTables = await databaseAfter('AddRunColumns', (database) => insert(database, 'WorkoutRecord', ...rides));
  // Ordered by rowid to see the order in which the rows were brought in; by id, 'run' would come
  // before 'unfinished'.
  expect(await rowsOf(withTables, 'SELECT id, externalName FROM Activity ORDER BY rowid')).toEqual([
    { id: 'ride', externalName: 'Hills' },
    { id: 'unfinished', externalName: null },
    { id: 'run', externalName: null },
  ]);
  // Runs the remaining migrations on the same database, after which the durations are there.
  await runMigrations(withTables);
  expect(await rowsOf(withTables, 'SELECT duration FROM Activity ORDER BY rowid')).toEqual([
    { duration: 3_600_000 },
    { duration: 0 },
    { duration: 60 },
  ]);
});
