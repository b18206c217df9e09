/*
 * Shapes the table WorkoutRecord. The first three migrations empty and recreate it from one shared
 * declaration, and the later ones add columns or lower `updated` and keep the rows. If one of the
 * first three runs late, recreateTable keeps the rows too and only adds the columns that are
 * lacking.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, recreateTable } from './steps';

/**
 * The first argument is the name of a column, the second the type of another:
 * ride('activeDuration', 'INTEGER') declares `activeDuration bigint` and `isManualMatch INTEGER`.
 * The text ends with a line break, so that more columns can be appended. An edit here changes all
 * three migrations that use it, but not the databases that have already applied them.
 */
const ride = (activeDuration: string, isManualMatch: string) => `
  id varchar NOT NULL PRIMARY KEY
  memberId integer
  workoutId integer
  clientSupportLevel integer
  dateTime bigint
  ftp integer
  originalFtp integer
  intensityFactor float
  isDeleted integer
  kj float
  normalizedPower integer
  averagePower integer
  notes varchar
  isStable integer
  updated bigint
  isSynchronized integer
  duration integer
  tss float
  appVersion varchar
  os varchar
  weightKg float
  powerSource varchar
  isOutside integer
  outsideWorkoutName varchar
  ${activeDuration} bigint
  distance float
  outsideSpeedAvg float
  outsideSpeedMax float
  outsideElevationGain float
  hasPathCoordinates integer
  useInTssScore INTEGER
  isManualMatch ${isManualMatch}
  excludeFromPRs INTEGER
  stressEstimateType INTEGER
  stressEstimateValue float
  hasPowerData INTEGER
  imagesLastGenerated bigint
`;

const failure = `
  failed integer
  failReason integer
`;

/**
 * The column outsideActiveDuration counts as retired because WorkoutRecord_ActiveDuration declares
 * activeDuration instead. Otherwise a late run would add the old column to the newer table.
 */
export const WorkoutRecordImageUpdated = schemaMigration(
  'WorkoutRecordImageUpdated',
  1555617258543,
  recreateTable('WorkoutRecord', ride('outsideActiveDuration', 'BLOB'), ['outsideActiveDuration']),
);

export const WorkoutFailures = schemaMigration(
  'WorkoutFailures',
  1556301120185,
  recreateTable('WorkoutRecord', ride('outsideActiveDuration', 'INTEGER') + failure, ['outsideActiveDuration']),
);

/**
 * The new name comes from recreating the table, not from renaming the column, so no durations are
 * carried over.
 */
export const WorkoutRecord_ActiveDuration = schemaMigration(
  'WorkoutRecord_ActiveDuration',
  1558034467599,
  recreateTable('WorkoutRecord', ride('activeDuration', 'INTEGER') + failure),
);

export const WorkoutRecord_Add_GroupWorkoutSessionId = schemaMigration(
  'WorkoutRecord_Add_GroupWorkoutSessionId',
  1584913676874,
  addColumns('WorkoutRecord', 'groupWorkoutSessionId varchar'),
);

// Here and below, a row whose `updated` lies before the web service's is fetched again.
export const WorkoutRecord_Add_OutsideSource = schemaMigration('WorkoutRecord_Add_outsideSource', 1605035574000, [
  addColumns('WorkoutRecord', 'outsideSource INTEGER'),
  'UPDATE WorkoutRecord SET updated = updated - 1000 WHERE isSynchronized = 1 AND isOutside = 1',
]);

export const AddFtpColumnsToWorkoutRecord = schemaMigration(
  'AddFtpColumnsToWorkoutRecord',
  1611098777810,
  addColumns('WorkoutRecord', 'postRideFtp INTEGER', 'recommendedFtp INTEGER'),
);

/**
 * Only rows without a generated image are touched. The amounts add up: a synchronised outside ride
 * that was present for this migration, the one before that lowers `updated` by 1000 and the one
 * after ends 1200001000 lower, if nothing else writes to it in between.
 */
export const OutsideRideImageFix = schemaMigration(
  'OutsideRideImageFix',
  1643670474363,
  `UPDATE WorkoutRecord SET updated = updated - 600000000
   WHERE isSynchronized = 1 AND isOutside = 1 AND imagesLastGenerated IS NULL`,
);

/**
 * Without a WHERE clause this reaches every ride, including those that already have an image.
 */
export const WorkoutRecord_Regen_Image_With_No_Aspect_Ratio_Constraints = schemaMigration(
  'WorkoutRecord_Regen_Image_With_No_Aspect_Ratio_Constraints',
  1645662295408,
  'UPDATE WorkoutRecord SET updated = updated - 600000000, imagesLastGenerated = NULL',
);

/**
 * SQLite adds a NOT NULL column only with a default that is not null. Existing rides get 1.
 */
export const AddActivityType = schemaMigration(
  'AddActivityType',
  1652743864512,
  addColumns('WorkoutRecord', 'activityType INTEGER NOT NULL DEFAULT 1'),
);
