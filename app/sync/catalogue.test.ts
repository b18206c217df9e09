/*
 * Runs whole synchronisations against the test service and checks what is left on the device and
 * what was requested. One test ages the catalogue of one of two installations by SQL, synchronises
 * both and compares them table by table, so the untouched device supplies the expected rows. The
 * other watches the requests of a single new installation.
 */
import { WorkoutsDir } from '@app/data/repositories/WorkoutRepository';
import { fixedTables } from '@service/catalogue/fixedTables';
import { serviceForEachTest } from '@testing/service';
import { rowsOf, signedInDevice, syncFully } from '@testing/synchronisation';
import { expect, it } from 'vitest';

const { current } = serviceForEachTest();
const install = () => signedInDevice(current.service.apiAddress);

const CATALOGUE = [
  'SELECT id, name, rungmark, outsideEquivalentId, updated FROM Workout ORDER BY id',
  'SELECT id, workoutId, progressionId, value FROM Ridegrade ORDER BY id',
  'SELECT workoutId FROM MemberWorkout ORDER BY workoutId',
];

/** One column of each short table. */
const SHORT_TABLES = {
  AnnotationColor: 'darkHex',
  AnnotationType: 'name',
  DeviceDetail: 'name',
  DynamicContent: 'content',
  Gender: 'name',
  PlanCategory: 'description',
  Progression: 'text',
  SurveyOption: 'text',
  Trainer: 'name',
  WorkoutProfile: 'name',
};

it('the catalogue reaches a device that has an earlier one: new rows, changed ones and the levels of workouts', async () => {
  const [fresh, old] = [await install(), await install()];
  // In the unit of the `updated` columns, ten million to the second: 365 × 86,400 × 10,000,000 =
  // 315,360,000,000,000, which a number still holds exactly.
  const aYear = 365 * 86_400 * 10_000_000;
  for (const change of [
    `UPDATE Workout SET updated = updated - ${aYear}, outsideEquivalentId = NULL`,
    'DELETE FROM Workout WHERE type = 810',
    // The ids of the levels change with the catalogue, so those of an earlier one belong to other workouts.
    `UPDATE Ridegrade SET updated = updated - ${aYear}, workoutId = (SELECT min(id) FROM Workout)`,
    ...Object.entries(SHORT_TABLES).flatMap(([table, column]) => [
      `DELETE FROM ${table} WHERE id = (SELECT max(id) FROM ${table})`,
      `UPDATE ${table} SET updated = updated - ${aYear}, ${column} = 'Earlier'`,
    ]),
  ])
    await old.disk.database.executeSql(change);

  expect([await syncFully(fresh), await syncFully(old)]).toEqual([[], []]);
  // The fixed order keeps a different insertion order from counting as a difference.
  for (const sql of [...CATALOGUE, ...Object.keys(SHORT_TABLES).map((table) => `SELECT * FROM ${table} ORDER BY id`)])
    expect(await rowsOf(old, sql), sql).toEqual(await rowsOf(fresh, sql));

  expect(await rowsOf(old, 'SELECT name FROM Workout WHERE id IN (20923, 21014, 22111)')).toHaveLength(3);
  const ridden = await rowsOf(old, 'SELECT id FROM Workout WHERE type <> 810');
  const files = (await old.disk.files.getFiles(WorkoutsDir)).map((path) => path.split('/').at(-1));
  // Lists the ids whose file is absent, such as 20923 without `20923.txt`, so a failure names
  // them.
  expect(ridden.filter(({ id }) => !files.includes(`${Number(id)}.txt`))).toEqual([]);
}, 120_000);

it('a new installation fetches no row that it came with', async () => {
  const device = await install();
  const fetched = new Set<string>();
  // Has to be in place before the synchronisation starts. `v2/plans?ids=…` is kept as `v2/plans`.
  device.client.addRequestSniffer(({ url = '' }) => void (url.includes('?ids=') && fetched.add(url.split('?')[0]!)));
  await syncFully(device);
  // Proves that the sniffer sees requests; with an empty set the next expectation would pass for
  // nothing.
  expect(fetched).toContain('v2/plans');
  expect(
    [...Object.keys(fixedTables), 'v1/surveyoptions', 'v2/ridegrades'].filter((path) => fetched.has(path)),
  ).toEqual([]);
}, 120_000);
