/*
 * Defines the migrations for what is stored about a member's devices, with a separate table for
 * each kind of setting, and for the Trainer table. The device tables refer to their owner and
 * device by `memberId` and `deviceId`, but no constraint makes that pair unique. Some migrations
 * build on others here: they add columns to a table, rebuild it with other types or defaults while
 * keeping its rows, or correct the values in it.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, dropTable, rebuildTable, recreateTable } from './steps';

/**
 * The general settings tables give way to one table per concern. No step copies rows from the
 * dropped tables into the new ones, whose settings start from their defaults.
 */
export const DeviceSettings_Migration_0001 = schemaMigration('DeviceSettings_Migration_0001', 1550071848558, [
  ['Device', 'ZezidoSettings', 'Calibration', 'TrainerSettings'].map(dropTable),
  recreateTable(
    'DeviceZezidoSettings',
    `id integer NOT NULL PRIMARY KEY
     memberId integer NOT NULL
     deviceId varchar NOT NULL
     hasProFlywheel integer NOT NULL DEFAULT 0`,
  ),
  recreateTable(
    'DevicePairing',
    `id integer NOT NULL PRIMARY KEY
     memberId integer NOT NULL
     deviceId varchar NOT NULL
     autoconnect integer NOT NULL DEFAULT 0`,
  ),
  recreateTable(
    'DeviceWattlink',
    `id integer NOT NULL PRIMARY KEY
     memberId integer NOT NULL
     deviceId varchar NOT NULL
     wattlinkMode integer NOT NULL DEFAULT 1
     wattlinkManualOffset integer NOT NULL DEFAULT 0`,
  ),
]);

export const DeviceUseCadenceOnly_Migration = schemaMigration(
  'DeviceUseCadenceOnly_Migration',
  1551729712571,
  recreateTable(
    'DeviceUseCadenceOnly',
    `id integer NOT NULL PRIMARY KEY
     deviceId varchar NOT NULL
     memberId integer NOT NULL
     useCadenceOnly integer NOT NULL DEFAULT 0`,
  ),
);

export const DeviceUseHeartRateOnly_Migration = schemaMigration(
  'DeviceUseHeartRateOnly_Migration',
  1551729712571,
  recreateTable(
    'DeviceUseHeartRateOnly',
    `id integer NOT NULL PRIMARY KEY
     deviceId varchar NOT NULL
     memberId integer NOT NULL
     useHeartRateOnly integer NOT NULL DEFAULT 0`,
  ),
);

// SQLite keeps a "string" that looks like a number as a number; the names become text in a later migration.
export const DeviceName_Migration = schemaMigration('DeviceName_Migration', 1552590037531, [
  dropTable('DeviceCustomName'),
  recreateTable(
    'DeviceName',
    `id integer NOT NULL PRIMARY KEY
     memberId integer NOT NULL
     deviceId varchar NOT NULL
     name string NOT NULL
     userSpecifiedName string
     deviceName string NOT NULL
     deviceNamePriority integer NOT NULL DEFAULT 0`,
  ),
]);

/**
 * The three settings may be NULL, so a row can hold one of them and leave the others unset, which
 * a default of 0 could not tell apart from a real 0.
 */
export const DeviceTrainerModeNullability_Migration = schemaMigration(
  'DeviceTrainerModeNullability_Migration',
  1553611181945,
  recreateTable(
    'DeviceTrainerMode',
    `id integer NOT NULL PRIMARY KEY
     memberId integer NOT NULL
     deviceId varchar NOT NULL
     trainerMode integer DEFAULT NULL
     resistanceScale float DEFAULT NULL
     standardLevel integer DEFAULT NULL`,
  ),
);

/**
 * The status and the time are required, but the measured values may be NULL, so a calibration can
 * be stored without them.
 */
export const DeviceCalibration_Migration = schemaMigration(
  'DeviceCalibration_Migration',
  1553688859222,
  recreateTable(
    'DeviceCalibration',
    `id integer NOT NULL PRIMARY KEY
     deviceId varchar NOT NULL
     memberId integer NOT NULL
     autoZeroStatus integer NOT NULL
     offset real
     temperature real
     durationInSeconds real
     createdTime integer NOT NULL`,
  ),
);

