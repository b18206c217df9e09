/*
 * Checks that riders keep their data when the web service starts on another data file: an empty
 * one, a backup, or one it used before. Two signed-in devices, phone and tablet, are fully
 * synchronised before each test. A test then changes rows on a device, or directly on the service
 * through call, swaps the file with exchange and synchronises again, and at the end compares the
 * rows of the devices with those of the service. The port stays the same across restarts, since
 * the devices go on using the address they were opened with.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource } from '@app/core/enumerations';
import { pick } from '@app/core/tools/collections';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import type { MemberModel } from '@app/data/tables/memberTables';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { CyclingRungmarksHistoryService } from '@app/domain/levels/CyclingRungmarksHistoryService';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { Roles } from '@app/domain/member/Roles';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { CredentialChanges } from '@app/domain/session/CredentialChanges';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { nextId } from '@service/synchronisation/rows';
import { thresholdsOf } from '@service/tables/measurements';
import { robin, sentRide, serviceForEachTest, tokenOf } from '@testing/service';
import { contentOf, finishRide, rowsOf, signedInDevice, syncFully, WORKOUT_ID } from '@testing/synchronisation';
import { restart as restartDevice, type TestDevice } from '@testing/testDevice';
import { copyFileSync, renameSync } from 'node:fs';
import { beforeEach, expect, it, vi } from 'vitest';

vi.setConfig({ testTimeout: 600_000, hookTimeout: 600_000 });

const { current, call, read, restart } = serviceForEachTest();
/**
 * Midnight UTC of the current UTC date, which can differ from the local date of the machine that
 * runs the tests.
 */
const day = `${new Date().toISOString().slice(0, 10)}T00:00:00Z`;
const item = { created: day, date: day, duration: '01:00:00' };

let phone: TestDevice;
let tablet: TestDevice;

async function newDevice(): Promise<TestDevice> {
  const device = await signedInDevice(current.service.apiAddress);
  // syncFully returns the names of the commands that failed, so an empty list means that the whole
  // synchronisation went through.
  expect(await syncFully(device)).toEqual([]);
  return device;
}

const fileOf = (name: string) => `${current.folder}/${name}.sqlite`;
/** Starts the web service on another data file, at the address that the devices know. */
async function exchange(name: string): Promise<void> {
  await restart({ port: current.service.port, dataFile: fileOf(name) });
  // The first request may still take the connection that the restart has closed.
  await call('GET', 'v1/ping').catch(() => {});
}

/** Copies the data file as it is now. */
async function backUp(name: string, from = 'data'): Promise<void> {
  // Restarts on the same file first, so that the copy is taken after the previous run has ended
  // and before any new rows are written.
  await exchange(from);
  copyFileSync(fileOf(from), fileOf(name));
}

/**
 * Writes to the service and not to a device, as if the plan came from elsewhere. A second call
 * with the same id replaces the plan.
 */
const plan = (id: string, name = 'Club ride') => call('PUT', 'v3/plannedactivities', { ...item, id, name });
const planned = async (device: TestDevice) =>
  (await rowsOf(device, 'SELECT id FROM PlannedActivity ORDER BY id')).map(({ id }) => id);
const plannedOnService = async (): Promise<string[]> =>
  (await read('v3/plannedactivities')).map(({ id }: { id: string }) => id).toSorted();

async function syncAll(): Promise<void> {
  // Two rounds are needed: in the first, the phone synchronises before the tablet has brought its
  // rows, so it can take them only in the second.
  for (const device of [phone, tablet, phone, tablet]) {
    await device.sync.syncMember();
    expect(await syncFully(device)).toEqual([]);
  }
}

beforeEach(async () => {
  phone = await newDevice();
  tablet = await newDevice();
});

/** These follow from the rider's rows, and the web service works them out anew. */
const COMPUTED = ['ActivityProgression', 'Classification', 'CyclingRungmark', 'CyclingRungmarksHistory'];

