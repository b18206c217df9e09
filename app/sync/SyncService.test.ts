/*
 * Checks when synchronisation runs start, stop, wait, repeat and overtake each other, with a test
 * device talking to a service set up for each test. Every test starts from a signed-in, fully
 * synchronised device, and the shared arrays then record its requests and sync actions. Faults set
 * on the service hold back or fail chosen answers, which freezes a run at a known point while the
 * test loads a ride, signs out or moves the clock. The sync methods resolve with true for a run
 * that got through and with false for one that was stopped or refused, so most outcomes are read
 * from those booleans.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { delay } from '@app/core/tools/timing';
import { OfflineAllowance } from '@app/domain/member/OfflineAllowance';
import { UnsentRideMatches } from '@app/domain/scheduling/UnsentRideMatches';
import { SyncState } from '@app/domain/sync/ISyncService';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { updateLevels } from '@service/levels/updateLevels';
import type { Fault } from '@service/server/Faults';
import { tablePerMember } from '@service/store/Store';
import { noor, noorsToken, robin, serviceForEachTest } from '@testing/service';
import { finishRide, rowsOf, signedInDevice, syncFully, untilIdle, WORKOUT_ID } from '@testing/synchronisation';
import { restart, retryAtOnce, type TestDevice } from '@testing/testDevice';
import { autorun, when } from 'mobx';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { SyncPauses, SyncThroughputStrategy, Throughput } from './pacing';

// Twice the 60 seconds that the longest single waits below allow, so a wait that fails can report
// its own error before the test times out.
vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

const { current, read } = serviceForEachTest();
let device: TestDevice;
let requests: string[];
let actions: string[];

beforeEach(async () => {
  device = await signedInDevice(current.service.apiAddress);
  await syncFully(device);
  // Emptied and connected only after the first full synchronisation, so that its requests and
  // actions do not count in the assertions.
  requests = [];
  actions = [];
  device.client.addRequestSniffer(({ method, url }) => requests.push(`${method} ${url}`));
  device.bus.subscribe(MessageTypes.SyncAction, ({ name, op }) => void actions.push(`${name} ${op}`));
});
// Also puts back `Date.now` and the spied sync methods when a test fails before its own clean-up.
afterEach(() => vi.restoreAllMocks());

/**
 * An id puts a ride on screen, which stops synchronisation. Null ends the ride and lets it go on.
 */
const loadRide = (workoutRecordId: string | null) =>
  device.bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId, workoutId: null, workoutName: null });
/**
 * Searches everything recorded since the set-up, so a request made earlier in the same test
 * satisfies it at once. Methods are in lower case here, but in upper case in the keys of the
 * faults.
 */
const untilRequested = (request: string) => vi.waitFor(() => expect(requests).toContain(request), 60_000);
/**
 * Turns 'Full Started' into 'Full'. An action such as 'Full Completed' does not match and yields
 * an empty array, which `flatMap` drops.
 */
const started = () => actions.flatMap((action) => /(.*) Started/.exec(action)?.[1] ?? []);

it('stops at once when a ride is loaded, refuses during the ride, and catches up after it', async () => {
  // Only the first request hangs. The catch-up after the ride would otherwise get stuck at the
  // same place.
  current.service.faults.set('v1/trainers', { hangs: true, times: 1 });
  const runs = [device.sync.syncFull(), device.sync.resyncRide('waiting')];
  await untilRequested('get v1/trainers');

  await loadRide('ride');
  // Three cases in one: the run in progress, the one queued behind it, and one asked for while the
  // ride is on.
  expect(await Promise.all([...runs, device.sync.syncWorkouts()])).toEqual([false, false, false]);
  await when(() => device.sync.state === SyncState.Stopped);
  expect(requests.at(-1)).toBe('get v1/trainers');
  // The queued resync never started. The stopped run still announces 'Completed', so that action
  // alone does not tell success.
  expect(actions).toEqual(['Full Started', 'Full Completed']);

  // No sync method is called from here on: the end of the ride has to bring the catch-up by
  // itself.
  await loadRide(null);
  await untilRequested('get v1/surveyresponses');
});