/**
 * The column allows NULL and has no default, so pairings from before have no time of last
 * connection.
 */
export const DeviceSettings_Migration_0002 = schemaMigration(
  'DeviceSettings_Migration_0002',
  1558362349770,
  addColumns('DevicePairing', 'lastConnected integer'),
);

/**
 * Under the type `string` SQLite had turned a name such as '0042' into the number 42. As TEXT it
 * becomes '42': new names are kept as written, but the lost zeros do not come back.
 */
export const RecreateDeviceNameWithCorrectColumnTypes_Migration = schemaMigration(
  'RecreateDeviceNameWithCorrectColumnTypes_Migration',
  1558639020416,
  rebuildTable(
    'DeviceName',
    `id INTEGER NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     deviceId TEXT NOT NULL
     name TEXT NOT NULL
     userSpecifiedName TEXT
     deviceName TEXT NOT NULL
     deviceNamePriority INTEGER NOT NULL DEFAULT 0`,
  ),
);

/**
 * The default is required for a NOT NULL column that is added to an existing table, and it gives
 * the rows already there 0.5.
 */
export const AddResponsivenessToWattlinkTable = schemaMigration(
  'AddResponsivenessToWattlinkTable',
  1593548740889,
  addColumns('DeviceWattlink', 'wattlinkAutoV2Responsiveness REAL NOT NULL DEFAULT 0.5'),
);

// The second generation of power matching (3) takes the place of the first (1).
export const RecreateDeviceWattlinkWithNewDefaults = schemaMigration(
  'RecreateDeviceWattlinkWithNewDefaults',
  1600098948645,
  [
    rebuildTable(
      'DeviceWattlink',
      `id integer NOT NULL PRIMARY KEY
       memberId integer
       deviceId varchar
       wattlinkMode integer DEFAULT 3
       wattlinkManualOffset integer
       wattlinkAutoV2Responsiveness REAL NOT NULL DEFAULT 0.5`,
    ),
    'UPDATE DeviceWattlink SET wattlinkMode = 3 WHERE wattlinkMode = 1',
  ],
);

/**
 * Keeps the row with the highest id for each member and device: of the ids 3 and 7 for the same
 * pair, 7 stays. Running it again deletes nothing more.
 */
export const CleanupDeviceTrainerMode = schemaMigration(
  'CleanupDeviceTrainerMode',
  1637603517001,
  'DELETE FROM DeviceTrainerMode WHERE id NOT IN (SELECT max(id) FROM DeviceTrainerMode GROUP BY memberId, deviceId)',
);

/**
 * `from` fills each correctly spelled column from its misspelled predecessor, and `drops` names
 * the old columns that are meant to go. `id` becomes the primary key, so duplicates have to be
 * left out: if rowids 4 and 9 both have id 12, only rowid 4 is kept. The index is created after
 * the rebuild, because SQLite removes a table's indexes together with the table.
 */
export const Trainers_Spelling = schemaMigration('Trainers_Spelling', 1605613386784, [
  rebuildTable(
    'Trainer',
    `id integer NOT NULL PRIMARY KEY
     type integer
     parentId integer
     name varchar
     coefficientA float
     coefficientB float
     coefficientC float
     coefficientD float
     description varchar
     updated bigint
     sortOrder float`,
    {
      from: {
        coefficientA: 'coefficentA',
        coefficientB: 'coefficentB',
        coefficientC: 'coefficentC',
        coefficientD: 'coefficentD',
      },
      drops: ['coefficentA', 'coefficentB', 'coefficentC', 'coefficentD'],
      rows: 'WHERE rowid IN (SELECT min(rowid) FROM Trainer GROUP BY id)',
    },
  ),
  'CREATE INDEX idx_Trainer_ParentIdName ON Trainer (parentId ASC, name ASC)',
]);