it('gives everything that the rider has back to a web service with a new data file', async () => {
  await finishRide(phone, { id: 'ride', notes: 'Hot' }, 900);
  await phone.container.get(WorkoutFavoriteService).updateWorkoutFavorite(WORKOUT_ID, true);
  await phone.settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  await phone.members.updateFtp(301, FitnessThresholdSource.ManualProfile);
  await plan('planned');
  await call('PUT', 'v4/annotations', { ...item, id: 'note', title: 'Wind' });
  await call('PUT', 'v1/symptomtracking', { id: 7, date: day, periodFlowId: 2, symptoms: [] });
  await call('PUT', 'v1/surveyresponses', { id: 'ride', created: day, surveyOptionId: 5, type: 1, text: 'Legs' });
  const series = { recurType: 1, recurEvery: 1, templateType: 0 };
  await call('POST', 'v2/calendarrecurrences', { id: 'series', created: day, startDate: day, ...series });
  await syncAll();
  // Taken after both devices are up to date; this is the content that must come back from the new
  // file.
  const before = await contentOf(phone);
  const levels = await rowsOf(phone, 'SELECT id, rungmark FROM CyclingRungmark ORDER BY id');

  await exchange('new');
  // The new ride and the changed favourite are made before the phone has talked to the service
  // with the new file. They must get through along with the older rows that are brought back.
  await finishRide(phone, { id: 'unsent' });
  await phone.container.get(WorkoutFavoriteService).updateWorkoutFavorite(WORKOUT_ID, false);
  await syncAll();
  // The third device is opened after the other two have synchronised and has no rows of its own,
  // so it shows what the service itself got back.
  for (const device of [phone, tablet, await newDevice()]) {
    const after = await contentOf(device);
    for (const table of Object.keys(before)) {
      // A table may have grown, because the ride 'unsent' was added after the first count, but it
      // must not have shrunk.
      if (!COMPUTED.includes(table)) expect(after[table]!.length, table).toBeGreaterThanOrEqual(before[table]!.length);
    }
    expect(after.rideFiles).toEqual(expect.arrayContaining(before.rideFiles!));
    expect(await device.container.get(WorkoutFavoriteService).isFavorite(WORKOUT_ID)).toBe(false);
    expect(device.members.loggedInMember.ftp).toBe(301);
    expect(await rowsOf(device, 'SELECT id, rungmark FROM CyclingRungmark ORDER BY id')).toEqual(levels);
  }
});

it('keeps what was planned since a backup, though the service has more changes again than the device has seen', async () => {
  await plan('old');
  await syncAll();
  await backUp('backup');
  await plan('since');
  // Only the phone sees 'since' before the backup returns, so the plan can come back from the
  // phone alone.
  await syncFully(phone);
  await exchange('backup');
  // Thirty writes to one id add thirty changes but a single row. The service is then further on
  // than when the phone last saw it, so a device that looked merely for a lower count of changes
  // would not notice that 'since' is gone.
  for (let count = 0; count < 30; count++) await plan('other', `Version ${count}`);
  await syncAll();
  for (const device of [phone, tablet]) expect(await planned(device)).toEqual(['old', 'other', 'since']);
  expect(await plannedOnService()).toEqual(['old', 'other', 'since']);
});

it.each([
  ['is copied over', copyFileSync, false],
  ['of an earlier run is copied over', copyFileSync, true],
  ['takes the name of', renameSync, false],
])('keeps all rides when a backup %s the file of the running service', async (_way, put, isOfEarlierRun) => {
  // Copied before the ride exists, so the backup lacks it.
  copyFileSync(fileOf('data'), fileOf('backup'));
  // Starts the service again on the same file, so that the copy stems from the run before the one
  // whose file is replaced.
  if (isOfEarlierRun) await exchange('data');
  await finishRide(phone, { id: 'ride' });
  await syncAll();
  // Replaces the file while the service still runs on it. The next synchronisation has to report a
  // failure; if it seemed to succeed, the phone could take 'unsent' for stored although the file
  // on the disk lacks it.
  put(fileOf('backup'), fileOf('data'));
  await finishRide(phone, { id: 'unsent' });
  expect(await syncFully(phone)).not.toEqual([]);
  await exchange('data');
  await syncAll();
  const idsOf = (rides: Record<string, unknown>[]) => rides.map(({ id }) => id).toSorted();
  for (const device of [phone, tablet])
    expect(idsOf(await rowsOf(device, 'SELECT id FROM WorkoutRecord'))).toEqual(['ride', 'unsent']);
  expect(idsOf(await read('v4/workoutrecords'))).toEqual(['ride', 'unsent']);
});

