/*
 * Checks the catalogue as devices receive it, through requests to a service that is set up for
 * each test. The first test builds the packaged SQLite file and compares its rows and dates with
 * what the service lists. The others check links between tables: workouts with their files,
 * devices with their help texts, annotation types with their default colours. The last one ties
 * the catalogue's content to its date by a hash.
 */
import { millisecondsFromTicks } from '@app/core/dates/ticks';
import { SensorType } from '@app/core/enumerations';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import { serviceForEachTest } from '@testing/service';
import Database from 'libsql';
import { createHash } from 'node:crypto';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { planCatalogue } from '../../assets/plans/catalogue';
import { buildPackagedData } from '../../packaging/buildPackagedData';
import { fixedTables } from './fixedTables';
import { surveyOptions } from './surveyOptions';
import { PACKAGED, workoutCatalogue } from './workouts';

const { call, read, current } = serviceForEachTest();

/**
 * A path without ids answers with stubs, so the full rows take a second request that names every
 * id from the first.
 */
async function readAll(path: string) {
  const stubs: { id: number }[] = await read(path);
  return read(`${path}?ids=${stubs.map(({ id }) => id).join()}`);
}

it('has all that an installation starts with, so that a first synchronisation pulls none of it again', async () => {
  const file = join(current.folder, 'seed.sqlite');
  await writeFile(file, (await buildPackagedData())['www/container.sqlite']!);
  // Integers now arrive as bigint. That is why ids go through Number below, and why the type of a
  // stamp tells ticks from text.
  const seed = new Database(file).defaultSafeIntegers();
  const select = (sql: string) =>
    seed
      .prepare(sql)
      .raw()
      .all()
      .map((row) => Object.values(row!));
  // Dates come as text or as ticks, and both become whole seconds so that fractions cannot make
  // them differ. The pattern adds a Z only where none stands, because a date and time without a
  // zone would be parsed as local time.
  const toSecond = (stamp: string | bigint) =>
    Math.floor(
      (typeof stamp === 'string' ? Date.parse(stamp.replace(/Z?$/, 'Z')) : millisecondsFromTicks(stamp)) / 1000,
    );

  const tables = {
    'v4/workouts': 'Workout',
    'v2/ridegrades': 'Ridegrade',
    'v1/progressions': 'Progression',
    'v1/workoutprofiles': 'WorkoutProfile',
  };
  for (const [path, table] of Object.entries(tables)) {
    const stubs: { id: number; updated: string }[] = await read(path);
    const served = new Map(stubs.map(({ id, updated }) => [id, toSecond(updated)]));
    const installed = select(`SELECT id, updated FROM ${table}`).map(([id, updated]) => [
      Number(id),
      toSecond(updated),
    ]);
    // An installed id that the service does not list gets undefined as its date here, and so
    // fails.
    expect(installed).toEqual(installed.map(([id]) => [id, served.get(id!)]));
  }
  const grades = select('SELECT id, workoutId, value FROM Ridegrade').map((values) => values.map(Number));
  const ids = grades.map(([id]) => id);
  // Arrays must match in length and order, so the service has to answer in the order of the ids
  // asked for.
  expect(await read(`v2/ridegrades?ids=${ids.join()}`)).toMatchObject(
    grades.map(([id, workoutId, value]) => ({ id, workoutId, value })),
  );
  // A row that the service did not list would be deleted.
  for (const [path, table] of Object.entries({
    'v1/trainers': 'Trainer',
    'v1/devicedetails': 'DeviceDetail',
    'v1/antmanufacturers': 'AntManufacturer',
  })) {
    const seeded = select(`SELECT id, name FROM ${table}`).map(([id, name]) =>
      expect.objectContaining({ id: Number(id), name }),
    );
    // The service may list more rows than the seed holds, but each seeded id must be there under
    // the same name.
    expect(await readAll(path)).toEqual(expect.arrayContaining(seeded));
  }
}, 60_000);

it('serves workouts with their files, outside versions too', async () => {
  const { body } = await call('GET', 'v4/workouts?ids=20602,20951');
  expect(body).toMatchObject([
    { MemberId: 1, OutsideEquivalentId: 20951 },
    { Type: 810, Duration: '01:00:00' },
  ]);
  // The last point of the file must lie at 3600 seconds, which is the one hour that the row gives
  // as its duration.
  expect(parseWorkoutFile(body[1].Data.split('\r\n')).sparsePoints.at(-1)!.seconds).toBe(3600);
}, 20_000);

it('has help for every device, and a general row for every type of sensor', async () => {
  const texts = new Set((await read('v1/dynamiccontent')).map(({ id }: { id: number }) => id));
  const devices: Record<string, number>[] = await readAll('v1/devicedetails');
  // The five numbers are the general pairing texts of `Help`. As they are written out, renumbering
  // that enum fails here.
  const needed = [
    6,
    8,
    98,
    259,
    263,
    ...devices.flatMap(({ pairingHelpId, bestPracticesId }) => [pairingHelpId, bestPracticesId]),
  ];
  expect(needed.filter((id) => !texts.has(id))).toEqual([]);
  // General rows are those with neither ANT nor Bluetooth support, which is what `device` makes of
  // a row without an identity.
  const general = devices.filter(({ supportsAnt, supportsBluetooth }) => !supportsAnt && !supportsBluetooth);
  // There must be exactly one general row for each type, in the enum's order. Names among the
  // enum's values turn into NaN, which is not above 0, and drop out.
  expect(general.map(({ sensorType }) => sensorType)).toEqual(
    Object.values(SensorType).filter((type) => Number(type) > 0),
  );
});

it('gives each type of annotation the colour that devices take as its default', async () => {
  expect(await read('v1/annotationcolors?ids=1,9,17,25,33')).toMatchObject(
    [1, 2, 3, 4, 5].map((annotationTypeId) => ({ annotationTypeId })),
  );
});

it('has a new date after every change, or devices would keep what they have', () => {
  const tables = [workoutCatalogue().workouts, surveyOptions, ...Object.values(fixedTables)].map((table) =>
    table.all(),
  );
  // Returning undefined leaves a key out of the JSON, so the hash changes with the content but not
  // with the dates alone.
  const withoutDates = (key: string, value: unknown) => (['created', 'updated'].includes(key) ? undefined : value);
  const content = JSON.stringify([tables, planCatalogue.plans], withoutDates);
  // If this fails, advance `CATALOGUE_UPDATED`, and write both values here.
  expect([PACKAGED, createHash('md5').update(content).digest('hex')]).toEqual([
    '2026-12-29T14:00:00.000Z',
    'c0bc0bd9aee42c53af9c1412737191ab',
  ]);
});
