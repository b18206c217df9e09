/*
 * Checks that migrations which rebuild or alter a table keep its rows. A list of cases drives one
 * shared test: rows go in before the named migration, and the table is read back after it.
 * Favourites have a test of their own, since they move from one table to another.
 */
import { databaseAfter, insert, member, rowsOf } from '@testing/databases';
import { expect, test } from 'vitest';
import type { SqlRow, SqlValue } from '../connection/IDbConnection';

type Row = Record<string, SqlValue>;

const device = { memberId: 1, deviceId: 'a', deviceName: 'x' };
/**
 * The row goes in just before the named migration, so only that one's 60000 ticks come off, not
 * those of the earlier shift.
 */
const level = { id: 83, memberId: 1, rungmark: 2.5, updated: 638_460_576_000_000_000n };
const plannedRide = { id: 'p', date: 638_460_576_000_000_000n, updated: 638_460_576_000_000_000n };
/**
 * Three rows share these values and differ in mode. Modes 0 and 2 stay, 1 becomes 3, and the
 * manual offset of 7 has to survive.
 */
const wattlink = { memberId: 1, deviceId: 'a', wattlinkManualOffset: 7 };
/**
 * Kind and Description are spelled as in the old table; the migration makes them lower case and
 * must carry 3 and 'd' along.
 */
const option = { id: 1, text: 'Too hard', type: 2, Kind: 3, Description: 'd', created: 5, updated: 6 };

// Each row: the migration, the table, the rows that it finds, and what of them is read afterwards.
const cases: [migration: string, table: string, before: Row[], after: SqlRow[]][] = [
  [
    'RecreateDeviceNameWithCorrectColumnTypes_Migration',
    'DeviceName',
    [{ ...device, id: 1, name: 42 }],
    [{ id: 1, name: '42', deviceNamePriority: 0 }],
  ],
  [
    'RecreateDeviceWattlinkWithNewDefaults',
    'DeviceWattlink',
    [0, 1, 2].map((wattlinkMode) => ({ ...wattlink, id: wattlinkMode + 1, wattlinkMode })),
    [0, 3, 2].map((wattlinkMode) => ({ ...wattlink, wattlinkMode, wattlinkAutoV2Responsiveness: 0.5 })),
  ],
  [
    'Trainers_Spelling',
    'Trainer',
    [
      { id: 7, name: 'first', coefficentA: 1.5, coefficentD: 4.5 },
      { id: 7, name: 'second', coefficentA: 2 },
    ],
    [{ id: 7, name: 'first', coefficientA: 1.5, coefficientB: null, coefficientD: 4.5 }],
  ],
  [
    'CleanupDeviceTrainerMode',
    'DeviceTrainerMode',
    [4, 9, 7].map((id) => ({ id, memberId: 1, deviceId: 'a' })).concat({ id: 1, memberId: 2, deviceId: 'a' }),
    [{ id: 1 }, { id: 9 }],
  ],
  [
    'GenderId_Add_Column_To_Member_Table',
    'Member',
    [{ ...member, id: 1, updated: 638_000_000_000_001_000n, referralCount: 3 }],
    [{ ...member, updated: 638_000_000_000_000_000n, referralCount: 3, genderId: null }],
  ],
  [
    'Annotation_Add_Type_And_Color_Id',
    'Annotation',
    [{ id: 'n', memberId: 1, updated: 638_000_000_000_001_000n, title: 't' }],
    [{ id: 'n', updated: 638_000_000_000_000_000n, title: 't', typeId: 1, colorId: 1 }],
  ],
  [
    'SurveyColumnsRename',
    'SurveyOption',
    [option],
    [{ id: 1, text: 'Too hard', type: 2, kind: 3, description: 'd', created: 5, updated: 6 }],
  ],
  [
    'DropWorkoutZoneColumns',
    'Workout',
    [{ id: 5, memberId: 1, workoutAlternateDescription: 'other', rungmark: 2.5, isTempo: 1, updated: 6 }],
    [{ id: 5, alternateDescription: 'other', rungmark: 2.5, updated: 6 }],
  ],
  [
    'CyclingRungmark_Add_PlannedActivityId',
    'CyclingRungmark',
    [level],
    [{ ...level, updated: 638_460_575_999_940_000n, plannedActivityId: null }],
  ],
  [
    'PlannedActivity_Add_OpenType',
    'PlannedActivity',
    [plannedRide],
    [{ ...plannedRide, updated: 638_460_575_999_999_000n, openType: 0 }],
  ],
];

// Some cases expect fewer rows than they insert. Of the trainer modes 4, 9 and 7 for one member
// and device, only 9, the highest, remains, while the row of member 2 is kept. Of two trainers
// with id 7, the first stays.
test.each(cases)('%s keeps the rows of %s', async (migration, table, before, after) => {
  const connection = await databaseAfter(migration, (database) => insert(database, table, ...before));
  // Sorting by id fixes the order, so the expected rows of a case have to be listed by ascending
  // id.
  const rows = await rowsOf(connection, `SELECT * FROM ${table} ORDER BY id`);
  expect(rows).toHaveLength(after.length);
  // Columns that a case leaves out are not compared, so it names only those that matter to it.
  expect(rows).toMatchObject(after);
});

test('a favourite moves out of the library into a table that synchronisation keeps', async () => {
  // The mark can be 1, 0 or NULL. Only the 1 earns a row in the new table.
  const connection = await databaseAfter('AddWorkoutFavoriteTable', (database) =>
    insert(
      database,
      'MemberWorkout',
      { id: 1, memberId: 1, workoutId: 10, isFavorite: 1 },
      { id: 2, memberId: 1, workoutId: 11, isFavorite: 0 },
      { id: 3, memberId: 1, workoutId: 12, isFavorite: null },
    ),
  );
  // An exact comparison, so the defaults count too: isSynchronized is 0 and `updated` is NULL, as
  // the migration sets neither.
  expect(await rowsOf(connection, 'SELECT * FROM WorkoutFavorite')).toEqual([
    { workoutId: 10, memberId: 1, isFavorite: 1, isSynchronized: 0, updated: null },
  ]);
  // The library row itself stays; the missing isFavorite shows that the column is gone.
  expect(await rowsOf(connection, 'SELECT * FROM MemberWorkout WHERE id = 1')).toEqual([
    { id: 1, memberId: 1, workoutId: 10 },
  ]);
});
