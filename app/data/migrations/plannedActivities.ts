/*
 * Extends PlannedActivity with columns and adds indexes on memberId to four tables. The last three
 * migrations share one pattern: add a column, then set `updated` back so that synchronisation
 * delivers its value.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns } from './steps';

export const PlannedActivity_Add_Discipline_CustomPlanId = schemaMigration(
  'PlannedActivity_Add_Discipline_CustomPlanId',
  1575315667000,
  [
    addColumns('PlannedActivity', 'discipline integer', 'customPlanId varchar'),
    addColumns('Annotation', 'data varchar'),
  ],
);

/**
 * There is no IF NOT EXISTS here, so an index that already has one of these names makes the
 * migration fail.
 */
export const MemberIdIndexes = schemaMigration('MemberIdIndexes', 1580932431101, [
  'CREATE INDEX idx_PlannedActivity_MemberId ON PlannedActivity (memberId ASC)',
  'CREATE INDEX idx_WorkoutRecord_MemberId ON WorkoutRecord (memberId ASC)',
  'CREATE INDEX idx_Workout_MemberId ON Workout (memberId ASC)',
  'CREATE INDEX idx_Annotation_MemberId ON Annotation (memberId ASC)',
]);

export const PlannedActivity_Add_groupWorkoutRoomId = schemaMigration(
  'PlannedActivity_Add_groupWorkoutRoomId',
  1591746217077,
  addColumns('PlannedActivity', 'groupWorkoutRoomId varchar'),
);

// With an earlier `updated`, synchronisation fetches the row again, with the new columns. The condition compares ticks
// with milliseconds, so it is true for every row. It stays, because a released migration never changes.
const fetchAgain = 'UPDATE PlannedActivity SET updated = updated - 1000 WHERE date >= 1710460800000';

/**
 * The 0 is a placeholder until the row is fetched. The shift turns 638460576000000000 into
 * 638460575999999000.
 */
export const PlannedActivity_Add_OpenType = schemaMigration('PlannedActivity_Add_OpenType', 1711397154137, [
  addColumns('PlannedActivity', 'openType INTEGER NOT NULL DEFAULT 0'),
  fetchAgain,
]);

/**
 * Without a default, existing rows hold NULL until they are fetched.
 */
export const PlannedActivity_Add_OriginalDayOfWeek = schemaMigration(
  'PlannedActivity_Add_OriginalDayOfWeek',
  1714502491803,
  [addColumns('PlannedActivity', 'originalDayOfWeek INTEGER'), fetchAgain],
);

/**
 * A row that was not fetched after either of the two earlier shifts is now 3000 ticks lower.
 */
export const PlannedActivity_Add_IsRecoveryWeek = schemaMigration('PlannedActivity_Add_IsRecoveryWeek', 1715611622813, [
  addColumns('PlannedActivity', 'isRecoveryWeek INTEGER NOT NULL DEFAULT 0'),
  fetchAgain,
]);
