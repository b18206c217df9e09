import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { ActivityType, ClientSupportLevel } from '@app/core/enumerations';
import { DEFAULT_REPLACEMENT_WORKOUT_ID } from '@app/core/training/workoutIds';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { type DbWorkoutRecord, workoutRecordTable } from '@app/data/tables/activityTables';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { populateStats } from '@app/domain/rides/RideFileRewriter';
import { SyncState } from '@app/domain/sync/ISyncService';
import { emptyDataPoint } from '@app/formats/ride-file/CyclingData';
import { summarizeRide } from '@app/formats/ride-file/rideAnalysis';
import { splitLines } from '@app/formats/textFields';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import { when } from 'mobx';
import { setImmediate } from 'node:timers/promises';
import { robin } from './service';
import { rowWith } from './storedRows';
import { newTestDisk, openTestDevice, type TestDevice } from './testDevice';

export const WORKOUT_ID = DEFAULT_REPLACEMENT_WORKOUT_ID;
const FTP = 200;

/** A new installation with the packaged workouts, on which the rider has signed in and nothing is synchronised yet. */
export async function signedInDevice(address: string, rider = robin): Promise<TestDevice> {
  const device = await openTestDevice(address, await newTestDisk({ workouts: true }));
  await device.login.login(rider.member.Username, rider.password);
  return device;
}

/** Runs a full synchronisation and all that follows it. Gives the names of the commands that failed. */
export async function syncFully(device: TestDevice): Promise<string[]> {
  // The client answers a read that is repeated within a second from its memory.
  device.client.resetCache();
  const start = device.logs.length;
  const executed = await device.sync.syncFull();
  await untilIdle(device);
  const failed = device.logs.slice(start).flatMap((line) => /Sync command failed (\w+)/.exec(line)?.[1] ?? []);
  return executed ? failed : ['the action', ...failed];
}

/** An action may ask for the next one only after it has ended, so one idle moment is not yet the end. */
export async function untilIdle({ sync }: TestDevice): Promise<void> {
  do {
    await when(() => sync.state === SyncState.Stopped);
    await setImmediate();
  } while (sync.state !== SyncState.Stopped);
}

/** Stores a finished, unsent ride of the signed-in rider, with its file, as the player leaves it. */
export async function finishRide(
  { container, credentials }: TestDevice,
  values: Partial<DbWorkoutRecord> = {},
  seconds = 120,
): Promise<DbWorkoutRecord> {
  const file = parseWorkoutFile(splitLines(await container.get(WorkoutRepository).readData(WORKOUT_ID)));
  const course = makeCourseFromWorkoutFile(file, WORKOUT_ID, FTP);
  const { dateTime = utcNow().subtract(1, 'day').startOf('second') } = values;
  const workoutData = Array.from({ length: seconds + 1 }, (_, ticks) => ({
    ...emptyDataPoint(ticks),
    power: 150 + (ticks % 17),
    cadence: 85 + (ticks % 5),
    heartRate: ticks % 10 === 0 ? null : 120 + (ticks % 7),
    speed: 28.5,
    distance: ticks * 8,
    targetPower: 160,
    startTargetPower: 0,
    time: new Date(dateTime.valueOf() + 1000 * ticks),
  }));
  const recorded = { sparseCourseData: course.sparsePoints, courseIntervalData: course.intervals };
  const data = summarizeRide({ ...recorded, extendIntervals: [], intervalData: [], workoutData }, course, FTP);
  const ride = rowWith(workoutRecordTable, {
    id: crypto.randomUUID(),
    memberId: credentials.memberId ?? 0,
    activityType: ActivityType.Cycling,
    workoutId: WORKOUT_ID,
    dateTime,
    duration: durationOf(1000 * seconds),
    ftp: FTP,
    originalFtp: FTP,
    useInTssScore: true,
  });
  populateStats(ride, data, ClientSupportLevel.Default);
  Object.assign(ride, { isStable: true, isSynchronized: false, updated: utcNow() }, values);
  await container.get(ActivityDataService).writeData(ride, data);
  await container.get(WorkoutRecordRepository).save(ride);
  return ride;
}

export async function rowsOf({ disk }: Pick<TestDevice, 'disk'>, sql: string): Promise<Record<string, unknown>[]> {
  return (await disk.database.readStatement(sql)).map((row) => ({ ...row }));
}

/** Tables whose rows tell of the device itself, and columns that depend on when or in which order rows arrived. */
const OWN_TABLES = ['GlobalSetting', 'Member', 'Migration'];
const OWN_COLUMNS = ['MemberWorkout.id', 'TeamMember.id', 'Team.updated', 'MemberSetting.updated'];

/** All that synchronisation has brought to a device, in a form that compares with another device's. */
export async function contentOf(device: TestDevice): Promise<Record<string, string[]>> {
  const content: Record<string, string[]> = {};
  for (const { name } of await rowsOf(device, "SELECT name FROM sqlite_master WHERE type = 'table'")) {
    const table = String(name);
    if (OWN_TABLES.includes(table) || table.startsWith('sqlite_')) continue;
    const isShared = ([column]: [string, unknown]) =>
      column !== 'imagesLastGenerated' && !OWN_COLUMNS.includes(`${table}.${column}`);
    const rows = await rowsOf(device, `SELECT * FROM [${table}]`);
    content[table] = rows.map((row) => Object.entries(row).filter(isShared).join(' ')).sort();
  }
  const { files } = device.disk;
  await files.mkdir('WorkoutRecords');
  const rideFiles = (await files.getFiles('WorkoutRecords')).filter((path) => path.endsWith('.txt')).sort();
  content.rideFiles = await Promise.all(rideFiles.map(async (path) => `${path}\n${await files.read(path)}`));
  return content;
}
