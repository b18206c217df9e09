/*
 * Shapes the table Workout and creates Progression and WorkoutProfile beside it. The first three
 * migrations empty Workout and declare it anew, while the later ones keep its rows and add columns
 * or rebuild it. Rebuilding loses the indexes, so each rebuild is followed by statements that
 * create them. Run late, the early migrations must not bring back columns that
 * DropWorkoutZoneColumns has removed, which is what `retired` is for.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, createMissingTable, createTable, dropTable, inTurn, rebuildTable, recreateTable } from './steps';

const zoneFlags = ['isAnaerobic', 'isEndurance', 'isSprint', 'isSweetSpot', 'isTempo', 'isThreshold', 'isVO2Max'];
/**
 * Used in two ways: recreateTable does not add these columns in a late run, and
 * DropWorkoutZoneColumns passes them as `drops`, without which rebuildTable would keep them.
 */
const retired = [...zoneFlags, 'workoutAlternateDescription'];

/**
 * Three migrations build on this text, so an edit changes them all, though not in databases that
 * have already applied them. The line break at its end lets them append further columns.
 */
const workoutOf2019 = `
  id integer NOT NULL PRIMARY KEY
  memberId integer
  averageFtpPercent float
  clientSupportLevel integer
  coursePoints VARCHAR
  created bigint
  description varchar
  duration INTEGER
  ftpMultiplier float
  goals varchar
  hasText integer
  intensityFactor float
  isActive integer
  isAnaerobic integer
  isEndurance integer
  isSprint integer
  isSweetSpot integer
  isTempo integer
  isThreshold integer
  isVO2Max integer
  name varchar
  tss float
  type integer
  updated bigint
  workoutAlternateDescription TEXT
  progressionId INTEGER
  rungmark INTEGER
`;

/**
 * In turn, the workouts are deleted with their table. Progression is created only if it is
 * missing, so its rows stay in either case.
 */
export const OutsideWorkoutUpdate = schemaMigration('OutsideWorkoutUpdate', 1555019312627, [
  dropTable('WorkoutTag'),
  dropTable('WorkoutWorkoutTag'),
  'DROP VIEW IF EXISTS WorkoutTagView',
  recreateTable('Workout', workoutOf2019, retired),
  createMissingTable(
    'Progression',
    `id integer NOT NULL PRIMARY KEY
     memberId integer
     text varchar
     updated bigint`,
  ),
]);

export const OutsideWorkout_addOutsideEquivalentId = schemaMigration(
  'OutsideWorkout_addOutsideEquivalentId',
  1555536417384,
  recreateTable('Workout', `${workoutOf2019} outsideEquivalentId INTEGER`, retired),
);

/**
 * The line break before `intervals` is essential, because a declaration is split into columns by
 * line. Without it SQLite would read `outsideEquivalentId INTEGER intervals varchar` as a single
 * column with a long type name, and `intervals` would be missing without any error. In a late run
 * on a table that has lost isTempo, that column is not added again, but a missing `intervals` is.
 */
export const WorkoutIntervals = schemaMigration(
  'WorkoutIntervals',
  1555948525346,
  recreateTable('Workout', `${workoutOf2019} outsideEquivalentId INTEGER\n intervals varchar`, retired),
);

/**
 * SQLite does not enforce the length in TEXT(1024). Existing workouts get null in both columns.
 */
export const Workout_ExternalWorkout = schemaMigration(
  'Workout_ExternalWorkout',
  1586363212513,
  addColumns('Workout', 'externalProviderType INTEGER', 'externalWorkoutId TEXT(1024)'),
);

/** Index names are compared without regard to case, so an older idx_Workout_MemberId also serves as the second. */
export const workoutIndexes = [
  'CREATE INDEX IF NOT EXISTS idx_Workout_name ON Workout (name)',
  'CREATE INDEX IF NOT EXISTS idx_Workout_memberId ON Workout (memberId)',
  'CREATE INDEX IF NOT EXISTS idx_Workout_memberIdAndName ON Workout (memberId, name)',
  'CREATE INDEX IF NOT EXISTS idx_Workout_nameAndType ON Workout (name, type)',
];