it('shows the levels of a backup that still has a deleted ride', async () => {
  const daysAgo = (days: number) => utcNow().subtract(days, 'days').toISOString();
  // The ride to be deleted lies between the two others in time, so a later ride follows the gap
  // that its deletion leaves.
  const rides = {
    kept: { WorkoutId: 20601, DateTime: daysAgo(3) },
    deleted: { WorkoutId: 20602, DateTime: daysAgo(2) },
    later: { WorkoutId: 20601, DateTime: daysAgo(1.5) },
  };
  for (const [Id, ride] of Object.entries(rides)) await call('PUT', 'v4/workoutrecords', sentRide({ Id, ...ride }));
  await call('PUT', 'v4/members', {
    Ftp: 260,
    FtpUpdated: daysAgo(1),
    FtpSource: FitnessThresholdSource.ManualProfile,
  });
  await syncAll();
  // Hides the outer current for the rest of this test; the service is reached through the helper
  // functions here.
  const current = phone.container.get(CyclingRungmarkService);
  const history = phone.container.get(CyclingRungmarksHistoryService);
  // The entity lists are read directly in levels, so both services have to be loaded first.
  await Promise.all([current.load(), history.load()]);
  const levels = async () => ({
    shown: [...current.entityList, ...history.entityList]
      .map(({ id, rungmark }) => [id, rungmark] as const)
      .toSorted(([one], [other]) => one - other),
    ofRides: await rowsOf(phone, 'SELECT id, levelBeforeActivity FROM ActivityProgression ORDER BY id'),
  });
  const before = await levels();
  await backUp('backup');
  await call('DELETE', 'v4/workoutrecords?id=deleted');
  await syncAll();
  // Makes sure that the deletion changes the levels at all. Otherwise the last comparison would
  // hold even if the phone ignored the backup.
  expect((await levels()).shown).not.toEqual(before.shown);
  await exchange('backup');
  await syncAll();
  expect(await levels()).toEqual(before);
});

it('keeps what both files hold when the first comes back', async () => {
  await plan('first');
  await syncAll();
  await exchange('second');
  await syncAll();
  await plan('second');
  // The tablet does not synchronise while 'second' is on this service. It gets that plan later,
  // after the phone has brought it to the first file.
  await syncFully(phone);
  await exchange('data');
  await syncAll();
  expect(await planned(tablet)).toEqual(['first', 'second']);
  expect(await plannedOnService()).toEqual(['first', 'second']);
});

it('leaves deleted what was deleted on another device, also when the service has started again', async () => {
  await plan('kept');
  await plan('deleted');
  await syncAll();
  // Deletes on the service, so both devices still hold a copy when the service starts again. A
  // restart on the same file must not count as new data, or those copies would bring the plan
  // back.
  await call('DELETE', 'v3/plannedactivities?id=deleted');
  await exchange('data');
  await syncAll();
  expect(await planned(tablet)).toEqual(['kept']);

  // The phone brings the rows back and the rider deletes one, before the tablet comes with its copy.
  await exchange('new');
  await syncFully(phone);
  // The tablet still holds 'kept' at this point and has not yet met the new file. Its copy must
  // give way to the deletion instead of restoring the row.
  await call('DELETE', 'v3/plannedactivities?id=kept');
  await syncAll();
  expect([await planned(phone), await planned(tablet), await plannedOnService()]).toEqual([[], [], []]);
});

it('leaves deleted what was deleted before any device brought it back', async () => {
  await finishRide(phone, { id: 'ride' });
  await plan('planned');
  await syncAll();
  await exchange('new');
  const { container } = phone;
  const [activity] = await container.get(PlannedActivityRepository).all();
  // The phone deletes both rows before it has synchronised with the new file, and that file has
  // never held them. The deletions still have to reach the service, because the tablet comes later
  // with copies of both.
  await container.get(CalendarSchedulingService).deletePlannedActivity(activity!);
  expect(await container.get(WorkoutRecordDetailsService).deleteWorkoutRecord('ride')).toBe(true);
  await syncAll();
  for (const device of [phone, tablet]) {
    expect([await planned(device), await rowsOf(device, 'SELECT id FROM WorkoutRecord')]).toEqual([[], []]);
  }
});

