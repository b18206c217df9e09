/*
 * Checks how changes to the member, the settings and the favourites travel between devices through
 * the web service, and which change wins when several meet. Each test starts its own service on a
 * data file in a temporary folder and signs robin in on one or two devices. Updates with sync set
 * to false stay on the device until a later syncMember, which lets a test decide the order in
 * which changes arrive. Results are read on the devices and in the service's own tables, where the
 * member's fields begin with a capital letter.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource, Locale } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { DbMember } from '@app/data/tables/memberTables';
import { MemberApi } from '@app/domain/member/MemberApi';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { type RunningService, startService } from '@service/startService';
import { rowsOf } from '@testing/synchronisation';
import { newTestDisk, openTestDevice, restart, type TestDevice } from '@testing/testDevice';
import { AxiosError } from 'axios';
import moment from 'moment';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

let folder: string;
let service: RunningService;

/**
 * Port 0 makes the operating system choose a free port. A test that stops the service and starts
 * it again passes the earlier port, so that the device finds it at the same address.
 */
const start = (port = 0) => startService({ port, dataFile: join(folder, 'data.json') });
/**
 * Given a disk, the device begins with what an earlier device has stored there; without one it
 * begins empty.
 */
const signIn = async (disk?: Awaited<ReturnType<typeof newTestDisk>>) => {
  const device = await openTestDevice(service.apiAddress, disk ?? (await newTestDisk()));
  await device.login.login('robin', 'up-the-long-hill');
  return device;
};
/**
 * Looks the member up anew at each call, because service can be replaced during a test and the row
 * changes with each synchronisation.
 */
const robin = () => service.accounts.members.get(1001)!;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'velantor-sync-'));
  service = await start();
});
afterEach(async () => {
  // Stops the service before its folder is removed, as its data file lies in there.
  await service.stop();
  await rm(folder, { recursive: true });
});

it('keeps what two devices change in different fields', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  // Makes the phone's change half a minute newer than the tablet's. If the newer member won as a
  // whole, the tablet's isMetric would be lost.
  const later = { timestamp: utcNow().add(30, 'seconds') };
  await tablet.members.updateWithCompositePromises({ isMetric: false }, { sync: false }).save;
  await phone.members.update({ firstName: 'Bo' }, later);
  await tablet.members.updateFtp(260, 4, true);
  await phone.sync.syncMember();

  const both = { firstName: 'Bo', isMetric: false, ftp: 260, lastName: 'Alder' };
  expect(phone.members.current).toMatchObject(both);
  expect(tablet.members.current).toMatchObject(both);
  expect(robin()).toMatchObject({ FirstName: 'Bo', IsMetric: false, Ftp: 260 });
});

it('writes nothing at a start when nobody has changed the member', async () => {
  const phone = await signIn();
  // Counts transactions from here through the restart. Signing in from stored data has to manage
  // without one.
  const writes = vi.spyOn(phone.disk.database, 'transaction');
  const next = await restart(phone);
  expect([next.login.isLoggedIn, writes.mock.calls.length]).toEqual([true, 0]);
});

it('brings the history of the weight as soon as the weight has changed', async () => {
  const device = await signIn();
  await device.members.updateWithCompositePromises({ weightKg: 69.5 }, { sync: true }).save;
  const latestWeight = async () => (await rowsOf(device, 'SELECT value FROM MemberBiometric ORDER BY updated')).at(-1);
  // The save can finish before the history has come from the service, so the check is repeated for
  // up to ten seconds.
  await vi.waitFor(async () => expect(await latestWeight()).toEqual({ value: 69.5 }), 10_000);
});

it('brings the texts of a language as soon as the rider has chosen it, on the other device too', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await phone.members.updateWithCompositePromises({ locale: Locale.German }, { sync: true }).save;
  // The tablet can learn of the language only after the service has it, so wait for that before
  // synchronising the tablet.
  await vi.waitFor(() => expect(robin().Locale).toBe(Locale.German), 10_000);
  await tablet.sync.syncMember();
  for (const device of [phone, tablet]) {
    const texts = () => rowsOf(device, 'SELECT name FROM Gender_Translation ORDER BY id LIMIT 1');
    await vi.waitFor(async () => expect(await texts()).toEqual([{ name: 'Weiblich' }]), 10_000);
  }
});

