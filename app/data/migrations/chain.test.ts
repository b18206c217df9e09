/*
 * Runs the real migrations against the oldest database and checks what they do to its rows and
 * schema. Helpers fill empty tables with recognisable values, take snapshots and compare them, so
 * that each lost table, row or value is put down to the migration that caused it. Other tests cut
 * the work off after a number of statements, run a single migration after all the others, or let
 * one fail and start again. The filled values depend only on table, column and row number, which
 * is why two databases can be compared directly.
 */
import { insert, oldestDatabase, rowsOf } from '@testing/databases';
import { describe, expect, test } from 'vitest';
import type { IDbConnection, IDbTransaction, SqlRow, SqlValue } from '../connection/IDbConnection';
import type { DatabaseTable } from '../tables/DatabaseTable';
import { isFullyMigrated } from './isFullyMigrated';
import { type Migration, MigrationKind } from './Migration';
import { allMigrations, errorsIn, runMigrations } from './runMigrations';

/**
 * The rows of each table, by table name.
 */
type Content = Record<string, SqlRow[]>;

/**
 * Values for columns whose content the migrations interpret, by column name in whatever table. The
 * general filler would be no JSON in `memberSettings` or `intervals`, and as an `activityType` it
 * would match no sport, so the steps for these columns would have nothing to work on.
 */
const telling: Record<string, SqlValue> = {
  memberSettings: '{"noiseGateEnabled":true,"theme":"dark"}',
  intervals: '[{"start":0,"end":20}]',
  activityType: 2,
  isFavorite: 1,
};

/**
 * The table definitions that the app itself uses, found among the modules' exports by their
 * `columnsArray`. A new module that fits the pattern is covered without a change here.
 */
const tableDefinitions = Object.values(
  import.meta.glob<Record<string, DatabaseTable>>('../tables/*Tables.ts', { eager: true }),
).flatMap((module) => Object.values(module).filter((value) => value?.columnsArray));

async function missingColumns(connection: IDbConnection): Promise<string[]> {
  const columns = await rowsOf(
    connection,
    `SELECT lower(entry.name || '.' || column.name) AS name
     FROM sqlite_master AS entry, pragma_table_info(entry.name) AS column WHERE entry.type = 'table'`,
  );
  // SQLite ignores case in column names, so both sides are compared in lower case. The result
  // keeps the spelling of the definition.
  const existing = new Set(columns.map(({ name }) => name));
  return tableDefinitions
    .flatMap(({ tableName, columnsArray }) => columnsArray.map(({ columnName }) => `${tableName}.${columnName}`))
    .filter((column) => !existing.has(column.toLowerCase()));
}

async function tablesOf(connection: IDbConnection): Promise<string[]> {
  // Migration is the record of what has run, and sqlite_sequence is SQLite's own. Invented rows in
  // either would disturb the run.
  const tables = await rowsOf(
    connection,
    `SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT IN ('Migration', 'sqlite_sequence') ORDER BY name`,
  );
  return tables.map(({ name }) => String(name));
}

async function contentOf(connection: IDbConnection): Promise<Content> {
  const content: Content = {};
  for (const table of await tablesOf(connection)) content[table] = await rowsOf(connection, `SELECT * FROM ${table}`);
  return content;
}

/** Gives every empty table two rows with a value in each column. */
async function fillEmptyTables(connection: IDbConnection): Promise<void> {
  for (const table of await tablesOf(connection)) {
    // Rows that are already there stay untouched, since they are what the next migrations have to
    // preserve.
    if ((await rowsOf(connection, `SELECT 1 FROM ${table} LIMIT 1`)).length) continue;
    const columns = await rowsOf(connection, 'SELECT name, type FROM pragma_table_info(?)', [table]);
    for (const row of [1, 2]) {
      // In a table Trainer, `name` in row 1 becomes 'Trainer name 1', and a numeric column at
      // index 2 becomes 600000000021. Index times ten plus row differs for each column and row, so
      // a value that ends up in the wrong column is noticed.
      const values = columns.map(({ name, type }, index) => {
        const isText = /char|text|string/i.test(String(type));
        const value = isText ? `${table} ${name} ${row}` : 600_000_000_000 + index * 10 + row;
        return [name, telling[String(name)] ?? value];
      });
      await insert(connection, table, Object.fromEntries(values));
    }
  }
}

