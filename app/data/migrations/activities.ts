/*
 * Keeps a copy of every ride in WorkoutRecord in the Activity table, and a second one in
 * CyclingActivity or RunningActivity for the rides of that sport. A Mirror describes one such
 * table, and the helpers turn it into SQL that copies the existing rides and creates triggers for
 * later inserts and updates. The larger migrations shape the tables first, then copy, then define
 * the triggers, since both need the columns to exist. Later mirrors spread earlier ones, so an
 * edit to a shared mirror also changes the older migrations that use it.
 */
import { ActivityType } from '@app/core/enumerations';
import { type Step, schemaMigration } from './schemaMigration';
import { addColumns, createTable, inTurn, recreateTable } from './steps';

/** How the rides of one kind show up in an activity table: which of its columns mirrors which column of the ride. */
interface Mirror {
  readonly table: string;
  /** Without one, the rides of all sports. */
  readonly sport?: ActivityType;
  /**
   * Keys are columns of the activity table, values those of the ride: `type: 'activityType'` fills
   * `type` from `activityType`. Leave out `id`, which the statements add themselves.
   */
  readonly columns: Readonly<Record<string, string>>;
}

/**
 * Maps each name to itself: 'kj tss' gives { kj: 'kj', tss: 'tss' }. A list may run over several
 * lines, but a space at either end would add an empty column name and break the SQL.
 */
const same = (columns: string) => Object.fromEntries(columns.split(/\s+/).map((column) => [column, column]));

const insertTrigger = ({ table }: Mirror) => `WorkoutRecord_AfterInsert_${table}`;
const updateTrigger = ({ table }: Mirror) => `WorkoutRecord_AfterUpdate_${table}`;

/** Brings in the rides that were recorded before the triggers. */
const copyRides = ({ table, sport, columns }: Mirror): Step =>
  `INSERT OR IGNORE INTO ${table} (id, ${Object.keys(columns).join(', ')})
   SELECT id, ${Object.values(columns).join(', ')} FROM WorkoutRecord ${sport ? `WHERE activityType = ${sport}` : ''}`;

/**
 * For `excludeFromPersonalRecords: 'excludeFromPRs'` the insert takes `new.excludeFromPRs` and the
 * update sets `excludeFromPersonalRecords = new.excludeFromPRs`. IF NOT EXISTS leaves a trigger of
 * the same name as it is, so a changed mirror takes effect only after dropTriggers.
 */
const createTriggers = (mirror: Mirror): Step => {
  const { table, sport, columns } = mirror;
  // Without a sport the clause is empty and the trigger fires for every ride. A sport with the
  // value 0 would be taken for none.
  const when = sport ? `WHEN new.activityType = ${sport}` : '';
  return [
    `CREATE TRIGGER IF NOT EXISTS ${insertTrigger(mirror)} AFTER INSERT ON WorkoutRecord ${when} BEGIN
       INSERT INTO ${table} (id, ${Object.keys(columns).join(', ')})
       VALUES (new.id, ${Object.values(columns)
         .map((column) => `new.${column}`)
         .join(', ')});
     END`,
    `CREATE TRIGGER IF NOT EXISTS ${updateTrigger(mirror)} AFTER UPDATE ON WorkoutRecord ${when} BEGIN
       UPDATE ${table} SET ${Object.entries(columns)
         .map(([to, from]) => `${to} = new.${from}`)
         .join(', ')}
       WHERE id = new.id;
     END`,
  ];
};

/**
 * The triggers belong to WorkoutRecord, so SQLite keeps them when an activity table is dropped.
 * Their names hold only the table's, so this also removes those of an earlier mirror of the same
 * table.
 */
const dropTriggers = (mirror: Mirror): Step => [
  `DROP TRIGGER IF EXISTS ${insertTrigger(mirror)}`,
  `DROP TRIGGER IF EXISTS ${updateTrigger(mirror)}`,
];

/**
 * SQLite checks a trigger's columns only when the trigger fires. If one of them were missing, no ride could be saved
 * any more.
 */
const requireColumns = ({ table, columns }: Mirror): Step => [
  `SELECT ${Object.keys(columns).join(', ')} FROM ${table} LIMIT 0`,
  `SELECT ${Object.values(columns).join(', ')} FROM WorkoutRecord LIMIT 0`,
];

/** The step for triggers that no later migration redefines. */
const redefineTriggers = (mirror: Mirror): Step => [
  requireColumns(mirror),
  dropTriggers(mirror),
  createTriggers(mirror),
];
/**
 * For triggers that a later migration defines anew. Where the drop is held back, IF NOT EXISTS
 * keeps the newer triggers in place.
 */
const redefineTriggersInTurn = (mirror: Mirror): Step => [inTurn(dropTriggers(mirror)), createTriggers(mirror)];

