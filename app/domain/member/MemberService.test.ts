/*
 * Runs the member service of a test device against a web service started for each test. A test
 * signs in, then changes the member on the service or the clock, and checks what the device shows
 * and stores. The disk outlives a single `open`, so a test can open a second device on what the
 * first one stored. Effects that the code does not await are waited for with `vi.waitFor`.
 */
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { type RunningService, startService } from '@service/startService';
import { insert, rowsOf } from '@testing/databases';
import { newTestDisk, openTestDevice, type TestDisk } from '@testing/testDevice';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MemberSettingKey } from '../settings/MemberSettingKey';

let service: RunningService;
let disk: TestDisk;
const open = () => openTestDevice(service.apiAddress, disk);
const signIn = async () => {
  const device = await open();
  await device.login.login('robin', 'up-the-long-hill');
  return device;
};

beforeEach(async () => {
  // Port 0 lets the system choose a free port; `apiAddress` then tells the device where to
  // connect.
  service = await startService({ port: 0 });
  disk = await newTestDisk();
});
afterEach(async () => {
  // Real timers come back first, so that stopping the service and the next test do not run on a
  // frozen clock.
  vi.useRealTimers();
  await service.stop();
});

it('has no member before a sign-in', async () => {
  const { members } = await open();
  expect([members.current, members.today, members.timezoneId, members.roles.isAdmin]).toEqual([
    null,
    null,
    'Europe/Oslo',
    false,
  ]);
  expect(() => members.loggedInMember).toThrow('the current user is null');
  // Without a member an update writes nothing and resolves, so this line passes by not rejecting.
  await members.update({ firstName: 'Nobody' });
});

it("counts days in the member's zone, by real time", async () => {
  const { members } = await signIn();
  // `today` is null until the member's row has been loaded, and `loggedInMember` below would throw
  // before that.
  await vi.waitFor(() => expect(members.today).not.toBeNull());
  vi.useFakeTimers({ now: Date.parse('2024-03-10T12:00:00Z') });
  // Setting the member again restarts the minute timer, this time on the fake clock.
  members.setCurrent(members.loggedInMember);
  members.setUtcToday('2024-03-10T23:59:30Z');
  // Oslo is one hour ahead of UTC on this date, so 23:59:30 becomes 00:59 of the next day.
  expect(members.today?.format('YYYY-MM-DD HH:mm')).toBe('2024-03-11 00:59');
  // The clock jumps eight hours without a tick, as after sleep. The single tick that follows must
  // show 23:59:30 plus 8 hours and 1 minute, which is 08:00:30; counting ticks would give
  // 00:00:30.
  vi.setSystemTime(Date.parse('2024-03-10T20:00:00Z'));
  vi.advanceTimersByTime(60_000);
  expect(members.utcToday?.toISOString()).toBe('2024-03-11T08:00:30.000Z');
});

it('knows the day without the web service', async () => {
  await signIn();
  service.faults.set('*', { disconnects: true });
  const { login, members } = await open();
  await login.autoLogIn();
  expect(members.today?.isSame(new Date(), 'day')).toBe(true);
});

it('clears what the old level model computed, and no ride that exists only here', async () => {
  const { members, bus, settings, sync } = await signIn();
  const published = vi.fn();
  bus.subscribe(MessageTypes.SyncExecuteRidegradesRole, published);
  await rowsOf(disk.database, 'DELETE FROM WorkoutRecord');
  // Setting each column to 1 makes a ride synchronised and stable, so the rows below differ only
  // in the field they override.
  const values = Object.fromEntries(workoutRecordTable.columnsArray.map(({ columnName }) => [columnName, 1]));
  const ride = { ...values, memberId: 1001 };
  await insert(
    disk.database,
    'WorkoutRecord',
    { ...ride, id: 'sent' },
    { ...ride, id: 'unsent', isSynchronized: 0 },
    { ...ride, id: 'running', isStable: 0 },
  );

  const robin = service.accounts.members.get(1001)!;
  // The device learns of the new role only through the synchronisation that follows.
  service.accounts.members.set(1001, { ...robin, Roles: [...robin.Roles, 'RidegradesV2EarlyAccess'] });
  await sync.syncMember();
  await vi.waitFor(() => expect(published).toHaveBeenCalledOnce());
  // The rides are read straight after the message, so the clearing must have ended before it was
  // published. Only the ride that was both sent and finished is gone.
  expect((await rowsOf(disk.database, 'SELECT id FROM WorkoutRecord ORDER BY id')).map(({ id }) => id)).toEqual([
    'running',
    'unsent',
  ]);
  expect(settings.value(MemberSettingKey.OndeckRefreshCache)).toEqual({ mobile: true, desktop: true });
  expect(members.roles.has('RidegradesV2EarlyAccess')).toBe(true);
});

it("takes the next rider's roles for no change, and clears no other rider's rides and levels", async () => {
  const { login, bus, sync } = await signIn();
  const published = vi.fn();
  bus.subscribe(MessageTypes.SyncExecuteRidegradesRole, published);
  const giveRole = (id: number) => {
    const member = service.accounts.members.get(id)!;
    service.accounts.members.set(id, { ...member, Roles: [...member.Roles, 'RidegradesV2EarlyAccess'] });
  };
  const values = Object.fromEntries(workoutRecordTable.columnsArray.map(({ columnName }) => [columnName, 1]));
  const rides = () => rowsOf(disk.database, 'SELECT id FROM CyclingActivity ORDER BY id');
  await rowsOf(disk.database, 'DELETE FROM WorkoutRecord');
  await insert(disk.database, 'WorkoutRecord', { ...values, id: 'first', memberId: 1001 });

  await login.logout();
  // The second rider gets the role before signing in, so the first roles seen for this rider
  // already include it and must count as the starting point.
  giveRole(1002);
  await login.login('noor', 'down-the-far-side');
  await insert(disk.database, 'WorkoutRecord', { ...values, id: 'second', memberId: 1002 });
  await sync.syncMember();
  expect(published).not.toHaveBeenCalled();
  expect(await rides()).toEqual([{ id: 'first' }, { id: 'second' }]);

  const noor = service.accounts.members.get(1002)!;
  // Losing the role is a change too, and it clears the rides of rider 1002 alone.
  service.accounts.members.set(1002, { ...noor, Roles: [] });
  await sync.syncMember();
  await vi.waitFor(() => expect(published).toHaveBeenCalledOnce());
  expect(await rides()).toEqual([{ id: 'first' }]);
});

it('keeps the settings of earlier versions with the member, on this device alone', async () => {
  const { members } = await signIn();
  await members.deprecatedUpdateNonSyncedMemberSetting('a', 1);
  await members.deprecatedUpdateNonSyncedMemberSetting('b', 2);
  // The second write must keep the first key, as it builds on the settings that `current` holds by
  // then.
  expect(members.current?.memberSettings).toEqual({ a: 1, b: 2 });
});
