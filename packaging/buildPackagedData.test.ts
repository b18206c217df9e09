/*
 * Builds the packaged data once and checks that its parts agree: the rows of the database, the
 * workout files in the archive and the catalogue behind them. Most tests read a row through a
 * repository and compare it with the course parsed from the file of the same id. They only read,
 * so they can share one connection and one set of files.
 */
import { ProgressionId } from '@app/core/enumerations';
import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import { ridegradeTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { calculateKj } from '@app/domain/training-stress/estimates';
import { splitLines } from '@app/formats/textFields';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { strFromU8, unzipSync } from 'fflate';
import { beforeAll, expect, test } from 'vitest';
import { packageCatalogue } from '../assets/workouts/packagedCatalogue';
import { buildPackagedData } from './buildPackagedData';

let connection: MobileDbConnection;
let files: Record<string, Uint8Array>;
/**
 * Usable only inside tests, since the connection is opened in the hook below.
 */
const repositoryOf = <Row extends object>(table: ConstructorParameters<typeof AsyncRepository<Row>>[0]) =>
  new AsyncRepository<Row>(table, connection, new MobileEntityChangeManager(), () => null);
/**
 * The id names both the file and the course, and a missing file throws. The 250 must equal the one
 * given to the kilojoule estimate, or the two amounts of work could not be compared.
 */
const courseOf = (id: number) =>
  makeCourseFromWorkoutFile(parseWorkoutFile(splitLines(strFromU8(files[`Workouts/${id}.txt`]!))), id, 250);

beforeAll(async () => {
  const data = await buildPackagedData();
  connection = new MobileDbConnection(await openMemoryDatabase(data['www/container.sqlite']!));
  files = unzipSync(data['www/Workouts.zip']!);
});

test('devices and kinds of trainers are known before the first synchronisation', async () => {
  // Takes a table with its condition, and counts one result for each matching row.
  const count = async (rows: string) => (await connection.readStatement(`SELECT 1 FROM ${rows}`)).length;
  expect(await count(`AntManufacturer WHERE id = 9 AND name = 'Saris'`)).toBe(1);
  expect(await count(`DeviceDetail WHERE advertisingData = 'kickr' AND bestPracticesId IS NOT NULL`)).toBe(1);
  expect(await count('Trainer WHERE coefficientD > 0')).toBeGreaterThan(1);
});

test('every workout has its file, and the file is the course of its row', async () => {
  const workouts = await repositoryOf(workoutTable).all();
  // Equal counts rule out files without a workout, and the loop below fails for a workout without
  // a file.
  expect(Object.keys(files).length).toBe(workouts.length);
  for (const { id, name, coursePoints, duration, intervals } of workouts) {
    const course = courseOf(id);
    // The row keeps its course as text: points of 50 percent at second 0 and 75 at second 60 read
    // 0,50;60,75. The name tells which workout differs.
    expect(course.sparsePoints.map(({ seconds, ftpPercent }) => `${seconds},${ftpPercent}`).join(';'), name).toBe(
      coursePoints,
    );
    expect(course.lastTickToDisplay).toBe(duration.asSeconds());
    expect(intervals[0]).toEqual({ name: 'Workout', start: 0, end: duration.asSeconds() });
  }
});

test('the kilojoules that riders see are the work that they do', async () => {
  for (const id of [20103, 20514, 385142]) {
    const { averageFtpPercent, duration } = (await repositoryOf(workoutTable).find(id))!;
    const { targetPowerAtTickUnrounded } = courseOf(id);
    let joules = 0;
    // A tick lasts one second, so its watts are also its joules. At a steady 200 watts, 1800 ticks
    // give 360,000 joules, or 360 kilojoules.
    for (let tick = 0; tick < duration.asSeconds(); tick++) joules += targetPowerAtTickUnrounded(tick).rightWatts!;
    expect(Math.abs(calculateKj(averageFtpPercent, 250) - joules / 1000)).toBeLessThan(1);
  }
});

test('outside versions are linked, rated like their workouts, and last full half hours', () => {
  const workouts = packageCatalogue().map(({ row }) => row);
  const outside = workouts.filter(({ type }) => type === 810);
  // Without this, an empty list would pass the loop unchecked.
  expect(outside.length).toBeGreaterThan(5);
  for (const { id, rungmark, progressionId, duration } of outside) {
    // The link is kept on the inside workout. The list must hold exactly one match, so an outside
    // version with no partner fails, and so does one with two.
    const inside = workouts.filter(({ outsideEquivalentId }) => outsideEquivalentId === id);
    expect(inside).toMatchObject([{ rungmark, progressionId }]);
    // 90 minutes leave no remainder, while 75 would leave 15.
    expect(duration.asMinutes() % 30).toBe(0);
  }
});

test('every rated workout has one primary zone, that of its row', async () => {
  // A workout without a progression is unrated and needs no grade.
  const workouts = (await repositoryOf(workoutTable).all()).filter(({ progressionId }) => progressionId !== null);
  const grades = await repositoryOf(ridegradeTable).all({ filter: { isPrimary: true } });
  for (const { id, progressionId, rungmark } of workouts) {
    // A second primary grade fails here just as a missing one does, because the whole list is
    // compared.
    expect(grades.filter(({ workoutId }) => workoutId === id)).toMatchObject([{ progressionId, value: rungmark }]);
  }
  expect(new Set(workouts.map(({ progressionId }) => progressionId))).not.toContain(ProgressionId.Missing);
});

test('the texts of the ramp test and those of its cool-down are told apart', () => {
  const course = courseOf(385142);
  const offsets = course.workoutTexts.map(({ rampTestCooldownOffset }) => rampTestCooldownOffset);
  // Other texts have null here. The order counts too, as the offsets are compared in the order of
  // the texts.
  expect(offsets.filter((offset) => offset !== null)).toEqual([10, 120]);
  expect(course.workoutTextAtTick(305)).toContain('The test has begun');
});

test('the field tests measure their efforts and leave the trainer to the rider', () => {
  for (const [id, count] of [
    [1271, 2],
    [1270, 1],
  ] as const) {
    const { intervals, trainerModes } = courseOf(id);
    const tests = intervals.filter(({ isTest }) => isTest);
    expect(tests.length).toBe(count);
    // The mode changes at the start and the end of each test and nowhere else. Two tests from 100
    // to 200 and from 300 to 400 would need changes at 100, 200, 300 and 400.
    expect(trainerModes.map(({ tick }) => tick)).toEqual(tests.flatMap(({ start, end }) => [start, end]));
  }
});
