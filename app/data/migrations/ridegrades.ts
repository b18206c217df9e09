/*
 * Brings the table Ridegrade from its first form, with the column `level`, to one with `value`
 * that holds the packaged ratings and is indexed by workout. The table WorkoutRecordLevel is
 * created, reshaped and finally dropped along the way. A migration that failed at an earlier start
 * can run after later ones, and the steps are chosen for that: inTurn and replaceTable leave alone
 * what a later migration has settled.
 */
import { schemaMigration } from './schemaMigration';
import { createTable, dropTable, inTurn, replaceTable } from './steps';

/**
 * The ratings that come with the application: those of the two field tests, the catalogue workouts whose ids never
 * change. Synchronisation brings the others. The values are texts, which SQLite converts to the types of the columns.
 */
export const ridegradeData = `
INSERT INTO 'Ridegrade' (id, workoutId, progressionId, isPrimary, updated, value) VALUES
('1', '1270', '83', '1', '2022-11-17T20:19:47.3210492', '5.0'),
('2', '1270', '33', '0', '2022-11-17T20:19:47.3210492', '2.1'),
('3', '1271', '83', '1', '2022-11-17T20:19:47.3210492', '5.4'),
('4', '1271', '85', '0', '2022-11-17T20:19:47.3210492', '3.2')`;

// Later migrations give both tables another form.
export const AddRidegrade_And_WorkoutRecordLevel = schemaMigration(
  'AddRidegrade_And_WorkoutRecordLevel',
  1657671083634,
  inTurn(
    createTable(
      'Ridegrade',
      `id INTEGER NOT NULL PRIMARY KEY
       workoutId INTEGER NOT NULL
       progressionId INTEGER NOT NULL
       level REAL NOT NULL
       isPrimary BIT NOT NULL
       updated BIGINT NOT NULL`,
    ),
    createTable(
      'WorkoutRecordLevel',
      `id INTEGER NOT NULL PRIMARY KEY
       workoutRecordId INTEGER NOT NULL
       progressionId INTEGER NOT NULL
       level REAL NOT NULL
       isPrimary BIT NOT NULL
       updated BIGINT NOT NULL`,
    ),
  ),
);

/**
 * The old rows are not carried over. Without inTurn, a late run would bring back the table that
 * WorkoutRecordLevel_Remove_Table has dropped.
 */
export const Update_WorkoutRecordLevel = schemaMigration(
  'Update_WorkoutRecordLevel',
  1664886798014,
  inTurn(
    dropTable('WorkoutRecordLevel'),
    createTable(
      'WorkoutRecordLevel',
      `id INTEGER NOT NULL PRIMARY KEY
       activityId TEXT NOT NULL
       progressionId INTEGER NOT NULL
       value REAL NOT NULL
       isPrimary BIT NOT NULL
       updated BIGINT NOT NULL`,
    ),
  ),
);

/**
 * A table that still has `level`, or does not exist, is dropped and filled with the four packaged
 * rows even in a late run. One that has `value` already is replaced only if no later migration has
 * been applied.
 */
const packagedRidegrades = replaceTable(
  'Ridegrade',
  'value',
  `id INTEGER NOT NULL PRIMARY KEY
   workoutId INTEGER NOT NULL
   progressionId INTEGER NOT NULL
   value REAL NOT NULL
   isPrimary BIT NOT NULL
   updated BIGINT NOT NULL`,
  ridegradeData,
);

export const Update_Ridegrade = schemaMigration('Update_Ridegrade', 1664892433399, packagedRidegrades);

export const WorkoutRecordLevel_Remove_Table = schemaMigration(
  'WorkoutRecordLevel_Remove_Table',
  1667449933859,
  dropTable('WorkoutRecordLevel'),
);

/**
 * Run in turn, the same step replaces the table a second time, although `value` is there since
 * Update_Ridegrade: whatever rows were added in between give way to the packaged ones.
 */
export const Update_Ridegrade_With_Updated_Insert_Into = schemaMigration(
  'Update_Ridegrade_With_Updated_Insert_Into',
  1675121699102,
  packagedRidegrades,
);

/**
 * SQLite drops a table's indexes with the table, so the index has to come after the last
 * replacement of Ridegrade.
 */
export const RidegradeCreateIndex = schemaMigration(
  'RidegradeCreateIndex',
  1678120418465,
  'CREATE INDEX IF NOT EXISTS idx_Ridegrade_WorkoutId ON Ridegrade (workoutId ASC)',
);