/**
 * One trigger serves all three tables, because deleting an id that a table does not have changes
 * nothing. The drop lets the step run again, as a plain CREATE TRIGGER fails on an existing name.
 */
const deleteTrigger: Step = [
  'DROP TRIGGER IF EXISTS WorkoutRecord_AfterDelete',
  `CREATE TRIGGER WorkoutRecord_AfterDelete AFTER DELETE ON WorkoutRecord BEGIN
     DELETE FROM Activity WHERE id = old.id;
     DELETE FROM CyclingActivity WHERE id = old.id;
     DELETE FROM RunningActivity WHERE id = old.id;
   END`,
];

/**
 * Two migrations create the table from this list. Columns that came later, such as `motivation`,
 * are added by migrations of their own and do not belong here.
 */
const cyclingActivity = `
  id varchar NOT NULL PRIMARY KEY
  activeDuration bigint
  appVersion varchar
  averagePower integer
  distance float
  duration integer
  excludeFromPRs INTEGER
  ftp integer
  groupWorkoutSessionId varchar
  hasPathCoordinates integer
  hasPowerData INTEGER
  imagesLastGenerated bigint
  isOutside integer
  kj float
  normalizedPower integer
  originalFtp integer
  os varchar
  outsideElevationGain float
  outsideSource INTEGER
  outsideSpeedAvg float
  outsideSpeedMax float
  outsideWorkoutName varchar
  postRideFtp INTEGER
  powerSource varchar
  recommendedFtp INTEGER
  stressEstimateType INTEGER
  stressEstimateValue float
  tss float
  useInTssScore INTEGER
  workoutId integer
`;

const cyclingMirror: Mirror = {
  table: 'CyclingActivity',
  sport: ActivityType.Cycling,
  columns: same(
    `activeDuration appVersion averagePower distance duration excludeFromPRs ftp groupWorkoutSessionId
     hasPathCoordinates hasPowerData imagesLastGenerated isOutside kj normalizedPower originalFtp os
     outsideElevationGain outsideSource outsideSpeedAvg outsideSpeedMax outsideWorkoutName postRideFtp powerSource
     recommendedFtp stressEstimateType stressEstimateValue tss useInTssScore workoutId`,
  ),
};

const commonColumns = {
  ...same('clientSupportLevel dateTime isDeleted isManualMatch isStable isSynchronized memberId notes updated'),
  type: 'activityType',
};

const commonMirror: Mirror = { table: 'Activity', columns: commonColumns };

const runningMirror: Mirror = {
  table: 'RunningActivity',
  sport: ActivityType.Running,
  columns: {
    ...same('duration normalizedPower stressEstimateType stressEstimateValue useInTssScore'),
    excludeFromPersonalRecords: 'excludeFromPRs',
  },
};

/**
 * The copy brings in the rides that are older than the tables. Without it they would be missing
 * from Activity, and an update to one of them would find no row to change.
 */
export const ActivityTablesMigration = schemaMigration('ActivityTablesMigration', 1659461127564, [
  recreateTable(
    'Activity',
    `id varchar NOT NULL PRIMARY KEY
     clientSupportLevel integer
     dateTime bigint
     isDeleted integer
     isManualMatch integer
     isStable integer
     isSynchronized integer
     memberId integer
     notes varchar
     type INTEGER NOT NULL DEFAULT 1
     updated bigint`,
  ),
  recreateTable('CyclingActivity', cyclingActivity),
  recreateTable(
    'RunningActivity',
    `id varchar NOT NULL PRIMARY KEY
     duration integer
     excludeFromPersonalRecords INTEGER
     normalizedPower integer
     stressEstimateType INTEGER
     stressEstimateValue float
     useInTssScore INTEGER`,
  ),
  [commonMirror, cyclingMirror, runningMirror].map(copyRides),
  [commonMirror, cyclingMirror, runningMirror].map(redefineTriggersInTurn),
  deleteTrigger,
]);

const commonMirrorWithSource: Mirror = {
  table: 'Activity',
  columns: {
    ...commonColumns,
    externalName: 'outsideWorkoutName',
    externalSource: 'outsideSource',
    isExternal: 'isOutside',
    weight: 'weightKg',
  },
};

/**
 * `columns` replaces the whole object that `...runningMirror` brings along, so the old columns are
 * spread in again. Other new columns of the table, such as `averageSpeed` and `maxPower`, have no
 * source here and stay NULL for a ride.
 */
const runningMirrorWithStatistics: Mirror = {
  ...runningMirror,
  columns: {
    ...runningMirror.columns,
    ...same('activeDuration averagePower distance kj powerSource'),
    elevationGain: 'outsideElevationGain',
  },
};

/**
 * The tables are filled from the rides again, so a row without a ride behind it is not carried
 * over. Only the running triggers get their last definition here; those for Activity and cycling
 * are defined once more further down.
 */
