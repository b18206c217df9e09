import type { SqlRow } from '../connection/IDbConnection';
import { type MigrationRun, schemaMigration } from './schemaMigration';
import { addColumns, report } from './steps';
import { workoutIndexes } from './workouts';

const pageSize = 250;

/** Notes on each workout which lengths of interval it holds, so that the library can filter by them. */
export const WorkoutTable_Intervals_Migration = schemaMigration('WorkoutTableRework', 1589213245148, [
  report('Migrating data'),
  report('Altering Table'),
  addColumns(
    'Workout',
    'hasBurstInterval INTEGER',
    'hasShortInterval INTEGER',
    'hasMediumInterval INTEGER',
    'hasLongInterval INTEGER',
  ),
  report('Getting old data'),
  updateWorkoutData,
  report('Creating new creating indexes'),
  workoutIndexes,
]);

async function updateWorkoutData({ database, progress }: MigrationRun): Promise<void> {
  const count = Number((await database.readStatement('SELECT count(id) AS count FROM Workout')).item(0)!.count);
  for (let offset = 0; offset < count; offset += pageSize) {
    const page = await database.readStatement('SELECT id, intervals FROM Workout ORDER BY id LIMIT ? OFFSET ?', [
      pageSize,
      offset,
    ]);
    progress(`Migrating: ${(((offset + 1) / count) * 100).toFixed(2)}%`);
    for (const values of flagsOfPage([...page])) {
      await database.executeStatement(
        `UPDATE Workout
         SET hasBurstInterval = ?, hasShortInterval = ?, hasMediumInterval = ?, hasLongInterval = ? WHERE id = ?`,
        values,
      );
    }
  }
}

/** A page with intervals that cannot be read keeps its flags empty and does not hold up the others. */
function flagsOfPage(workouts: SqlRow[]) {
  try {
    return workouts.map(({ id, intervals }) => [...intervalFlags(JSON.parse(String(intervals ?? '[]'))), id!]);
  } catch (failure) {
    console.debug(`migrating data: migrateWorkoutData - ${String(failure)}`);
    return [];
  }
}

/** In seconds, both ends included: burst, short, medium, long. */
const lengths = [
  [0, 30],
  [30, 300],
  [300, 600],
  [600, Infinity],
] as const;

/** Each interval sets the first flag that fits it and is not set yet. Frozen here, so that old databases stay alike. */
function intervalFlags(intervals: readonly { start: number; end: number }[]): number[] {
  const flags = lengths.map(() => 0);
  for (const { start, end } of intervals) {
    const length = end - start;
    const first = lengths.findIndex(([from, to], index) => !flags[index] && from <= length && length <= to);
    if (first >= 0) flags[first] = 1;
  }
  return flags;
}