it.each([
  ['get v3/plannedactivities?ids=planned', 'GET v3/plannedactivities'],
  ['put v4/members', 'PUT v4/members'],
])('does not keep a ride waiting for an answer to %s', async (request, path) => {
  // This match and the unsent name below give the two runs a reason to make the requests of the
  // table. With `sync: false` the name is only saved on the device, so that `syncMember` still has
  // it to send.
  await device.container.get(UnsentRideMatches).add({ rideId: 'ride', activityId: 'planned', isUndone: true });
  await device.members.updateWithCompositePromises({ firstName: 'Bo' }, { sync: false }).save;
  current.service.faults.set(path, { hangs: true });
  void device.sync.syncMember();
  void device.sync.syncFull();
  await untilRequested(request);
  await loadRide('ride');
  // The fault has no `times`, so an answer never comes. The state can only change in time if the
  // run gives up its request.
  await when(() => device.sync.state === SyncState.Stopped, { timeout: 5000 });
});

it('stops a run that has not made its first request yet', async () => {
  const run = device.sync.syncWorkouts();
  // The state turns to Running before any request goes out, and this test needs exactly that gap.
  await when(() => device.sync.state === SyncState.Running);
  await loadRide('ride');
  expect([await run, requests]).toEqual([false, []]);
});

it('waits at a start until the screen shows its content, but a ride does not wait for that', async () => {
  const next = await restart(device);
  const asked: string[] = [];
  next.client.addRequestSniffer(({ url }) => asked.push(url!));
  let begin = () => {};
  // A promise's executor runs synchronously, so `begin` is already the real resolver when it is
  // called below.
  const runs = [next.sync.syncFull(new Promise((resolve) => (begin = resolve))), next.sync.syncRungmarks()];
  await when(() => next.sync.state === SyncState.Running);
  // Leaves time for a request that should not come. Without it the next check could pass merely by
  // being early.
  await delay(50);
  expect(asked).not.toContain('v1/prime');
  begin();
  expect(await Promise.all(runs)).toEqual([true, true]);
  expect(asked).toContain('v1/prime');

  const last = await restart(next);
  // This promise never resolves, so only the ride can end the run.
  const run = last.sync.syncFull(new Promise(() => {}));
  await when(() => last.sync.state === SyncState.Running);
  await last.bus.publish({
    type: MessageTypes.RideIsLoaded,
    workoutRecordId: 'ride',
    workoutId: null,
    workoutName: null,
  });
  expect(await run).toBe(false);
});

it('stops when the rider signs out', async () => {
  current.service.faults.set('v1/trainers', { hangs: true });
  const run = device.sync.syncFull();
  await untilRequested('get v1/trainers');
  await device.login.logout();
  expect([await run, await device.sync.syncRungmarks()]).toEqual([false, false]);
});