it("replaces the survey's answers in another language, also those of another rider", async () => {
  const device = await signIn();
  const choose = async (locale: Locale) => {
    await device.members.updateWithCompositePromises({ locale }, { sync: true }).save;
    const languages = () => rowsOf(device, 'SELECT DISTINCT locale FROM SurveyOption_Translation');
    // Exactly one row means that the texts of the previous language are gone, and not merely that
    // the new ones have been added.
    await vi.waitFor(async () => expect(await languages()).toEqual([{ locale }]), 10_000);
  };
  await choose(Locale.German);
  await choose(Locale.Spanish);
  await device.login.logout();
  // The same device still holds robin's Spanish answers, which must make way when noor chooses
  // Dutch.
  await device.login.login('noor', 'down-the-far-side');
  await choose(Locale.Dutch);
});

describe('a device whose clock is wrong', () => {
  // Restores the clock after a failed test too, since withClock does not reset it when its work
  // throws.
  afterEach(() => Object.assign(moment, { now: () => Date.now() }));

  /** The web service has the true time all along. */
  async function withClock(hoursAhead: number, work: () => Promise<unknown>): Promise<void> {
    // Shifts moment's clock alone and leaves Date.now as it is. An hour is 3,600,000 ms, so 72
    // puts the device three days ahead.
    Object.assign(moment, { now: () => Date.now() + hoursAhead * 3_600_000 });
    await work();
    Object.assign(moment, { now: () => Date.now() });
  }

  it('keeps what it changed, and takes what others change later', async () => {
    const devices = [await signIn(), await signIn()] as const;
    const [phone, tablet] = devices;
    // The changes are listed in their true order, so each must replace the one before, whatever
    // its device's clock says. The second is stamped about three days earlier than the first and
    // still has to win, and the third is made on a clock two hours slow.
    const changes = [
      { device: phone, hoursAhead: 72, ftp: 270 },
      { device: tablet, hoursAhead: 0, ftp: 280 },
      { device: phone, hoursAhead: -2, ftp: 290 },
      { device: tablet, hoursAhead: 12, ftp: 240 },
    ];
    for (const { device, hoursAhead, ftp } of changes) {
      await withClock(hoursAhead, () => device.members.updateFtp(ftp, FitnessThresholdSource.ManualProfile));
      // The device that made the change sends it first; then both synchronise, so that the other
      // one takes it as well.
      for (const { sync } of [device, ...devices]) await sync.syncMember();
      const known = [robin(), ...devices.map(({ members }) => members.loggedInMember)];
      expect(known.map((member) => ('Ftp' in member ? member.Ftp : member.ftp))).toEqual([ftp, ftp, ftp]);
    }
    for (const { members } of devices) {
      const { updated, ftpUpdated } = members.loggedInMember;
      // Without an argument isSameOrBefore compares with the present, so no stamp from a fast
      // clock may remain in the future.
      expect([updated, ftpUpdated].every((stamp) => stamp?.isSameOrBefore())).toBe(true);
      // The devices must hold the very stamps that the service has, or later comparisons would
      // start from different times.
      expect([updated.toISOString(), ftpUpdated?.toISOString()]).toEqual([robin().Updated, robin().FtpUpdated]);
    }
  });

  it('shows the settings and favourites of others', async () => {
    const [phone, tablet] = [await signIn(), await signIn()];
    const favorites = [phone, tablet].map(({ container }) => container.get(WorkoutFavoriteService));
    const choose = async (at: 0 | 1, size: 'small' | 'large', isFavorite: boolean) => {
      await favorites[at]!.updateWorkoutFavorite(RAMP_TEST_ID, isFavorite);
      await [phone, tablet][at]!.settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, size);
    };
    // The first choice is made on a clock twelve hours fast. The tablet's opposite choice follows
    // in true time and must win despite its earlier stamp.
    await withClock(12, () => choose(0, 'large', true));
    await phone.sync.syncWorkouts();
    await phone.sync.syncMember();
    await choose(1, 'small', false);
    // The tablet goes first to send its choice, and the phone then takes it.
    for (const { sync } of [tablet, phone]) {
      await sync.syncWorkouts();
      await sync.syncMember();
    }
    expect(phone.settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('small');
    expect(await favorites[0]!.isFavorite(RAMP_TEST_ID)).toBe(false);
  });
});

