/*
 * Checks how a device gets its content: at the first sign-in, after interruptions, and through
 * later corrections by the service. Before each test another device fills the service with a ride,
 * a favourite and a setting, and the test adds a planned activity and a team. The tests then open
 * a second device, disturb it through faults or direct changes to its database and files, and
 * compare rows and files with what the service or a reference device holds. Where the program
 * should act by itself, they wait for its state instead of starting a synchronisation.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { Locale } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { workoutFilePath } from '@app/data/repositories/WorkoutRepository';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { syncAtEverySignIn } from '@app/shell/launch/synchronisation';
import { massUpdateTable } from '@service/synchronisation/MassUpdate';
import { teamTable } from '@service/workouts/teams';
import { robin, serviceForEachTest } from '@testing/service';
import { contentOf, finishRide, rowsOf, signedInDevice, syncFully, WORKOUT_ID } from '@testing/synchronisation';
import { newTestDisk, openTestDevice, restart, retryAtOnce } from '@testing/testDevice';
import { when } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { SyncRunner } from './queue/SyncRunner';

// The hooks need the long limit as well, because the preparation includes a sign-in and a full
// synchronisation.
vi.setConfig({ testTimeout: 600_000, hookTimeout: 600_000 });

const { current, call } = serviceForEachTest();
const newDevice = () => signedInDevice(current.service.apiAddress);
/**
 * Assigned anew before each test, and the only ride that the service knows at its start.
 */
let rideId: string;

beforeEach(async () => {
  const phone = await newDevice();
  rideId = (await finishRide(phone)).id;
  await phone.container.get(WorkoutFavoriteService).updateWorkoutFavorite(WORKOUT_ID, true);
  await phone.settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  await syncFully(phone);
  // Midnight of the current day in UTC, which keeps the plan near today whenever the tests run.
  const day = `${new Date().toISOString().slice(0, 10)}T00:00:00Z`;
  const planned = { Id: 'planned-1', Created: day, Date: day, Name: 'Club ride', Duration: '02:00:00' };
  expect((await call('PUT', 'v3/plannedactivities', planned)).status).toBe(200);
  teamTable(current.service.data).set(7, {
    id: 7,
    name: 'Tuesday Hills',
    description: null,
    isPrivate: false,
    memberIds: [robin.member.Id],
    workoutIds: [WORKOUT_ID, RAMP_TEST_ID],
  });
});

it('fills the database and the caches at the first sign-in, and reports its progress', async () => {
  // Opened without signing in, so that the listeners below are in place before the first request.
  const tablet = await openTestDevice(current.service.apiAddress, await newTestDisk({ workouts: true }));
  const progress: string[] = [];
  tablet.bus.subscribe(MessageTypes.SyncProgress, ({ metadata, info }) => {
    progress.push(`${metadata.name} ${info.percentage}`);
  });
  const pulled: string[] = [];
  tablet.client.addRequestSniffer(({ url = '' }) => {
    // Decoding comes first, as the commas between the ids may be escaped. A request for ids=12,34
    // adds "12" and "34", and other requests add nothing.
    pulled.push(...(/v4\/workouts\?ids=([\d,]+)/.exec(decodeURIComponent(url))?.[1]?.split(',') ?? []));
  });
  // Has to precede the login, since the sign-in is what starts the synchronisation here.
  syncAtEverySignIn(tablet.container);
  const rides = tablet.container.get(WorkoutRecordService);
  await tablet.login.login('robin', robin.password);
  await when(() => tablet.settings.value(MemberSettingKey.IsInitialFullSyncComplete));

  expect(tablet.logs.filter((line) => line.includes('failed'))).toEqual([]);
  // The percentage runs from 0 to 1, so these entries mark a start and two ends. Other entries may
  // lie between them.
  expect(progress).toEqual(expect.arrayContaining(['WorkoutRecord 0', 'WorkoutRecord 1', 'PlannedActivity 1']));
  expect(rides.entityList.map(({ id }) => id)).toEqual([rideId]);
  expect(await rowsOf(tablet, 'SELECT name FROM PlannedActivity')).toEqual([{ name: 'Club ride' }]);
  expect(await rowsOf(tablet, 'SELECT * FROM TeamWorkout')).toHaveLength(2);
  // A workout without a link would take up space and belong to nobody.
  expect(await rowsOf(tablet, 'SELECT * FROM Workout WHERE id NOT IN (SELECT workoutId FROM MemberWorkout)')).toEqual(
    [],
  );
  // An untouched disk tells which workouts are packaged. None of them may be pulled again, and the
  // count above zero keeps an empty list of pulled ids from passing as success.
  const installed = await rowsOf({ disk: await newTestDisk({ workouts: true }) }, 'SELECT id FROM Workout');
  expect(pulled.length).toBeGreaterThan(0);
  expect(installed.filter(({ id }) => pulled.includes(String(id)))).toEqual([]);
  // This setting may follow after the synchronisation is reported complete, so the test keeps
  // asking for it.
  await vi.waitFor(() => expect(tablet.settings.value(MemberSettingKey.HasInternalActivity)).toBe(true));
});

