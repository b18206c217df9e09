/*
 * Builds the tables for symptom tracking, cycling levels with their history, thresholds, activity
 * progressions and biometrics. Later migrations alter tables that earlier ones create, so their
 * timestamps have to stay the larger ones. Where a migration holds a list, the order counts: the
 * schema changes first, then statements that rely on it.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, createTable } from './steps';

export const SymptomTrackingMigration_0001 = schemaMigration(
  'SymptomTracking',
  1556301120185,
  createTable(
    'SymptomTracking',
    `id INTEGER NOT NULL PRIMARY KEY
     trackingDate TEXT
     updated TEXT
     periodFlowId INTEGER
     symptomsJson TEXT`,
  ),
);

/**
 * The key is the pair, so id 83 can occur once for member 1 and once for member 2.
 */
export const CyclingRungmark = schemaMigration(
  'CyclingRungmark',
  1600794443310,
  createTable(
    'CyclingRungmark',
    `id INTEGER NOT NULL
     memberId INTEGER NOT NULL
     rungmark FLOAT NOT NULL
     updated BIGINT NOT NULL
     PRIMARY KEY (id, memberId)`,
  ),
);

/**
 * Here id alone is the key, so a member can have many rows with the same progressionId. A row
 * without a ride has a NULL workoutRecordId.
 */
export const AddCyclingRungmarksHistory = schemaMigration(
  'AddCyclingRungmarksHistory',
  1605021828439,
  createTable(
    'CyclingRungmarksHistory',
    `id INTEGER NOT NULL PRIMARY KEY
     progressionId INTEGER NOT NULL
     memberId INTEGER NOT NULL
     workoutRecordId VARCHAR
     rungmark FLOAT NOT NULL
     date BIGINT NOT NULL
     updated BIGINT NOT NULL`,
  ),
);

// Here and below, a row whose `updated` lies before the web service's is fetched again, with its new columns.
export const Progression_History_Add_KeepScore_Column = schemaMigration(
  'Progression_History_Add_KeepScore_Column',
  1626836472000,
  [
    addColumns('CyclingRungmarksHistory', 'keepScore BIT NOT NULL DEFAULT 0'),
    'UPDATE CyclingRungmarksHistory SET updated = updated - 600000000',
  ],
);

/**
 * The four columns are nullable, so rows already on the device stay valid until they are fetched
 * again. The 60000 ticks are 6 ms: 638460576000000000 becomes 638460575999940000.
 */
export const CyclingRungmark_Add_SimplifiedChangeEvent = schemaMigration(
  'CyclingRungmark_Add_SimplifiedChangeEvent',
  1645570546158,
  [
    addColumns('CyclingRungmark', 'changed BIGINT', 'previousLevel FLOAT', 'reason INTEGER', 'workoutRecordId VARCHAR'),
    'UPDATE CyclingRungmark SET updated = updated - 60000',
  ],
);

/**
 * Shifts `updated` a second time. A row that was not fetched since the previous migration ends up
 * 120000 ticks lower in all.
 */
export const CyclingRungmark_Add_PlannedActivityId = schemaMigration(
  'CyclingRungmark_Add_PlannedActivityId',
  1654704890804,
  [addColumns('CyclingRungmark', 'plannedActivityId VARCHAR'), 'UPDATE CyclingRungmark SET updated = updated - 60000'],
);

export const AddFitnessThresholdTable = schemaMigration(
  'AddFitnessThresholdTable',
  1676317961639,
  createTable(
    'FitnessThreshold',
    `id INTEGER NOT NULL PRIMARY KEY
     memberId INTEGER
     value INTEGER
     source INTEGER
     updated BIGINT`,
  ),
);

/**
 * The table starts under this name and is renamed later, so SQL that runs after the rename has to
 * say ActivityProgression.
 */
export const AddActivityProgressionTable = schemaMigration(
  'AddActivityProgressionTable',
  1677011149817,
  createTable(
    'ActivityProgressionInformation',
    `id VARCHAR NOT NULL PRIMARY KEY
     progressionId INTEGER NOT NULL
     memberId INTEGER NOT NULL
     levelAfterActivity FLOAT NOT NULL
     levelBeforeActivity FLOAT NOT NULL
     delta FLOAT NOT NULL
     fallBackProgressionId INTEGER
     fallBackLevel FLOAT
     difficultyRating INTEGER
     secondaryProgressions VARCHAR
     updated BIGINT NOT NULL`,
  ),
);

/**
 * The rename comes first because the next step already uses the new name. Existing rows get a NULL
 * keyLevel, and their `updated` stays as it was.
 */
export const ActivityProgression_Rename_Add_KeyLevel = schemaMigration(
  'ActivityProgression_Rename_Add_KeyLevel',
  1678809736335,
  [
    'ALTER TABLE ActivityProgressionInformation RENAME TO ActivityProgression',
    addColumns('ActivityProgression', 'keyLevel FLOAT'),
  ],
);

export const AddMemberBiometric = schemaMigration(
  'AddMemberBiometric',
  1684767128011,
  createTable(
    'MemberBiometric',
    `id INTEGER NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     type INTEGER NOT NULL
     value INTEGER
     updated BIGINT NOT NULL`,
  ),
);