it('lets a rider go on while a synchronisation writes', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await tablet.members.update({ lastName: 'Hale', isPrivate: true });
  // Holds back the answer for 150 ms, which leaves time for another change while the request is
  // under way.
  service.faults.set('PUT v4/members', { delay: 150 });
  // Not awaited yet, because the next change has to fall into the middle of this synchronisation.
  const sending = phone.members.update({ firstName: 'Bo' });
  await vi.waitFor(() => expect(phone.logs.join()).toContain('sending FirstName'));
  // Made after the request has been put together, so the answer knows nothing of it. Writing that
  // answer over the whole member would turn 'Beck' back into 'Hale', whereas the tablet's
  // isPrivate must be taken over.
  await phone.members.updateWithCompositePromises({ lastName: 'Beck' }, { sync: false }).save;
  await sending;
  expect(phone.members.current).toMatchObject({ lastName: 'Beck', isPrivate: true });
  await phone.sync.syncMember();
  expect(robin()).toMatchObject({ FirstName: 'Bo', LastName: 'Beck', IsPrivate: true });
});

it('sends by itself what was changed while the web service was away, also after a restart', async () => {
  const disk = await newTestDisk();
  const first = await signIn(disk);
  // Kept so that the service can come back at the address that the device knows.
  const { port } = service;
  await service.stop();

  await first.members.update({ firstName: 'Bo' });
  await first.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, true);
  const second = await restart(first);
  expect(second.login.isLoggedIn).toBe(true);
  // The restarted application signs the rider in from its own disk while the service is away, and
  // still has the unsent name.
  expect([second.members.current?.firstName, second.online.isOnline]).toEqual(['Bo', false]);

  service = await start(port);
  // The test calls no synchronisation itself: the device has to notice that the service is back
  // and send both changes.
  await vi.waitFor(() => expect(robin().FirstName).toBe('Bo'), 8000);
  const kept = () =>
    service.data.table<{ value: unknown }>('MemberSetting/1001').get(MemberSettingKey.PedalToExtendWorkout)?.value;
  await vi.waitFor(() => expect(kept()).toBe(true), 8000);
}, 20_000);