it('keeps the latest of the copies that two devices bring back, whichever comes first', async () => {
  await finishRide(phone, { id: 'ride', notes: 'Old' });
  await syncAll();
  // Waits for more than a second, so that the new notes get a later time even if times are
  // compared in whole seconds.
  await new Promise((resolve) => setTimeout(resolve, 1100));
  await phone.container.get(WorkoutRecordDetailsService).updateWorkoutRecordDetails('ride', { notes: 'New' });
  await exchange('new');
  // The tablet comes first with 'Old', so the service has a copy already when the phone brings
  // 'New'. The last round lets the tablet take the newer one.
  for (const device of [tablet, phone, tablet]) expect(await syncFully(device)).toEqual([]);
  for (const device of [phone, tablet]) {
    expect(await rowsOf(device, 'SELECT notes FROM WorkoutRecord')).toEqual([{ notes: 'New' }]);
  }
  expect(await read('v4/workoutrecords?ids=ride')).toMatchObject([{ notes: 'New' }]);
});

it('keeps what was changed on each device, however old its copy of the rest', async () => {
  await finishRide(phone, { id: 'ride', notes: 'Old' });
  await syncAll();
  const change = (device: TestDevice, changes: object) =>
    device.container.get(WorkoutRecordDetailsService).updateWorkoutRecordDetails('ride', changes);
  await change(phone, { notes: 'New' });
  await phone.members.update({ firstName: 'Bo' }, { sync: false });
  // The stamp one minute ahead makes the tablet's member the newer one as a whole. The phone's
  // first name survives only if the fields are compared one by one.
  await tablet.members.update({ lastName: 'Hale' }, { sync: false, timestamp: utcNow().add(1, 'minute') });
  await exchange('new');
  for (const device of [phone, tablet]) await device.container.get(MemberSyncService).sync();
  // Brings the tablet's old copy of the ride to the service before the phone sends its own, which
  // has the newer notes.
  await syncFully(tablet);
  // Changes another field of the ride after the old copy has arrived. The notes from before the
  // exchange must go along with this later change and not be lost to the tablet's 'Old'.
  expect(await change(phone, { ftp: 222 })).toBe(true);
  await syncAll();
  for (const device of [phone, tablet]) {
    expect(await rowsOf(device, 'SELECT notes, ftp FROM WorkoutRecord')).toEqual([{ notes: 'New', ftp: 222 }]);
    expect(device.members.loggedInMember).toMatchObject({ firstName: 'Bo', lastName: 'Hale' });
  }
});

it.each([
  ['username', 'rob', (changes: CredentialChanges) => changes.saveNewUsername('rob')],
  ['email', 'r@x.org', (changes: CredentialChanges) => changes.saveNewEmail('r@x.org')],
])('keeps a changed %s of the account, once the rider has signed in with the other', async (field, name, change) => {
  await change(phone.container.get(CredentialChanges));
  await phone.sync.syncMember();
  await exchange('new');
  // The new file knows the account by its original names, so the rider signs in with the one that
  // was not changed: the email after a new username, and 'robin' after a new email.
  await phone.login.login(field === 'username' ? robin.member.Email : 'robin', robin.password);
  await phone.sync.syncMember();
  expect(phone.members.loggedInMember).toMatchObject({ [field]: name });
  // The sign-in that the device has stored must work with the restored name too.
  expect((await restartDevice(phone)).login.isLoggedIn).toBe(true);
  expect(await read('v4/members', tokenOf(name, robin.password))).toMatchObject({ [field]: name });
});

it('keeps the rides also when the other data gives the rider other roles', async () => {
  await finishRide(phone, { id: 'ride' });
  await syncAll();
  await exchange('new');
  const members = current.service.data.table<MemberModel>('Member');
  const member = members.get(robin.member.Id)!;
  // Puts a changed copy of the member straight into the table of the new data, so the phone meets
  // roles that differ from those it has stored.
  members.set(member.Id, { ...member, Roles: [...member.Roles, Roles.RidegradesV2EarlyAccess] });
  await phone.sync.syncMember();
  await syncAll();
  expect(await rowsOf(phone, 'SELECT id FROM WorkoutRecord')).toEqual([{ id: 'ride' }]);
});

