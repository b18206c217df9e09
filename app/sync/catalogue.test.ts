import { WorkoutsDir } from '@app/data/repositories/WorkoutRepository';
import { serviceForEachTest } from '@testing/service';
import { rowsOf, signedInDevice, syncFully } from '@testing/synchronisation';
import { expect, it } from 'vitest';

const { current } = serviceForEachTest();

const CATALOGUE = [
  'SELECT id, name, rungmark, outsideEquivalentId, updated FROM Workout ORDER BY id',
  'SELECT id, workoutId, progressionId, value FROM Ridegrade ORDER BY id',
  'SELECT workoutId FROM MemberWorkout ORDER BY workoutId',
];

it('the catalogue reaches a device that has an earlier one: new workouts, changed ones and their levels', async () => {
  const install = () => signedInDevice(current.service.apiAddress);
  const [fresh, old] = [await install(), await install()];
  const aYear = 365 * 86_400 * 10_000_000;
  for (const change of [
    `UPDATE Workout SET updated = updated - ${aYear}, outsideEquivalentId = NULL`,
    'DELETE FROM Workout WHERE type = 810',
    // The ids of the levels change with the catalogue, so those of an earlier one belong to other workouts.
    `UPDATE Ridegrade SET updated = updated - ${aYear}, workoutId = (SELECT min(id) FROM Workout)`,
  ])
    await old.disk.database.executeSql(change);

  expect([await syncFully(fresh), await syncFully(old)]).toEqual([[], []]);
  for (const sql of CATALOGUE) expect(await rowsOf(old, sql)).toEqual(await rowsOf(fresh, sql));

  expect(await rowsOf(old, 'SELECT name FROM Workout WHERE id IN (20923, 21014, 22111)')).toHaveLength(3);
  const ridden = await rowsOf(old, 'SELECT id FROM Workout WHERE type <> 810');
  const files = (await old.disk.files.getFiles(WorkoutsDir)).map((path) => path.split('/').at(-1));
  expect(ridden.filter(({ id }) => !files.includes(`${Number(id)}.txt`))).toEqual([]);
}, 120_000);