it('ends in the same state when the first synchronisation is cut off at any request', async () => {
  // Runs without any interruption and supplies the content to compare with.
  const reference = await newDevice();
  await syncFully(reference);

  // Each launch loses the connection at the first request that no launch has made before, and is then ended.
  const attempted = new Set<string>();
  let device = await newDevice();
  for (let isCut = true; isCut;) {
    isCut = false;
    const launch = device;
    launch.client.addRequestSniffer(({ method, url = '' }) => {
      const request = `${method} ${url}`;
      // Cuts once per launch, only during a synchronisation and only for the current launch, as
      // requests of an ended one could still arrive. Requests tried before pass, so each launch
      // gets further than the last.
      if (isCut || launch !== device || launch.sync.currentSyncAction === null || attempted.has(request)) return;
      // The address is part of the key, so the same path with other ids counts as a new request.
      // Noting it before the cut is what lets the next launch through and ends the loop.
      attempted.add(request);
      isCut = true;
      current.service.faults.set('*', { disconnects: true });
    });
    await syncFully(launch);
    if (!isCut) break;
    // Must come before the faults are cleared. Otherwise the ended launch could find its
    // connection again and work alongside the next one.
    launch.container.get(SyncRunner).onRideIsLoaded('keeps the ended launch from catching up');
    current.service.faults.clear();
    device = await restart(launch);
  }

  // Guards against a loop that ends early, in which hardly any interruption would have been tried.
  expect(attempted.size).toBeGreaterThan(50);
  // Gives both devices a last full round, so that the comparison is not about what changed on the
  // service in the meantime.
  await Promise.all([syncFully(reference), syncFully(device)]);
  expect(await contentOf(device)).toEqual(await contentOf(reference));
});

it('finds the packaged workouts in the library before anything is synchronised', async () => {
  const tablet = await newDevice();
  const workouts = await rowsOf(tablet, 'SELECT id FROM Workout ORDER BY id');
  expect(workouts.length).toBeGreaterThan(100);
  const { memberId } = tablet.credentials;
  const library = await rowsOf(
    tablet,
    `SELECT workoutId AS id FROM MemberWorkout WHERE memberId = ${memberId} ORDER BY id`,
  );
  // Each packaged workout is already linked to the member after the sign-in alone, as this test
  // never synchronises.
  expect(library).toEqual(workouts);
});

it('fills the calendar although the first requests for it fail', async () => {
  const disk = await newTestDisk({ workouts: true });
  const tablet = await openTestDevice(current.service.apiAddress, disk, { configure: retryAtOnce });
  // Two failures and then normal answers. Completion must wait for the attempt that succeeds, and
  // not leave the calendar empty.
  current.service.faults.set('v1/prime', { status: 500, times: 2 });
  syncAtEverySignIn(tablet.container);
  await tablet.login.login('robin', robin.password);
  await when(() => tablet.settings.value(MemberSettingKey.IsInitialFullSyncComplete));
  expect(await rowsOf(tablet, 'SELECT name FROM PlannedActivity')).toEqual([{ name: 'Club ride' }]);
});

it('deletes in the prime only what is missing inside its window', async () => {
  const tablet = await newDevice();
  // Marked as synchronised but unknown to the service, which is how a ride looks that was deleted
  // elsewhere. The next one differs only in its date, a year back, where the list of the prime
  // says nothing about it.
  await finishRide(tablet, { id: 'inside', isSynchronized: true });
  await finishRide(tablet, { id: 'outside', isSynchronized: true, dateTime: utcNow().subtract(1, 'year') });
  await tablet.sync.syncPrime();
  expect(await rowsOf(tablet, 'SELECT id FROM WorkoutRecord ORDER BY dateTime')).toEqual([
    { id: 'outside' },
    { id: rideId },
  ]);
});

it('goes on by itself when the connection returns', async () => {
  const tablet = await newDevice();
  current.service.faults.set('v3/plannedactivities', { disconnects: true });
  expect(await syncFully(tablet)).toContain('PlannedActivitySyncCommand');
  current.service.faults.clear();
  // No further synchronisation is started here; the device has up to a minute to notice the
  // connection and fetch the plan.
  await vi.waitFor(async () => expect(await rowsOf(tablet, 'SELECT id FROM PlannedActivity')).toHaveLength(1), 60_000);
});