it('keeps each FTP that the rider has had, whatever ids the new data gives them', async () => {
  const { Id: memberId } = robin.member;
  // Each number serves both as the FTP and as the day of the year: 301 gives 28 October 2025 and
  // 303 gives 30 October. Three values with three dates therefore stay distinct.
  const ids = [301, 302, 303].map((value) => {
    const { data } = current.service;
    const updated = new Date(Date.UTC(2025, 0, value)).toISOString();
    const threshold = { id: nextId(data), memberId, value, source: FitnessThresholdSource.ManualProfile, updated };
    thresholdsOf({ data, memberId }).set(threshold.id, threshold);
    return threshold.id;
  });
  const history = () => rowsOf(phone, 'SELECT value FROM FitnessThreshold ORDER BY value');
  await syncFully(phone);
  const before = await history();
  await exchange('new');
  // Uses up ids in the new data until the first id of the phone's thresholds is reached. Ids given
  // out from here on can be ones under which the phone knows another value, so thresholds must not
  // be matched by id alone.
  while (nextId(current.service.data) < ids[0]!);
  // The second round shows that the history neither doubles nor shrinks once the service has given
  // it new ids.
  for (let round = 0; round < 2; round++) expect(await syncFully(phone)).toEqual([]);
  expect(await history()).toEqual(before);
});

it('goes on after an interruption, and deletes nothing until then', async () => {
  for (const id of ['a', 'b']) await finishRide(phone, { id });
  await plan('planned');
  await syncFully(phone);
  await exchange('new');
  // Lasts until clear is called, so the phone cannot bring back any rows in the first attempt.
  current.service.faults.set('PUT v1/returnedrows', { disconnects: true });
  expect(await syncFully(phone)).not.toEqual([]);
  current.service.faults.clear();
  // The restart drops what the application had in memory. The unfinished return has to be taken up
  // again from what is on the disk, and until it is done the service's empty lists must not delete
  // the rides.
  phone = await restartDevice(phone);
  expect(await syncFully(phone)).toEqual([]);
  expect(await rowsOf(phone, 'SELECT id FROM WorkoutRecord ORDER BY id')).toEqual([{ id: 'a' }, { id: 'b' }]);
  expect(await plannedOnService()).toEqual(['planned']);
  expect(await read('v4/workoutrecords')).toHaveLength(2);
});

it('brings everything else back when a proxy takes no body as large as one ride', async () => {
  await finishRide(phone, { id: 'long' }, 1800);
  await finishRide(phone, { id: 'short' });
  await plan('planned');
  await syncFully(phone);
  await exchange('new');
  phone.client.addRequestSniffer(({ method, url, data }) => {
    // Measures the body as JSON text. The long ride exceeds 100,000 characters, while the short
    // ride and the other rows must stay below that.
    if (method !== 'put' || JSON.stringify(data).length < 100_000) return;
    // Set while the large request is on its way out and limited to one time, so smaller requests
    // to the same address still get through.
    current.service.faults.set(`PUT ${url}`, { status: 413, times: 1 });
  });
  // The long ride makes its command fail, but the remaining commands must run. The ride stays on
  // the phone and is absent from the service.
  expect(await syncFully(phone)).toEqual(['WorkoutRecordSyncCommand']);
  expect(await rowsOf(phone, 'SELECT id FROM WorkoutRecord ORDER BY id')).toEqual([{ id: 'long' }, { id: 'short' }]);
  expect(await plannedOnService()).toEqual(['planned']);
  expect(await read('v4/workoutrecords')).toMatchObject([{ id: 'short' }]);
});

it('asks nothing of a web service that does not name its data, and follows its lists', async () => {
  const hideMarks = () => current.service.faults.set('*', { headers: { 'Velantor-Data': '' } });
  hideMarks();
  // Opened after the marks are hidden, so this device has never been told which data it talks to.
  const device = await newDevice();
  const requests: string[] = [];
  device.client.addRequestSniffer(({ url }) => requests.push(url!));
  await plan('planned');
  expect(await syncFully(device)).toEqual([]);
  expect(await planned(device)).toEqual(['planned']);
  await exchange('new');
  // The exchange has started another service, so the fault is set again before the device
  // synchronises.
  hideMarks();
  expect(await syncFully(device)).toEqual([]);
  // Without a name for the data the device cannot tell a new file from a deletion. It therefore
  // follows the empty list and removes the plan, without asking for known data or returning rows.
  expect([await planned(device), requests.filter((url) => /knowndata|returnedrows/.test(url))]).toEqual([[], []]);
});

/**
 * Lists activities and planned activities together and marks the latter with the type 'planned',
 * so one comparison covers ids, types and missing or surplus rows.
 */
const sharedBy = (device: TestDevice) =>
  rowsOf(device, "SELECT id, type FROM Activity UNION SELECT id, 'planned' FROM PlannedActivity ORDER BY id");