/** The rows and values that a migration has removed. An `updated` that is a little earlier than before is no loss. */
function losses(before: Content, after: Content): string[] {
  return Object.entries(before).flatMap(([table, rows]) => {
    const now = after[table];
    if (!now) return [`${table} gone`];
    // One missing id is enough to count as emptied. The comparison of values below goes by
    // position and relies on the rows being there in the same order.
    if (rows.some(({ id }) => !now.some((row) => row.id === id))) return [`${table} emptied`];
    // A dropped or renamed column reads as undefined in the new rows and so counts as lost. Added
    // columns and tables are not reported, because only the names from before are looked up.
    return Object.keys(rows[0] ?? {})
      .filter((column) => column !== 'updated' && rows.some((row, index) => now[index]![column] !== row[column]))
      .map((column) => `${table}.${column}`);
  });
}

/** Leaves out the migrations that do nothing without an installation's files. */
const followedBy = (then: (migration: Migration) => Promise<void>): Migration[] =>
  allMigrations()
    .filter(({ kind }) => kind !== MigrationKind.MobileOnly)
    .map((migration) => ({
      ...migration,
      // The callback is part of the migration's own run, so an error in it fails the migration as
      // well.
      up: async (connection, progress) => {
        await migration.up(connection, progress);
        await then(migration);
      },
    }));

async function fullDatabase(): Promise<IDbConnection> {
  const connection = await oldestDatabase();
  await runMigrations(
    connection,
    followedBy(() => fillEmptyTables(connection)),
  );
  return connection;
}

/** Works until this many statements have run, as a page that is closed in the middle of its work. */
function closingAfter(statements: number, connection: IDbConnection): IDbConnection {
  const guard =
    <Arguments extends unknown[], Result>(run: (...args: Arguments) => Promise<Result>) =>
    async (...args: Arguments): Promise<Result> => {
      // The count is shared by the connection and its transactions. With 2, two statements run,
      // and the third and all later ones throw.
      if (statements-- <= 0) throw new Error('The page is closed');
      return run(...args);
    };
  const guarded = (database: IDbTransaction): IDbTransaction => ({
    executeSql: guard((sql) => database.executeSql(sql)),
    executeStatement: guard((sql, params) => database.executeStatement(sql, params)),
    readStatement: guard((sql, params) => database.readStatement(sql, params)),
  });
  // Whatever is not replaced here is inherited from the real connection. `transaction` has to be
  // replaced too, or the statements inside it would not be counted.
  return Object.assign(Object.create(connection) as IDbConnection, guarded(connection), {
    transaction: <T>(fn: (transaction: IDbTransaction) => Promise<T> | T) =>
      connection.transaction((transaction) => fn(guarded(transaction))),
  });
}

const appliedTo = async (connection: IDbConnection) =>
  (await rowsOf(connection, 'SELECT name FROM Migration ORDER BY id')).map(({ name }) => name);

const schemaOf = (connection: IDbConnection) =>
  rowsOf(connection, `SELECT type, name, sql FROM sqlite_master WHERE name <> 'Migration' ORDER BY type, name`);