export const AddRunColumns = schemaMigration('AddRunColumns', 1663076508204, [
  recreateTable(
    'Activity',
    `id varchar NOT NULL PRIMARY KEY
     clientSupportLevel integer
     dateTime bigint
     externalName varchar
     externalSource integer
     isDeleted integer
     isExternal integer
     isManualMatch integer
     isStable integer
     isSynchronized integer
     memberId integer
     notes varchar
     type INTEGER NOT NULL DEFAULT 1
     updated bigint
     weight float`,
  ),
  recreateTable('CyclingActivity', cyclingActivity),
  recreateTable(
    'RunningActivity',
    `id varchar NOT NULL PRIMARY KEY
     activeDuration integer
     averagePower integer
     averageSpeed float
     distance float
     duration integer
     effectivePowerTicks integer
     elevationGain float
     excludeFromRankings integer
     excludeFromPersonalRecords INTEGER
     kj float
     maxPower integer
     maxSpeed float
     normalizedPower integer
     powerSource varchar
     startLocation varchar
     stressEstimateType INTEGER
     stressEstimateValue float
     useInTssScore INTEGER`,
  ),
  [commonMirrorWithSource, cyclingMirror, runningMirrorWithStatistics].map(copyRides),
  [commonMirrorWithSource, cyclingMirror].map(redefineTriggersInTurn),
  redefineTriggers(runningMirrorWithStatistics),
  deleteTrigger,
]);

/**
 * The Migration table knows a migration by the name in quotes, which differs from the constant's
 * here. No mirror of Activity contains this column, so the triggers leave it alone.
 */
export const AddActivityImagesLastGeneratedColumn = schemaMigration(
  'ActivityImagesLastGeneratedColumn',
  1668449051069,
  addColumns('Activity', 'imagesLastGenerated BIGINT'),
);

// Rows whose `updated` lies before the web service's are fetched again, with the new flag.
export const CyclingActivityAdd_ExcludeFromProgressionHistory = schemaMigration(
  'CyclingActivityAdd_ExcludeFromProgressionHistory',
  1679966630203,
  [
    addColumns('CyclingActivity', 'excludeFromProgressionHistory INTEGER'),
    addColumns('WorkoutRecord', 'excludeFromProgressionHistory INTEGER'),
    `UPDATE Activity SET updated = updated - 60000 WHERE type = ${ActivityType.Cycling}`,
    'UPDATE WorkoutRecord SET updated = updated - 60000',
  ],
);

/**
 * Both columns must exist before the triggers are redefined, since requireColumns selects them and
 * fails otherwise. The mirror is extended in a copy, so that earlier migrations do not name a
 * column that is not there yet.
 */
export const WorkoutRecord_Add_Motivation = schemaMigration('WorkoutRecord_Add_Motivation', 1685028655033, [
  addColumns('CyclingActivity', 'motivation tinyint'),
  addColumns('WorkoutRecord', 'motivation tinyint'),
  redefineTriggers({ ...cyclingMirror, columns: { ...cyclingMirror.columns, motivation: 'motivation' } }),
]);

export const WorkoutRecord_Add_ExcludeFromKestrel = schemaMigration(
  'WorkoutRecord_Add_ExcludeFromKestrel',
  1705361474020,
  [
    addColumns('CyclingActivity', 'excludeFromKestrel INTEGER'),
    addColumns('WorkoutRecord', 'excludeFromKestrel INTEGER'),
  ],
);

export const AddActivityMetricTable = schemaMigration(
  'AddActivityMetricTable',
  1707242643870,
  createTable(
    'ActivityMetric',
    `id BIGINT NOT NULL PRIMARY KEY
     activityId VARCHAR NOT NULL
     type SMALLINT NOT NULL
     value DECIMAL(19,4) NOT NULL
     parameters VARCHAR
     updated BIGINT`,
  ),
);

/**
 * Activity.duration is NOT NULL, so copying a NULL would make the update fail. A duration of 3600
 * is copied, while a NULL leaves the default of 0.
 */
const durationFrom = (table: string) =>
  `UPDATE Activity SET duration = ${table}.duration FROM ${table}
   WHERE ${table}.id = Activity.id AND ${table}.duration IS NOT NULL`;

/**
 * SQLite adds a NOT NULL column only with a default. An activity without a row in either sport
 * table keeps that 0.
 */
export const AddActivityDuration = schemaMigration('AddActivityDuration', 1707258489473, [
  addColumns('Activity', 'duration INTEGER NOT NULL DEFAULT 0'),
  durationFrom('CyclingActivity'),
  durationFrom('RunningActivity'),
]);

// A ride no longer sets the columns that only outside activities fill.
export const WorkoutRecord_Duration_Sync_Trigger = schemaMigration(
  'WorkoutRecord_Duration_Sync_Trigger',
  1712259136681,
  redefineTriggers({ table: 'Activity', columns: { ...commonColumns, duration: 'duration' } }),
);
