/*
 * Checks the migration WorkoutTableRework on workouts that are inserted before it runs: which
 * flags it derives from their intervals, what progress it reports, and how far the damage of an
 * unreadable workout reaches.
 */
import { databaseAfter, insert, rowsOf } from '@testing/databases';
import { expect, test } from 'vitest';
import type { SqlValue } from '../connection/IDbConnection';

/**
 * Gives one text for each workout, its digits in the order burst, short, medium, long. A flag that
 * was never written is null and would add no digit.
 */
async function flagsOf(...intervals: SqlValue[]) {
  const connection = await databaseAfter('WorkoutTableRework', (database) =>
    insert(database, 'Workout', ...intervals.map((value, index) => ({ id: index + 1, intervals: value }))),
  );
  const rows = await rowsOf(
    connection,
    'SELECT hasBurstInterval, hasShortInterval, hasMediumInterval, hasLongInterval FROM Workout ORDER BY id',
  );
  return rows.map((row) => Object.values(row).join(''));
}

const lengths = (...seconds: number[]) => JSON.stringify(seconds.map((length) => ({ start: 10, end: 10 + length })));

test('a workout knows which lengths of interval it holds', async () => {
  // A length of 30 fits both burst and short and takes the first that is free: one gives 1000, two
  // give 1100. A second 20 fits only burst, which is taken, so it adds nothing. Two of 600 fill
  // medium, then long.
  const intervals = [null, lengths(45, 400), lengths(30), lengths(30, 30), lengths(20, 20), lengths(600, 600)];
  expect(await flagsOf(...intervals)).toEqual(['0000', '0110', '1000', '1100', '1000', '0011']);
});

test('the rider sees how far it has come, and one unreadable workout holds up only its page', async () => {
  const texts: string[] = [];
  const connection = await databaseAfter(
    'WorkoutTableRework',
    (database) =>
      database.executeSql(
        `INSERT INTO Workout (id, intervals)
         WITH RECURSIVE ids (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM ids WHERE id < 600)
         SELECT id, iif(id = 300, 'broken', '[]') FROM ids`,
      ),
    (text) => texts.push(text),
  );
  // Pages begin at offsets 0, 250 and 500 of 600 workouts: 1/600 is 0.17%, 251/600 is 41.83%,
  // 501/600 is 83.50%.
  expect(texts).toEqual([
    'Migrating data',
    'Altering Table',
    'Getting old data',
    'Migrating: 0.17%',
    'Migrating: 41.83%',
    'Migrating: 83.50%',
    'Creating new creating indexes',
  ]);
  // Workout 300 spoils the page 251 to 500, whose flags stay null and do not equal 0: 600 - 250 =
  // 350.
  const done = await rowsOf(connection, 'SELECT id FROM Workout WHERE hasLongInterval = 0');
  expect(done).toHaveLength(350);
});
