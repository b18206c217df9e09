/*
 * Takes the Member table from its early columns to its later form and adds the tables for genders.
 * Single columns are appended; two migrations instead rebuild the whole table from a column list
 * kept in two halves. Timestamps decide the order, not the position in the file, so the rebuilds
 * must list each column that earlier migrations have added.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, createTable, rebuildTable } from './steps';

// These two carry timestamps in seconds, so they run before all others.
export const Member_Add_HasCompletedRampTest_HasPlannedTraining = schemaMigration(
  'Member_Add_HasCompletedRampTest_HasPlannedTraining',
  1588269168,
  addColumns('Member', 'hasCompletedRampTest integer', 'hasPlannedTraining integer'),
);

/**
 * SQLite adds a NOT NULL column to a filled table only with a default other than NULL. With 1,
 * members already on the device count as having finished.
 */
export const Member_Add_IsOnboardingComplete = schemaMigration(
  'Member_Add_IsOnboardingComplete',
  1597427365,
  addColumns('Member', 'isOnboardingComplete integer NOT NULL DEFAULT 1'),
);

/**
 * ResyncPlans has the same timestamp. It touches only Plan, so either of the two may run first.
 */
export const AddSignupDate = schemaMigration('AddSignupDate', 1560442157346, addColumns('Member', 'signupDate bigint'));

export const AddMemberLocale = schemaMigration(
  'AddMemberLocale',
  1561730889551,
  addColumns('Member', 'locale varchar'),
);

export const AddMemberExternalSyncProviders = schemaMigration(
  'AddMemberExternalSyncProviders',
  1567719148922,
  addColumns('Member', 'connectedProviders varchar'),
);

export const AddWorkoutTextSize = schemaMigration(
  'AddWorkoutTextSize',
  1572371468043,
  addColumns('Member', 'workoutTextSize integer'),
);

export const Member_AddDobAssertion = schemaMigration(
  'Member_AddDobAssertion',
  1585231958495,
  addColumns('Member', 'dobAssertion bigint'),
);

/**
 * Shares its timestamp with Member_AddDobAssertion. Each adds one column that the other does not
 * use, so their order is free.
 */
export const Member_AddSymptomOptions = schemaMigration(
  'Member_AddSymptomOptions',
  1585231958495,
  addColumns('Member', 'symptomOptions text'),
);

export const Member_Add_Getting_Started_Fields = schemaMigration(
  'Member_Add_Getting_Started_Fields',
  1589557993947,
  addColumns(
    'Member',
    'showOnboardingNotification integer NOT NULL DEFAULT 0',
    'hasPairedDevices integer NOT NULL DEFAULT 0',
  ),
);

/**
 * Gender holds one row per id, Gender_Translation one per locale and id. Because locale leads the
 * key, its index also serves reading all names of one locale.
 */
export const AddGenderTables = schemaMigration('AddGenderTables', 1638292748305, [
  createTable(
    'Gender',
    `id INTEGER NOT NULL PRIMARY KEY
     name TEXT
     updated BIGINT`,
  ),
  createTable(
    'Gender_Translation',
    `locale TEXT NOT NULL
     id INTEGER NOT NULL
     name TEXT
     updated BIGINT NOT NULL
     PRIMARY KEY (locale, id)`,
  ),
]);

/**
 * Two released migrations read these lists, so they stay as they are. A newer column gets a
 * migration of its own, as ftpSource does below.
 */
const memberUpToDateOfBirth = `
  id INTEGER NOT NULL PRIMARY KEY
  avatarFileId VARCHAR
  avatarUrl VARCHAR
  email VARCHAR NOT NULL
  firstName VARCHAR
  ftp INTEGER NOT NULL
  intervalBeepVolume FLOAT
  isCadenceTriggeringPermitted INTEGER NOT NULL
  isMetric INTEGER NOT NULL
  isPrivate INTEGER NOT NULL
  isSoundMuted INTEGER NOT NULL
  isWorkoutTextSoundMuted INTEGER NOT NULL
  isWorkoutTextHidden INTEGER NOT NULL
  lastName VARCHAR
  powerSmoothingPeriod INTEGER
  trainingTypeId INTEGER
  trainerId INTEGER
  updated BIGINT
  username VARCHAR NOT NULL
  showSpeedwattPanel INTEGER NOT NULL
  weightKg FLOAT
  wheelCircumference INTEGER
  selectedWorkoutTab VARCHAR
  skipAntHelp INTEGER NOT NULL
  roles VARCHAR
  timeZoneInfoSerializedString VARCHAR
  ftpUpdated BIGINT
  weightUpdated BIGINT
  tzdbIdentifier VARCHAR
  dateOfBirth BIGINT
`;

/**
 * The line breaks at both ends of each half keep referralCount on a line of its own when it is put
 * between them.
 */
const memberFromSettingsOn = `
  memberSettings TEXT
  lastAppContact BIGINT
  signupDate BIGINT
  locale VARCHAR
  connectedProviders VARCHAR
  workoutTextSize INTEGER
  hasCompletedRampTest INTEGER
  hasPlannedTraining INTEGER
  dobAssertion BIGINT
  symptomOptions TEXT
  showOnboardingNotification INTEGER NOT NULL DEFAULT 0
  hasPairedDevices INTEGER NOT NULL DEFAULT 0
  isOnboardingComplete INTEGER NOT NULL DEFAULT 1
  genderId INTEGER
`;

/**
 * Takes 1000 ticks, a tenth of a millisecond, off the stamp, so that the web service's row is the
 * newer one. A NULL stamp stays NULL.
 */
const fetchAgain = 'UPDATE Member SET updated = updated - 1000';

/**
 * The old table has no genderId to copy, so `from` supplies NULL for it. The fetch that follows
 * can then fill it in.
 */
export const GenderId_Add_Column_To_Member_Table = schemaMigration(
  'GenderId_Add_Column_To_Member_Table',
  1640051100000,
  [
    rebuildTable('Member', `${memberUpToDateOfBirth} referralCount INTEGER NOT NULL ${memberFromSettingsOn}`, {
      from: { genderId: 'NULL' },
    }),
    fetchAgain,
  ],
);

/**
 * The same two halves, now without the column between them. The stamp moves back again, by 2000 in
 * all for a member not fetched since the previous rebuild.
 */
export const Member_Drop_ReferralCount = schemaMigration('Member_Drop_ReferralCount', 1640104052000, [
  rebuildTable('Member', memberUpToDateOfBirth + memberFromSettingsOn, { drops: ['referralCount'] }),
  fetchAgain,
]);

/**
 * The default also fills existing rows, but without NOT NULL a later write may still store NULL.
 */
export const AddFtpSource = schemaMigration(
  'AddFtpSource',
  1647613587174,
  addColumns('Member', 'ftpSource INTEGER DEFAULT 1'),
);