it('does not count a first synchronisation as complete that has lost the web service', async () => {
  const tablet = await newDevice();
  // Fails the ping together with the plans, so that the device sees a lost service and not just
  // one refused request.
  for (const path of ['v3/plannedactivities', 'v1/ping']) current.service.faults.set(path, { disconnects: true });
  await syncFully(tablet);
  const isComplete = () => tablet.settings.value(MemberSettingKey.IsInitialFullSyncComplete);
  expect(isComplete()).toBe(false);
  current.service.faults.clear();
  // Completion is reached later without a new call, and only then may the plan be expected.
  await when(isComplete);
  expect(await rowsOf(tablet, 'SELECT id FROM PlannedActivity')).toHaveLength(1);
});

it('turns a pulled workout into the same row and file as those that are packaged', async () => {
  const tablet = await newDevice();
  const read = async () => ({
    rows: await rowsOf(tablet, `SELECT * FROM Workout WHERE id = ${WORKOUT_ID}`),
    file: await tablet.disk.files.read(workoutFilePath(WORKOUT_ID)),
  });
  const packaged = await read();
  // The row keeps its time stamp, so the missing file alone makes the workout count as outdated.
  await tablet.disk.files.delete(workoutFilePath(WORKOUT_ID));
  // Blanks two columns, so that equality at the end proves they were written by the pull and not
  // merely left alone.
  await tablet.disk.database.executeSql(`UPDATE Workout SET name = '', coursePoints = '' WHERE id = ${WORKOUT_ID}`);
  await syncFully(tablet);
  expect(await read()).toEqual(packaged);
});

it('fills the tables that a change of the level model has emptied, and during a ride waits for its end', async () => {
  const tablet = await newDevice();
  await syncFully(tablet);
  const load = (workoutRecordId: string | null) =>
    tablet.bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId, workoutId: null, workoutName: null });
  // While a ride is loaded, the call below must decline and return false, leaving the emptied
  // table for later.
  await load('ride');
  await tablet.disk.database.executeSql('DELETE FROM CyclingActivity');
  expect(await tablet.sync.syncRidegradesRole()).toBe(false);
  await load(null);
  // Waits for the start before the end, since a completion reported earlier would otherwise
  // satisfy the second wait at once.
  await when(() => tablet.sync.isRidegradesRoleSyncInProgress);
  await when(() => tablet.sync.isRidegradesRoleSyncComplete);
  expect(await rowsOf(tablet, 'SELECT id, ftp FROM CyclingActivity')).toEqual([{ id: rideId, ftp: 200 }]);
});

it("pulls the texts of the member's language, and leaves those of other languages", async () => {
  const { data } = current.service;
  const updated = '2025-01-01T00:00:00Z';
  data
    .table('PlanWeek_Translation/fr-fr')
    .set(4, { id: 4, weekName: 'Semaine', weekTips: '', weekDescription: '', updated });
  data
    .table('Workout_Translation/fr-fr')
    .set(9, { id: 9, goalDescription: 'But', workoutDescription: 'Texte', updated });
  const tablet = await newDevice();
  // The French row is outdated by its time stamp 0 and must be replaced. The German one is just as
  // old but belongs to another language.
  await tablet.disk.database.executeSql(
    "INSERT INTO Gender_Translation (id, locale, name, updated) VALUES (2, 'fr-FR', 'Ancien', 0), (2, 'de-DE', 'Mann', 0)",
  );
  await tablet.members.update({ locale: Locale.French });

  expect(await syncFully(tablet)).toEqual([]);
  // Sorted by id and then locale, so for id 2 the German Mann comes before the French Homme, which
  // has replaced Ancien.
  expect(await rowsOf(tablet, 'SELECT name FROM Gender_Translation WHERE id <= 2 ORDER BY id, locale')).toEqual([
    { name: 'Femme' },
    { name: 'Mann' },
    { name: 'Homme' },
  ]);
  expect(await rowsOf(tablet, 'SELECT weekName FROM PlanWeek_Translation')).toEqual([{ weekName: 'Semaine' }]);
  expect(await rowsOf(tablet, 'SELECT goalDescription, workoutDescription FROM Workout_Translation')).toEqual([
    { goalDescription: 'But', workoutDescription: 'Texte' },
  ]);
});

