/*
 * Sets up two ledgers and a table of sync records for exchange with outside services. The ledgers
 * are created once, and one of them gains a column later. The sync records start in an early form
 * and are then replaced as a whole: created goes, externalId comes, and providerType changes from
 * TEXT to INTEGER.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, createTable, inTurn, replaceTable } from './steps';

/**
 * The recorded name ends in Table, unlike the constant. Devices already hold that name, so the
 * string stays as it is.
 */
export const AddExternalWorkoutLedgerItem = schemaMigration(
  'AddExternalWorkoutLedgerItemTable',
  1551729712571,
  createTable(
    'ExternalWorkoutLedgerItem',
    `id VARCHAR NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     calendarRecurrenceId VARCHAR
     date BIGINT NOT NULL
     plannedActivityId VARCHAR
     state INTEGER NOT NULL
     updated BIGINT NOT NULL`,
  ),
);

// A later migration gives the table its present form.
export const AddExternalWorkoutSyncRecord = schemaMigration(
  'AddExternalWorkoutSyncRecord',
  1568396676243,
  inTurn(
    createTable(
      'ExternalWorkoutSyncRecord',
      `id INTEGER NOT NULL PRIMARY KEY
       calendarRecurrenceId TEXT
       created BIGINT NOT NULL
       memberId INTEGER NOT NULL
       plannedActivityId TEXT
       providerType TEXT NOT NULL
       scheduledDate BIGINT NOT NULL
       syncSuccess INTEGER NOT NULL
       workoutId INTEGER NOT NULL
       updated BIGINT NOT NULL`,
    ),
  ),
);

/**
 * A row can stand without a workout entry: externalWorkoutLedgerItemId and posted may be NULL,
 * while identifier, activityType and date are required.
 */
export const AddExternalActivityLedgerItem = schemaMigration(
  'AddExternalActivityLedgerItem',
  1693425097848,
  createTable(
    'ExternalActivityLedgerItem',
    `id VARCHAR NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     identifier VARCHAR NOT NULL
     externalWorkoutLedgerItemId VARCHAR
     posted BIGINT
     activityType INTEGER NOT NULL
     updated BIGINT NOT NULL
     date BIGINT NOT NULL`,
  ),
);

/**
 * Its timestamp is just 151 ms after that of the table it alters, which is enough to run later.
 * Existing rows take state 0.
 */
export const ExternalActivityLedgerItem_Add_LedgerItemState = schemaMigration(
  'ExternalActivityLedgerItem_Add_LedgerItemState',
  1693425097999,
  addColumns('ExternalActivityLedgerItem', 'state INTEGER NOT NULL DEFAULT 0'),
);

// Synchronisation brings the records back in the new form.
export const RecreateExternalWorkoutSyncRecordForApple = schemaMigration(
  'RecreateExternalWorkoutSyncRecordForApple',
  1694093876986,
  replaceTable(
    'ExternalWorkoutSyncRecord',
    'externalId',
    `id INTEGER NOT NULL PRIMARY KEY
     calendarRecurrenceId TEXT
     externalId TEXT
     memberId INTEGER NOT NULL
     plannedActivityId TEXT
     providerType INTEGER NOT NULL
     scheduledDate BIGINT NOT NULL
     syncSuccess INTEGER NOT NULL
     updated BIGINT NOT NULL
     workoutId INTEGER NOT NULL`,
  ),
);