it('ends before another rider signs in, when it was still running behind the login screen', async () => {
  const noors = await signedInDevice(current.service.apiAddress, noor);
  await finishRide(noors, { id: 'by-noor' });
  await syncFully(noors);
  // Belongs to the first rider. It must not reach the service under the second rider's token,
  // which the empty list below proves.
  await device.container.get(WorkoutFavoriteService).updateWorkoutFavorite(WORKOUT_ID, true);

  // After a month without the web service, the last rider is not let in.
  await device.container.get(OfflineAllowance).setStart(robin.member.Id, utcNow().subtract(31, 'days'));
  current.service.faults.set('GET v4/members', { status: 500, times: 1 });
  const shared = await restart(device);
  // The old start of the allowance and the failed member request together lead to this state: the
  // login screen shows, yet the credentials still permit a run.
  expect([shared.login.isLoggedIn, shared.credentials.isAuthorized]).toEqual([false, true]);
  // The delays keep the old run busy while the other rider signs in.
  current.service.faults.set('v1/trainers', { delay: 200, times: 1 });
  current.service.faults.set('GET v4/members', { delay: 5000, times: 1 });
  const run = shared.sync.syncFull();
  await vi.waitFor(() => expect(shared.logs.join()).toContain('Executing command: TrainerSyncCommand'), 60_000);
  await shared.login.login('noor', noor.password);
  expect([shared.login.isLoggedIn, await run]).toEqual([true, false]);

  await untilIdle(shared);
  expect(await read('v2/workoutfavorites', noorsToken)).toEqual([]);
  expect(await rowsOf(shared, 'SELECT memberId FROM WorkoutRecord WHERE memberId = 1001')).toEqual([]);
  // Only a run of the second rider's own brings that rider's ride onto the shared device, and it
  // is then the only one there.
  await syncFully(shared);
  expect(await rowsOf(shared, 'SELECT id, memberId FROM WorkoutRecord')).toEqual([
    { id: 'by-noor', memberId: noor.member.Id },
  ]);
});

it('ends the pause after an upload when the next ride is loaded', async () => {
  // One hour in milliseconds. If loading a ride did not cut the pause short, the wait for Stopped
  // would fail.
  device.container.get(SyncPauses).postRide = 3_600_000;
  const { id } = await finishRide(device);
  // The last argument limits how long the caller waits, here 1 ms. The promise rejects, but the
  // run goes on in the background, as the next request shows.
  await expect(device.sync.syncPostRide(id, false, 1)).rejects.toThrow('timed out');
  await untilRequested('get v1/fitnessthresholds');
  await loadRide('next');
  await when(() => device.sync.state === SyncState.Stopped);
  expect(started()).toEqual(['Post Ride']);
  expect(await read('v4/workoutrecords')).toMatchObject([{ id }]);
});

it('tells while it fetches the blocks of plans, and asks for smaller batches at a lower throughput', async () => {
  const seen: boolean[] = [];
  // `autorun` also runs once immediately, which gives the first false. The disposer is handed to
  // `onTestFinished`.
  onTestFinished(autorun(() => void seen.push(device.sync.isCustomPlanPhasesSyncInProgress)));
  await device.sync.syncCustomPlanPhases();
  expect(seen).toEqual([false, true, false]);
  device.sync.setThroughput(Throughput.Low);
  expect(device.container.get(SyncThroughputStrategy).get().size).toBe(25);
});

it('sends a new FTP during a ride', async () => {
  await loadRide('ramp test');
  // Nothing waits after this line, so the FTP must have reached the service by the time the
  // promise resolves.
  await device.members.updateFtp(333, FitnessThresholdSource.AcceptedRampTestResult, true);
  expect(current.service.accounts.members.get(robin.member.Id)?.Ftp).toBe(333);
});

it.each<[string, Fault]>([
  ['PUT v4/workoutrecords', { status: 500 }],
  ['PUT v4/members', { hangs: true }],
])('tries again by itself when %s meets %j', async (path, fault) => {
  const phone = await restart(device, { configure: retryAtOnce });
  // A hanging request has to fail before it can be tried again, so the default wait is cut to one
  // second.
  phone.client.cachedInstance.defaults.timeout = 1000;
  // Four matching requests meet the fault, and the fifth gets through.
  current.service.faults.set(path, { ...fault, times: 4 });
  const { id } = await finishRide(phone);
  await Promise.all([phone.sync.syncPostRide(id, false, 60_000), phone.members.update({ firstName: 'Bo' })]);
  const arrived = async () => [await read('v4/workoutrecords'), current.service.accounts.members.get(robin.member.Id)];
  await vi.waitFor(async () => expect(await arrived()).toMatchObject([[{ id }], { FirstName: 'Bo' }]), 60_000);

  await untilIdle(phone);
  const end = phone.logs.length;
  // Retries come at once in this configuration, so half a second is enough for a needless one to
  // appear in the logs after `end`.
  await delay(500);
  expect(phone.logs.slice(end).join()).not.toContain('syncMember');
});