describe('a mass update', () => {
  const publish = (id: string, type: string, items: Record<string, unknown>[], isGeneral = true) =>
    massUpdateTable(current.service.data).set(id, { id, type, date: '2025-01-01T00:00:00Z', isGeneral, items });

  it('changes the rows that the device holds, page by page, and is recorded by its outcome', async () => {
    const tablet = await newDevice();
    await syncFully(tablet);
    // Puts 150 unknown ids in front of the one that exists, so the update must be read to its end.
    // Rows that the device does not hold must not be created.
    const unknown = Array.from({ length: 150 }, (_, index) => ({ id: 1000 + index, name: 'Nobody' }));
    publish('whole', 'Gender', [...unknown, { id: 1, name: 'Woman' }]);
    // The odd key names no column and would break a statement that contained it. It has to be
    // ignored while the valid name beside it is applied.
    publish('partial', 'Gender', [{ id: 2, name: 'Man', 'name] = 1; --': 1 }], false);
    publish('empty', 'Gender', []);
    publish('unknown', 'PlannedActivity', [{ id: 'planned-1', name: 'Changed' }]);

    expect(await syncFully(tablet)).toEqual([]);
    expect(await rowsOf(tablet, 'SELECT name FROM Gender WHERE id < 3 OR id > 999')).toEqual([
      { name: 'Woman' },
      { name: 'Man' },
    ]);
    // The empty update and the one for an unsupported type leave no record. The partial one is
    // noted for this member and not as done, the whole one for nobody in particular and as done.
    expect(await rowsOf(tablet, 'SELECT id, memberId, isDone FROM MassUpdate ORDER BY id')).toEqual([
      { id: 'partial', memberId: robin.member.Id, isDone: 0 },
      { id: 'whole', memberId: null, isDone: 1 },
    ]);

    // The same update is now general. Its record changes accordingly, but its items must not be
    // applied a second time.
    publish('partial', 'Gender', [{ id: 2, name: 'Not applied again' }]);
    await syncFully(tablet);
    expect(await rowsOf(tablet, 'SELECT name FROM Gender WHERE id = 2')).toEqual([{ name: 'Man' }]);
    expect(await rowsOf(tablet, 'SELECT memberId FROM MassUpdate')).toEqual([{ memberId: null }, { memberId: null }]);
  });

  it('with nothing but changed fields reaches tables whose columns are required', async () => {
    const day = `${new Date().toISOString().slice(0, 10)}T00:00:00Z`;
    // Gives the table Annotation a row, as the preparation creates none.
    const note = { id: 'note-1', created: day, date: day, duration: '1.00:00:00', title: 'Wind' };
    expect((await call('PUT', 'v4/annotations', note)).status).toBe(200);
    const tablet = await newDevice();
    await syncFully(tablet);
    const cases: [type: string, column: string, value: string | number][] = [
      ['Annotation', 'title', 'Storm'],
      ['Classification', 'type', 3],
      ['CyclingRungmark', 'previousLevel', 7.7],
      ['CyclingRungmarksHistory', 'rungmark', 7.7],
      ['Ridegrade', 'value', 7.7],
      ['SurveyOption', 'description', 'Changed'],
      ['Workout', 'name', 'Changed'],
      ['WorkoutProfile', 'name', 'Changed'],
    ];
    // Remembers which row was chosen for each type, because the check must find that row and not
    // just one with the new value.
    const ids = new Map<string, unknown>();
    for (const [type, column, value] of cases) {
      const [row] = await rowsOf(tablet, `SELECT id FROM ${type} LIMIT 1`);
      ids.set(type, row!.id);
      // Carries only the id and one field. Treated as an insert it would violate the required
      // columns, so it has to work as an update of the existing row.
      publish(type, type, [{ id: row!.id, [column]: value }]);
    }
    expect(await syncFully(tablet)).toEqual([]);
    for (const [type, column, value] of cases) {
      // The quotes also serve the numbers, because SQLite converts the text to the type of a
      // numeric column before comparing.
      const changed = await rowsOf(tablet, `SELECT id FROM ${type} WHERE ${column} = '${value}'`);
      expect(changed, type).toContainEqual({ id: ids.get(type) });
    }
  });

  it('does not bring back a ride that was deleted here', async () => {
    const tablet = await newDevice();
    await syncFully(tablet);
    // Marked but not yet sent, so the service still offers changes to the ride while the device
    // wants it gone.
    await tablet.container.get(WorkoutRecordService).updateWorkoutRecordProps(rideId, { isDeleted: true });
    publish('notes', 'WorkoutRecord', [{ id: rideId, notes: 'From the service' }]);
    await syncFully(tablet);
    // UNION looks at the ride and its mirror together, as a late update could revive either.
    expect(await rowsOf(tablet, 'SELECT id FROM WorkoutRecord UNION SELECT id FROM Activity')).toEqual([]);
  });
});