it('brings settings to the other device when it becomes active', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await phone.settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  await phone.settings.addOrUpdate(MemberSettingKey.CurrentAppVersion, '1.0');
  // Two settings were changed but one row is expected, because the application's version belongs
  // to the device and is not sent.
  await vi.waitFor(() => expect(service.data.table('MemberSetting/1001').all()).toHaveLength(1));
  await tablet.bus.publish({ type: MessageTypes.AppActivated });
  await vi.waitFor(() => expect(tablet.settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large'));
  expect(tablet.settings.value(MemberSettingKey.CurrentAppVersion)).toBeNull();
});

it('keeps the settings when an answer comes without them', async () => {
  const { settings, sync, logs } = await signIn();
  // The first answer to a sent setting comes without the settings. The synchronisation still
  // counts as a success, and the value on the device stays.
  service.faults.set('PUT v1/membersettings', { status: 200, times: 1 });
  await settings.addOrUpdate(MemberSettingKey.WorkoutInstructionTextSize, 'large');
  expect(await sync.syncMember()).toBe(true);
  expect(settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large');
  // When the list itself comes without settings, the command is reported as failed. Taking the
  // answer for an empty list would wipe the device's settings.
  service.faults.set('GET v1/membersettings', { status: 200 });
  await sync.syncMember();
  expect(logs.join()).toContain('Sync command failed MemberSettingSyncCommand');
  expect(settings.value(MemberSettingKey.WorkoutInstructionTextSize)).toBe('large');
});

it('keeps a change that the web service refuses, and signs the rider in all the same', async () => {
  const disk = await newTestDisk();
  service.faults.set('PUT v4/members', { status: 500 });
  await (await signIn(disk)).members.update({ firstName: 'Bo' });
  // Signs in on the same disk while the service still refuses the change. The member from the
  // service has the old name 'Robin', which must not replace the unsent 'Bo'.
  const device = await signIn(disk);
  expect([device.login.isLoggedIn, device.members.current?.firstName, robin().FirstName]).toEqual([
    true,
    'Bo',
    'Robin',
  ]);
  service.faults.clear();
  await device.sync.syncMember();
  expect(robin().FirstName).toBe('Bo');
});

it('sends all changes but the one that the web service refuses for good', async () => {
  const { members, sync } = await signIn();
  // The service refuses this weight. It keeps 71.5 and takes the name and the FTP, while the
  // device goes on showing 5000.
  await members.updateWithCompositePromises({ weightKg: 5000, weightUpdated: utcNow() }, { sync: false }).save;
  await members.updateFtp(260, FitnessThresholdSource.ManualProfile, true);
  await members.update({ firstName: 'Bo' });
  await sync.syncMember();
  expect(robin()).toMatchObject({ FirstName: 'Bo', Ftp: 260, WeightKg: 71.5 });
  expect(members.current).toMatchObject({ firstName: 'Bo', ftp: 260, weightKg: 5000 });
});

// In both cases the service has stored the change but the device never learns of it: the answer
// either fails with a network error or does not come at all.
it.each<[string, () => Promise<never>]>([
  ['was lost', () => Promise.reject(new AxiosError('Network Error', AxiosError.ERR_NETWORK))],
  ['had not come when the application was closed', () => new Promise(() => {})],
])('keeps the last tap on a switch although the answer to the one before %s', async (_, answer) => {
  let device = await signIn();
  const api = device.container.get(MemberApi);
  // Takes the real method before the spy replaces it. The mock calls it with api as its object and
  // then puts the row's outcome in place of the true answer.
  const { put } = api;
  vi.spyOn(api, 'put').mockImplementationOnce((...sent) => put.apply(api, sent).then(answer));
  const tap = (isSoundMuted: boolean) =>
    device.members.updateWithCompositePromises({ isSoundMuted }, { sync: false }).save;
  await tap(true);
  // Not awaited, since in the second case this call would never end.
  void device.sync.syncMember();
  await vi.waitFor(() => expect(robin().IsSoundMuted).toBe(true));
  device.network.setConnected(false);
  // Opens the application again on the same disk, so it knows only what was stored before the
  // answer went missing.
  device = await openTestDevice(service.apiAddress, device.disk);
  // Keeps the new device offline until the second tap is made; otherwise the first change could be
  // sent again and settled beforehand.
  device.network.setConnected(false);
  await device.login.autoLogIn();
  await tap(false);
  device.network.setConnected(true);
  await device.sync.syncMember();
  // Both must show the last tap. The true that the service already holds must not come back as if
  // somebody else had changed it.
  expect([device.members.current?.isSoundMuted, robin().IsSoundMuted]).toEqual([false, false]);
});

/**
 * Stores a change on the device without sending it, stamped as if it had been made the given
 * number of days ago.
 */
const choose = ({ members }: TestDevice, daysAgo: number, changes: Partial<DbMember>) =>
  members.updateWithCompositePromises(changes, { sync: false, timestamp: utcNow().subtract(daysAgo, 'days') }).save;

// With 'here', the phone chose 5 three days ago and the tablet 10 two days ago, so 10 is kept
// although the phone's name was changed last. With the other row, the phone's 5 is two days old
// and the tablet's 10 three, so 5 is kept although the tablet has the latest change. Comparing
// whole members by their last change would give the wrong value in both.
it.each([
  ['here', 10],
  ['on the other device', 5],
])('keeps the later of two choices although another field was changed since %s', async (place, kept) => {
  const [phone, tablet] = [await signIn(), await signIn()];
  const isHere = place === 'here';
  await choose(phone, isHere ? 3 : 2, { powerSmoothingPeriod: 5 });
  await choose(tablet, isHere ? 2 : 3, { powerSmoothingPeriod: 10 });
  await choose(isHere ? phone : tablet, 1, { firstName: 'Bo' });
  // The tablet's changes reach the service first, so it is the phone's synchronisation that has to
  // decide between the two choices.
  await tablet.sync.syncMember();
  await phone.sync.syncMember();
  expect(robin()).toMatchObject({ PowerSmoothingPeriod: kept, FirstName: 'Bo' });
  expect(phone.members.current).toMatchObject({ powerSmoothingPeriod: kept, firstName: 'Bo' });
});

it('takes an older choice for older although the volume of the device was changed since', async () => {
  const [phone, tablet] = [await signIn(), await signIn()];
  await choose(phone, 3, { powerSmoothingPeriod: 5 });
  await choose(tablet, 1, { powerSmoothingPeriod: 10 });
  await tablet.sync.syncMember();
  // Gives the phone a change newer than anything on the tablet, but in another field. The phone's
  // 5 is still three days old and must yield to the tablet's 10 from one day ago, while the volume
  // stays as set here.
  await phone.members.updateWithCompositePromises({ intervalBeepVolume: 0.2 }, { sync: false }).save;
  await phone.sync.syncMember();
  expect([phone.members.current?.powerSmoothingPeriod, robin().PowerSmoothingPeriod]).toEqual([10, 10]);
  expect(phone.members.current?.intervalBeepVolume).toBe(0.2);
});