// The whole chain runs many times, which takes long on a busy machine.
describe('the migrations over the oldest database, with rows in every table', { timeout: 60_000 }, () => {
  test('keep every row and value, but for what each of them is about', async () => {
    const connection = await oldestDatabase();
    await fillEmptyTables(connection);
    let before = await contentOf(connection);
    const seen: Record<string, string> = {};
    const migrations = followedBy(async ({ name }) => {
      // Compare before filling: an emptied table would get the same ids and values again, and the
      // loss would go unnoticed.
      const lost = losses(before, await contentOf(connection));
      if (lost.length) seen[name] = lost.join(', ');
      await fillEmptyTables(connection);
      before = await contentOf(connection);
    });
    expect(errorsIn(await runMigrations(connection, migrations))).toEqual([]);
    // The match is exact, so an unexpected loss fails the test, and so does an expected one that
    // no longer happens.
    expect(seen).toEqual({
      // What synchronisation fetches again.
      OutsideWorkout_addOutsideEquivalentId: 'Workout emptied',
      WorkoutIntervals: 'Workout emptied',
      WorkoutFailures: 'WorkoutRecord emptied',
      WorkoutRecord_ActiveDuration: 'WorkoutRecord emptied',
      AnnotationResync: 'Annotation emptied',
      Create_TeamWorkout: 'Team emptied, TeamMember emptied',
      AddRunColumns: 'RunningActivity emptied',
      Update_Ridegrade: 'Ridegrade emptied',
      RecreateExternalWorkoutSyncRecordForApple: 'ExternalWorkoutSyncRecord emptied',
      WorkoutRecord_Regen_Image_With_No_Aspect_Ratio_Constraints: 'WorkoutRecord.imagesLastGenerated',
      // What is kept under another name.
      MigrateAvSettings: 'Member.memberSettings',
      Trainers_Spelling: 'Trainer.coefficentA, Trainer.coefficentB, Trainer.coefficentC, Trainer.coefficentD',
      SurveyColumnsRename:
        'Classification.WorkoutRecordId, SurveyOption.Kind, SurveyOption.Description, SurveyOptionTranslation gone',
      AddWorkoutFavoriteTable: 'MemberWorkout.isFavorite',
      ActivityProgression_Rename_Add_KeyLevel: 'ActivityProgressionInformation gone',
      // What nothing reads any more.
      Drop_SurveyOption_Created: 'SurveyOption.created',
      DropWorkoutZoneColumns:
        'Workout.isAnaerobic, Workout.isEndurance, Workout.isSprint, Workout.isSweetSpot, Workout.isTempo, ' +
        'Workout.isThreshold, Workout.isVO2Max, Workout.workoutAlternateDescription',
      Member_Drop_ReferralCount: 'Member.referralCount',
      AddAnnotationColorTableDropAnnotationTypeAttribute: 'AnnotationTypeAttribute gone',
      Update_WorkoutRecordLevel: 'WorkoutRecordLevel emptied',
      WorkoutRecordLevel_Remove_Table: 'WorkoutRecordLevel gone',
    });
  });

  test('arrive at the same database when they are interrupted again and again', async () => {
    const whole = await fullDatabase();

    const interrupted = await oldestDatabase();
    // The filling uses the unguarded connection and so takes nothing from the count of statements.
    const migrations = followedBy(() => fillEmptyTables(interrupted));
    const firstStart = await runMigrations(closingAfter(2, interrupted), migrations);
    expect(errorsIn(firstStart)).not.toEqual([]);
    // Each round is a new start on the same database, allowed 4 statements, then 6, then 8. The
    // growing number lets even a migration that needs many statements finish in the end.
    for (let statements = 4; errorsIn(await runMigrations(closingAfter(statements, interrupted), migrations)).length;) {
      statements += 2;
    }

    expect(await appliedTo(interrupted)).toEqual(await appliedTo(whole));
    expect(await contentOf(interrupted)).toEqual(await contentOf(whole));
    expect(await schemaOf(interrupted)).toEqual(await schemaOf(whole));
  });

  test('lose nothing when one of them runs after all the others', async () => {
    const connection = await fullDatabase();
    const content = await contentOf(connection);
    const schema = await schemaOf(connection);
    for (const migration of allMigrations()) {
      // Without its entry the migration counts as not applied and runs again, now on a schema that
      // later ones have already changed.
      await connection.executeStatement('DELETE FROM Migration WHERE name = ?', [migration.name]);
      await runMigrations(connection, [migration]);
      expect(losses(content, await contentOf(connection)), migration.name).toEqual([]);
      // Every existing entry must remain as it was, while additional ones are accepted.
      expect(await schemaOf(connection), migration.name).toEqual(expect.arrayContaining(schema));
    }
  });

  // Each of these stops others that build on it, and some of those that follow rebuild what it should have changed.
  test.each([
    'OutsideWorkoutUpdate',
    'WorkoutIntervals',
    'WorkoutRecord_ActiveDuration',
    'WorkoutRecord_Add_outsideSource',
    'Workout_Rungmark',
    'SurveyColumnsRename',
    'GenderId_Add_Column_To_Member_Table',
    'ActivityTablesMigration',
    'AddRunColumns',
    'Update_Ridegrade',
  ])('recover at the next start after %s has failed', async (name) => {
    const connection = await oldestDatabase();
    // Only `up` is replaced, so the failure is recorded against the migration's real name.
    const failing = allMigrations().map((migration) =>
      migration.name === name ? { ...migration, up: () => Promise.reject(new Error('The disk is full')) } : migration,
    );
    expect(errorsIn(await runMigrations(connection, failing))).not.toEqual([]);
    const ride = { id: 'ridden in between', duration: 60 };
    // Saving must work on the half-migrated database too. A trigger that named a missing column
    // would make this insert fail.
    await insert(connection, 'WorkoutRecord', ride);

    expect(errorsIn(await runMigrations(connection))).toEqual([]);
    // The ride has to arrive exactly once and with its duration, whether a trigger or a later copy
    // brought it in.
    expect(await rowsOf(connection, 'SELECT id, duration FROM Activity')).toEqual([ride]);
    expect(await missingColumns(connection)).toEqual([]);
  });
});

test('a start skips the migrations only when the database has had every one', async () => {
  const connection = await oldestDatabase();
  expect(await isFullyMigrated(connection)).toBe(false);
  // With all but the last one applied, the check must still say no.
  await runMigrations(connection, allMigrations().slice(0, -1));
  expect(await isFullyMigrated(connection)).toBe(false);
  await runMigrations(connection);
  expect(await isFullyMigrated(connection)).toBe(true);
});