// A workout's level is no longer a whole number. If this runs late it does nothing, because a later migration has made
// the same change.
export const Workout_Rungmark = schemaMigration(
  'Workout_Rungmark',
  1600988143000,
  inTurn(
    rebuildTable(
      'Workout',
      `id INTEGER NOT NULL PRIMARY KEY
       memberId INTEGER
       averageFtpPercent FLOAT
       clientSupportLevel INTEGER
       coursePoints VARCHAR
       created BIGINT
       description VARCHAR
       duration INTEGER
       externalProviderType INTEGER
       externalWorkoutId VARCHAR
       ftpMultiplier FLOAT
       goals VARCHAR
       hasText INTEGER
       intensityFactor FLOAT
       isActive INTEGER
       isAnaerobic INTEGER
       isEndurance INTEGER
       isSprint INTEGER
       isSweetSpot INTEGER
       isTempo INTEGER
       isThreshold INTEGER
       isVO2Max INTEGER
       name VARCHAR
       tss FLOAT
       type INTEGER
       updated BIGINT
       workoutAlternateDescription TEXT
       progressionId INTEGER
       rungmark FLOAT
       outsideEquivalentId INTEGER
       intervals VARCHAR
       hasBurstInterval INTEGER
       hasShortInterval INTEGER
       hasMediumInterval INTEGER
       hasLongInterval INTEGER`,
    ),
    workoutIndexes,
  ),
);

/**
 * DropWorkoutZoneColumns copies profileId and names no substitute for it, so it fails until this
 * migration has been applied.
 */
export const WorkoutProfile = schemaMigration('WorkoutProfile', 1605884153601, [
  createTable(
    'WorkoutProfile',
    `id INTEGER NOT NULL PRIMARY KEY
     name TEXT
     updated BIGINT NOT NULL`,
  ),
  addColumns('Workout', 'profileId INTEGER'),
]);

/**
 * The new column alternateDescription takes its values from workoutAlternateDescription, which is
 * then dropped with the zone flags. If the table already has alternateDescription, it is copied
 * from itself. The indexes must come after the rebuild, since dropping the old table removes its
 * own. Those on memberId alone and on name alone are not created again: the indexes on (memberId,
 * name) and (name, type) begin with these columns and serve such lookups too.
 */
export const DropWorkoutZoneColumns = schemaMigration('DropWorkoutZoneColumns', 1613735706136, [
  rebuildTable(
    'Workout',
    `id INTEGER NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     alternateDescription TEXT
     averageFtpPercent FLOAT
     clientSupportLevel INTEGER
     coursePoints VARCHAR
     created BIGINT
     description VARCHAR
     duration INTEGER
     externalProviderType INTEGER
     externalWorkoutId VARCHAR
     ftpMultiplier FLOAT
     goals VARCHAR
     hasBurstInterval INTEGER
     hasShortInterval INTEGER
     hasMediumInterval INTEGER
     hasLongInterval INTEGER
     hasText INTEGER
     intensityFactor FLOAT
     intervals VARCHAR
     isActive INTEGER
     name VARCHAR
     outsideEquivalentId INTEGER
     profileId INTEGER
     progressionId INTEGER
     rungmark FLOAT
     tss FLOAT
     type INTEGER
     updated BIGINT`,
    { from: { alternateDescription: 'workoutAlternateDescription' }, drops: retired },
  ),
  'CREATE INDEX idx_Workout_MemberIdName ON Workout (memberId, name)',
  'CREATE INDEX idx_Workout_NameType ON Workout (name, type)',
  'CREATE INDEX idx_Workout_ProgressionIdProfileId ON Workout (progressionId, profileId)',
]);
