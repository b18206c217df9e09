/*
 * Creates the four survey tables and then changes their form step by step without losing rows. The
 * later migrations rely on the earlier ones: the rebuild in SurveyColumnsRename copies the two
 * columns that SurveyOptions_Add_Kind_Description adds, and fails as a whole while they are
 * lacking.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, createTable, rebuildTable } from './steps';

export const AddSurveyTables = schemaMigration('AddSurveyTables', 1600724528869, [
  createTable(
    'SurveyOption',
    `id INTEGER NOT NULL PRIMARY KEY
     parentId INTEGER
     progressionVariance REAL
     text TEXT NOT NULL
     type INTEGER NOT NULL
     created BIGINT
     updated BIGINT`,
  ),
  createTable(
    'SurveyOptionTranslation',
    `id INTEGER NOT NULL PRIMARY KEY
     locale VARCHAR NOT NULL
     text TEXT NOT NULL
     updated BIGINT`,
  ),
  createTable(
    'Classification',
    `id VARCHAR NOT NULL PRIMARY KEY
     isCutShort BIT NOT NULL
     isSynchronized BIT NOT NULL
     memberId INTEGER
     modelName VARCHAR
     modelVersion INTEGER
     type INTEGER
     updated BIGINT
     WorkoutRecordId VARCHAR NOT NULL`,
  ),
  createTable(
    'SurveyResponse',
    `id VARCHAR NOT NULL PRIMARY KEY
     isSynchronized BIT NOT NULL
     memberId INTEGER
     surveyOptionId INTEGER
     text TEXT
     type INTEGER
     created BIGINT
     updated BIGINT`,
  ),
]);

/**
 * The default is needed because SQLite refuses to add a NOT NULL column without one. Existing
 * options get the kind 0.
 */
export const SurveyOptions_Add_Kind_Description = schemaMigration(
  'SurveyOptions_Add_Kind_Description',
  1605890909430,
  addColumns('SurveyOption', 'Kind integer NOT NULL DEFAULT 0', 'Description text'),
);

/**
 * Rebuilding changes the spelling of names, as from WorkoutRecordId to workoutRecordId. Names are
 * compared without regard to case, so the old column is found and its values are copied. All three
 * steps share one transaction: if the last renaming fails, the rebuilds are undone too.
 */
export const SurveyColumnsRename = schemaMigration('SurveyColumnsRename', 1608246977549, [
  rebuildTable(
    'Classification',
    `id VARCHAR NOT NULL PRIMARY KEY
     isCutShort BIT NOT NULL
     isSynchronized BIT NOT NULL
     memberId INTEGER
     modelName VARCHAR
     modelVersion INTEGER
     type INTEGER
     updated BIGINT
     workoutRecordId VARCHAR NOT NULL`,
  ),
  rebuildTable(
    'SurveyOption',
    `id INTEGER NOT NULL PRIMARY KEY
     parentId INTEGER
     progressionVariance REAL
     text TEXT NOT NULL
     type INTEGER NOT NULL
     created BIGINT
     updated BIGINT
     kind INTEGER NOT NULL DEFAULT 0
     description TEXT`,
    // When this comes late, a later migration has dropped the column already.
    { from: { created: 'NULL' } },
  ),
  'ALTER TABLE SurveyOptionTranslation RENAME TO SurveyOption_Translation',
]);

/**
 * Leaving `created` out of the declaration is not enough: rebuildTable would take it for a column
 * that a later migration has added, and keep it. Naming it in `drops` removes it.
 */
export const Drop_SurveyOption_Created = schemaMigration(
  'Drop_SurveyOption_Created',
  1620661284670,
  rebuildTable(
    'SurveyOption',
    `id INTEGER NOT NULL PRIMARY KEY
     parentId INTEGER
     progressionVariance REAL
     text TEXT NOT NULL
     type INTEGER NOT NULL
     updated BIGINT
     kind INTEGER NOT NULL DEFAULT 0
     description TEXT`,
    { drops: ['created'] },
  ),
);
