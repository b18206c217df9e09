/*
 * Feeds malformed answers from the web service to a signed-in device and checks what a full sync
 * leaves in its local data. Each test replaces one answer through the service's faults, runs
 * `syncFully`, and compares both the list of failed commands it resolves with and the stored
 * content. The first and last tests start from `deviceWithRide`, so there is stored data that
 * could be damaged. The middle one starts from a device that has only signed in.
 */
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { teamTable } from '@service/workouts/teams';
import { noor, robin, serviceForEachTest } from '@testing/service';
import { contentOf, finishRide, rowsOf, signedInDevice, syncFully } from '@testing/synchronisation';
import type { TestDevice } from '@testing/testDevice';
import { expect, it, vi } from 'vitest';

// The first test runs a full sync for each of its cases, all within one timeout.
vi.setConfig({ testTimeout: 120_000 });

const { current, call } = serviceForEachTest();
/**
 * Lies far in the future, so a row with this stamp counts as newer than the stored one.
 */
const LATER = '2090-01-01T00:00:00Z';

/**
 * Resolves once a finished ride, a team with robin as member and the activity setting have been
 * synced. The setting turns true some time after the first sync, so the wait comes before the
 * second one. Without it, a later sync could still bring changes and upset a comparison with the
 * content taken here.
 */
async function deviceWithRide(): Promise<TestDevice> {
  const device = await signedInDevice(current.service.apiAddress);
  await finishRide(device, { id: 'ride' });
  const team = { id: 1, name: 'Club', description: null, isPrivate: false, workoutIds: [1] };
  teamTable(current.service.data).set(1, { ...team, memberIds: [robin.member.Id] });
  await syncFully(device);
  await vi.waitFor(() => expect(device.settings.value(MemberSettingKey.HasInternalActivity)).toBe(true));
  await syncFully(device);
  return device;
}

it('fails one command and changes nothing when the web service sends garbage', async () => {
  const device = await deviceWithRide();
  const before = await contentOf(device);
  const [ride] = (await call('GET', 'v4/workoutrecords?ids=ride')).body;
  // A fault answers the stubs and the batch alike, so each row carries the keys of a stub too.
  const changed = { ...ride, id: 'ride', updated: LATER, Updated: LATER };
  // Swaps the ride's whole list of points for a single one and keeps the rest of `Data`, so that
  // point is the only odd part of the record.
  const withPoint = (point: object) => ({ ...changed, Data: { ...ride.Data, WorkoutDataPoints: [point] } });
  // Reduces the real genders to stubs with their own stamps. Beside a changed first row, the
  // others then ask for no update.
  const [gender, ...genders] = (await call('GET', 'v1/genders')).body.map(({ Id, Updated }: typeof ride) => ({
    id: Id,
    updated: Updated,
  }));

  // Each row holds the command expected to fail, the path whose answer is replaced, and the body
  // sent with status 200. The status reports success, so the body alone must make the command
  // fail.
  const cases: [command: string, path: string, body: unknown][] = [
    ['Gender', 'v1/genders', '<html><body>Welcome</body></html>'],
    ['Gender', 'v1/genders', { message: 'No list' }],
    ['Gender', 'v1/genders', [null]],
    ['Gender', 'v1/genders', [{ id: 'one', updated: LATER }]],
    ['Gender', 'v1/genders', [{ ...gender, updated: 'yesterday' }]],
    ['Gender', 'v1/genders', [{ ...gender, updated: LATER, name: { text: 'Wrong type' } }, ...genders]],
    ['Gender', 'v1/genders', [{ id: 99, updated: LATER }, gender, ...genders]],
    ['Team', 'v1/teams', [{ id: 1, name: 'Club', isPrivate: false, workouts: [{ id: '1); --' }] }]],
    ['MemberSetting', 'v1/membersettings', [{ value: 1 }]],
    ['MassUpdate', 'v1/massupdates', [{ id: 'update', type: 'Gender' }]],
    ['Workout', 'v4/workouts', [{ id: '../../databases/container', updated: LATER }]],
    ['Activity', 'v1/activities', [{ id: '../Workouts/1', updated: LATER }]],
    ['WorkoutRecord', 'v4/workoutrecords', [{ ...changed, Id: '../Workouts/1' }]],
    ['WorkoutRecord', 'v4/workoutrecords', [{ ...changed, Ftp: 'strong' }]],
    ['WorkoutRecord', 'v4/workoutrecords', [{ ...changed, Duration: 'long' }]],
    ['WorkoutRecord', 'v4/workoutrecords', [{ ...changed, DateTime: null }]],
    ['WorkoutRecord', 'v4/workoutrecords', [{ ...changed, OutsideInfo: { ElevationGain: 'steep' } }]],
    ['WorkoutRecord', 'v4/workoutrecords', [withPoint({ T: 1, S: '1\n2\t0' })]],
    ['WorkoutRecord', 'v4/workoutrecords', [withPoint({ W: 100 })]],
  ];
  // The cases share one device and one `before`, so a change left behind by one case would also
  // show in those after it.
  for (const [command, path, body] of cases) {
    const description = JSON.stringify(body).slice(0, 200);
    current.service.faults.set(`GET ${path}`, { status: 200, body });
    // The list must hold exactly this name, so the other commands have to finish despite the bad
    // answer. The description tells which case failed.
    expect(await syncFully(device), description).toEqual([`${command}SyncCommand`]);
    current.service.faults.clear();
    expect(await contentOf(device), description).toEqual(before);
  }
});

it('stores the sound rows of a batch that holds a bad one', async () => {
  const device = await signedInDevice(current.service.apiAddress);
  // Row 2 gets the number 2 as its name, while rows 1 and 3 get text. The command is reported as
  // failed, yet 1 and 3 are stored.
  const body = [1, 2, 3].map((id) => ({ id, updated: LATER, name: id === 2 ? 2 : 'Sound' }));
  current.service.faults.set('v1/genders', { status: 200, body });
  expect(await syncFully(device)).toEqual(['GenderSyncCommand']);
  expect(await rowsOf(device, "SELECT id FROM Gender WHERE name = 'Sound'")).toEqual([{ id: 1 }, { id: 3 }]);
});

it("never stores a row over another rider's", async () => {
  const device = await deviceWithRide();
  const [ride] = (await call('GET', 'v4/workoutrecords?ids=ride')).body;
  // The same device is used for both members, so robin's record is still in the local database
  // when noor's sync receives a newer row with the same id.
  await device.login.logout();
  await device.login.login('noor', noor.password);
  current.service.faults.set('v4/workoutrecords', { status: 200, body: [{ ...ride, id: 'ride', updated: LATER }] });
  expect(await syncFully(device)).toEqual(['WorkoutRecordSyncCommand']);
  expect(await rowsOf(device, 'SELECT memberId FROM WorkoutRecord')).toEqual([{ memberId: robin.member.Id }]);
});