it('does nothing more once another tab has the database', async () => {
  const phone = await restart(device, { configure: retryAtOnce });
  await untilIdle(phone);
  current.service.faults.set('v1/trainers', { hangs: true });
  const run = phone.sync.syncFull();
  await vi.waitFor(() => expect(phone.logs.join()).toContain('Executing command: TrainerSyncCommand'), 60_000);
  phone.sync.stop();
  expect([await run, await phone.sync.syncRungmarks()]).toEqual([false, false]);
  const end = phone.logs.length;
  await delay(500);
  expect(phone.logs.slice(end).join()).not.toContain('syncMember');
});

it('does not fetch everything again and again because the web service refuses a change of the member', async () => {
  const phone = await restart(device, { configure: retryAtOnce });
  const names: string[] = [];
  phone.bus.subscribe(MessageTypes.SyncAction, ({ name, op }) => void (op === 'Started' && names.push(name)));
  current.service.faults.set('PUT v4/members', { status: 400 });
  await phone.members.update({ firstName: 'Bo' });
  const countOf = (name: string) => names.filter((each) => each === name).length;
  // At least four member runs must have started before the next check means anything: a full run
  // after each refusal would have raised its count by then.
  await vi.waitFor(() => expect(countOf('Member')).toBeGreaterThan(3), 60_000);
  expect(countOf('Full')).toBe(1);
});

it('waits for an unavailable server, then runs priority first and like requests once', async () => {
  const { sync, online } = device;
  online.setServerIsAvailableDebug(true);
  const runs = [sync.resyncRide('a'), sync.syncRungmarks(), sync.syncFitnessThresholds(), sync.syncRungmarks()];
  expect(sync.state).toBe(SyncState.Stopped);
  online.setServerIsAvailableDebug(false);
  expect(await Promise.all(runs)).toEqual([true, true, true, true]);
  // The resync was asked for first but runs last. A second 'Rungmark' among these three would mean
  // that the two like requests were not merged.
  expect(started().slice(0, 3)).toEqual(['Rungmark', 'FitnessThreshold', 'Resync Ride']);
});

// The limit is inclusive: 20 minutes already bring a full run, 19 do not.
it.each([
  [19, ['Member']],
  [20, ['Member', 'Full']],
])('after %i minutes in the background it runs %j', async (minutes, expected) => {
  const syncMember = vi.spyOn(device.sync, 'syncMember');
  await device.bus.publish({ type: MessageTypes.AppDeactivated });
  // The spy calls through until `mockReturnValue` applies, so the inner `Date.now()` still gives
  // the real time.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000);
  await device.bus.publish({ type: MessageTypes.AppActivated });
  now.mockRestore();
  await syncMember.mock.results[0]!.value;
  // The resync has the lowest priority. Once it is done, a full run that was due has also started
  // and been recorded.
  await device.sync.resyncRide('behind all others');
  expect(started().filter((name) => name === 'Member' || name === 'Full')).toEqual(expected);
});

it('fetches the levels when they move for the first time since the web service tells of it', async () => {
  const owner = { data: current.service.data, memberId: robin.member.Id };
  // As an earlier release has left it.
  tablePerMember<object>('LevelSpan')(owner).set('span', { from: robin.member.SignupDate, until: '' });
  const phone = await restart(device);
  // The restarted device's own runs must be over before the spy is set, or their fetches would be
  // counted too.
  await untilIdle(phone);
  const fetchLevels = vi.spyOn(phone.sync, 'syncRungmarks');
  await phone.client.get('v4/members', {}, false);
  updateLevels(owner);
  await phone.client.get('v4/members', {}, false);
  expect(fetchLevels).toHaveBeenCalledOnce();
});