it('gives a plan back with its weeks, and keeps runs and swims, which the web service had from elsewhere', async () => {
  const planOf = () => read('v1/customplans/current');
  await restart({ port: current.service.port, dataFile: fileOf('season'), withHistory: true });
  await call('GET', 'v1/ping').catch(() => {});
  phone = await newDevice();
  const before = await sharedBy(phone);
  const plans = await planOf();
  const another = { port: current.service.port, dataFile: fileOf('another season'), withHistory: true };
  await restart(another);
  // The device connects only after the next start.
  await restart(another);
  await call('GET', 'v1/ping').catch(() => {});
  await phone.sync.syncMember();
  expect(await syncFully(phone)).toEqual([]);
  // An exact comparison: the phone must not lose rows of its first season, nor show additional
  // ones from the other.
  expect(await sharedBy(phone)).toEqual(before);
  expect(await planOf()).toEqual(plans);

  await restart({ port: current.service.port, dataFile: fileOf('season'), withHistory: true });
  await call('GET', 'v1/ping').catch(() => {});
  expect(await syncFully(phone)).toEqual([]);
  // Going back to the first file must not double what was brought to the other one in between.
  expect(await sharedBy(phone)).toEqual(before);
  expect(await planOf()).toEqual(plans);
});

it('keeps a whole season that is in a backup', async () => {
  await restart({ port: current.service.port, dataFile: fileOf('season'), withHistory: true });
  await call('GET', 'v1/ping').catch(() => {});
  await backUp('backup', 'season');
  phone = await newDevice();
  await plan('since');
  const [invented] = await plannedOnService();
  // Replaces a plan that the backup also holds under its older name. The phone therefore has one
  // row that the backup lacks and one that is newer than the backup's.
  await plan(invented!, 'Changed since');
  expect(await syncFully(phone)).toEqual([]);
  const before = await sharedBy(phone);
  await exchange('backup');
  expect(await syncFully(phone)).toEqual([]);
  expect(await sharedBy(phone)).toEqual(before);
  expect(await read(`v3/plannedactivities?ids=${invented}`)).toMatchObject([{ name: 'Changed since' }]);
  // A device without rows of its own must get the same calendar, which shows that the changes
  // reached the service and not just the phone.
  expect(await sharedBy(await newDevice())).toEqual(before);
});

it('takes only what the rider has added from a season that was invented before the data was put in place', async () => {
  const begin = async (name: string) => {
    await restart({ port: current.service.port, dataFile: fileOf(name), withHistory: true });
    await call('GET', 'v1/ping').catch(() => {});
  };
  // Sets the date back by 60 days (86,400,000 ms are one day) for the start on 'old' and the
  // member's changes. Timers stay real, so waiting and network work go on as usual.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 60 * 86_400_000 });
  await begin('old');
  const now = new Date().toISOString();
  const choice = { IsMetric: false, Updated: now, ChangeTimes: { IsMetric: now } };
  await call('PUT', 'v4/members', { Ftp: 260, FtpUpdated: now, ...choice });
  vi.useRealTimers();
  // Starts again on the same file with the true date, so its rows are now 60 days old.
  await begin('old');
  const everything = async (device: TestDevice) => ({
    calendar: await sharedBy(device),
    notes: await rowsOf(device, 'SELECT id, title FROM Annotation ORDER BY id'),
    history: await rowsOf(device, 'SELECT value, updated FROM FitnessThreshold ORDER BY updated'),
    account: pick(device.members.loggedInMember, ['ftp', 'isMetric']),
  });
  const before = await everything(await newDevice());

  // This season is started with the true date, so its data is younger than that in 'old'. Being
  // younger must not let its calendar, FTP or units replace the rider's own when 'old' returns.
  await begin('short-lived');
  phone = await newDevice();
  // The one thing that the rider adds to the short-lived season, and the one thing that may move
  // over to the old data.
  await plan('x-added');
  expect(await syncFully(phone)).toEqual([]);
  await begin('old');
  await phone.sync.syncMember();
  expect(await syncFully(phone)).toEqual([]);
  const added = { id: 'x-added', type: 'planned' };
  // The id begins with x so that it sorts after the season's ids, which is why the added plan is
  // expected at the end.
  expect(await everything(phone)).toEqual({ ...before, calendar: [...before.calendar, added] });
  expect(await read('v1/customplans/current')).toHaveLength(1);
});
