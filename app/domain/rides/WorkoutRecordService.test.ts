/*
 * Tests the ride service against a real test database, with the synchronisation replaced by a stub
 * in most cases. The tests store rows, act through the service or behind its back, and then
 * compare what it shows with what the table holds. They cover edits, failed writes, loading, the
 * separation of riders and the reload after a change of role. Only the sign-out test starts a web
 * service and logs riders in.
 */
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { startService } from '@service/startService';
import { openDeviceAlone, rowWith } from '@testing/storedRows';
import { openTestDevice } from '@testing/testDevice';
import { observable, runInAction, when } from 'mobx';
import moment from 'moment';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ISyncServiceType } from '../sync/ISyncService';
import { IWorkoutRecordServiceType } from './WorkoutRecordService';

/**
 * A start without a time is midnight UTC, and `open` sets the member's zone to UTC, so the day in
 * the text is the day under which the ride is listed.
 */
const ride = (id: string, start: string) => ({ id, memberId: 1, dateTime: moment.utc(start), isStable: true });

async function open() {
  const device = await openDeviceAlone({ tzdbIdentifier: 'UTC' });
  // The flags are observable, so a test can change them in `runInAction` and set off whatever
  // waits for them.
  const sync = observable({ isRidegradesRoleSyncInProgress: false, isRidegradesRoleSyncComplete: false });
  const resyncRide = vi.fn();
  // Rebound before the ride service is requested, so that the service finds this stub from its
  // construction onwards.
  device.container.rebind<object>(ISyncServiceType).toConstant(Object.assign(sync, { resyncRide }));
  const rides = device.container.get(IWorkoutRecordServiceType);
  const idsOn = (day: string) => rides.getWorkoutRecordsForDay(day).map(({ id }) => id);
  return { ...device, sync, resyncRide, rides, idsOn };
}

it('stores an edit before it sends the ride again, even against a later stamp', async () => {
  const { store, rides, idsOn, resyncRide } = await open();
  // The stored stamp of 2090 is later than the one the edit gets from the clock, yet the edit must
  // win.
  await store(workoutRecordTable, { ...ride('r', '2024-03-10T09:00'), updated: moment.utc('2090-01-01') });
  await rides.updateWorkoutRecordProps('r', { dateTime: moment.utc('2024-03-12T09:00'), notes: 'Windy' });
  expect([idsOn('2024-03-10'), idsOn('2024-03-12')]).toEqual([[], ['r']]);

  // The expectation runs inside the stub, at the moment of sending. If the row were not stored by
  // then, it would throw, and the update that awaits the stub would reject.
  resyncRide.mockImplementation(async () =>
    expect(await rides.fetch()).toMatchObject([{ isDeleted: true, notes: 'Windy' }]),
  );
  await rides.updateWorkoutRecordProps('r', { isDeleted: true }, true);
  expect(resyncRide).toHaveBeenCalledWith('r');
  // The day map still holds rides that are marked as deleted; the list for a day leaves them out.
  expect(idsOn('2024-03-12')).toEqual([]);
});

it('shows a ride as uploaded although the clock of the device runs ahead', async () => {
  const { store, rides } = await open();
  await store(workoutRecordTable, { ...ride('r', '2024-03-10'), updated: moment.utc('2024-03-10T10:05') });
  const cached = (await rides.get('r'))!;
  // This stamp is five minutes older than the stored one, as happens when the device's clock is
  // ahead of the web service's.
  const uploaded = { id: 'r', updated: moment.utc('2024-03-10T10:00'), isSynchronized: true };
  await rides.repository.update(uploaded, undefined, true);
  // The update went straight to the repository, so the cached ride can learn of it only by
  // announcement. If it never does, this wait runs into the test's time limit.
  await when(() => cached.isSynchronized);
});

it('rejects an edit that cannot be stored, and shows the ride as it was', async () => {
  const { store, rides, disk, resyncRide } = await open();
  await store(workoutRecordTable, ride('r', '2024-03-10'));
  // Lets rows be inserted but makes any update of a ride fail, so the transaction that stores the
  // edit rejects.
  await disk.database.executeSql(
    "CREATE TRIGGER full BEFORE UPDATE ON WorkoutRecord BEGIN SELECT RAISE(ABORT, 'full'); END",
  );
  await expect(rides.updateWorkoutRecordProps('r', { notes: 'Lost' }, true)).rejects.toThrow('full');
  // The ride in memory is changed only after the write has succeeded, so the lost note must not
  // show.
  expect(rides.entities.get('r')?.notes).toBeNull();
  expect(resyncRide).not.toHaveBeenCalled();
});

it('finds the earliest and the latest ride, also while another caller is loading', async () => {
  const { store, rides } = await open();
  // The later ride is stored first, so taking the last one stored would give the wrong answer.
  await store(workoutRecordTable, ride('b', '2024-03-12'), ride('a', '2024-03-10'));
  // Unloading first makes both calls below start from an empty service and overlap.
  rides.unloadService();
  const [, latest] = await Promise.all([rides.load(), rides.getLatestWorkoutRecord()]);
  expect(latest?.id).toBe('b');
  expect((await rides.minDate()).toISOString()).toBe('2024-03-10T00:00:00.000Z');
});

it("neither shows nor edits another rider's ride", async () => {
  const { store, rides, container } = await open();
  await store(workoutRecordTable, { ...ride('theirs', '2024-03-10'), memberId: 2 });
  await rides.load();
  // The service does not find the ride, so the edit returns quietly instead of rejecting. The
  // table is read directly below to show that nothing was written.
  await rides.updateWorkoutRecordProps('theirs', { isDeleted: true });
  expect([await rides.get('theirs'), await rides.batchGetByIds(['theirs']), rides.entityList]).toEqual([null, [], []]);
  expect(await container.get(WorkoutRecordRepository).find('theirs')).toMatchObject({ isDeleted: false });
});

it('forgets the rides of a rider who signs out, or who is followed by another', async () => {
  // Port 0 lets the operating system choose a free port.
  const service = await startService({ port: 0 });
  onTestFinished(() => service.stop());
  const { container, login } = await openTestDevice(service.apiAddress);
  const rides = container.get(IWorkoutRecordServiceType);
  await container.get(WorkoutRecordRepository).save(rowWith(workoutRecordTable, { id: 'r', memberId: 1001 }));

  // Each round signs the same rider in again and then leaves in another way: by signing out, or by
  // a second rider's login.
  for (const leave of [() => login.logout(), () => login.login('noor', 'down-the-far-side')]) {
    await login.login('robin', 'up-the-long-hill');
    await rides.load();
    expect(rides.entities.has('r')).toBe(true);
    await leave();
    await rides.load();
    // The list and the day map are checked together, since a ride left in either would show to the
    // next rider.
    expect([...rides.entityList, ...[...rides.workoutRecordDaysMap.values()].flat()]).toEqual([]);
  }
});

it('reads the table anew, once, when the synchronisation after a change of role has ended', async () => {
  const { store, rides, bus, sync, disk, idsOn } = await open();
  await store(workoutRecordTable, ride('gone', '2024-03-10'), ride('unsent', '2024-03-10'));
  // Deleted by plain SQL, which announces nothing, so the service can notice only by reading the
  // table again.
  await disk.database.executeSql("DELETE FROM WorkoutRecord WHERE id = 'gone'");
  const unload = vi.spyOn(rides, 'unloadService');
  // Sent twice on purpose: the two messages together may cause only one reload.
  await bus.publish({ type: MessageTypes.SyncExecuteRidegradesRole });
  await bus.publish({ type: MessageTypes.SyncExecuteRidegradesRole });
  runInAction(() => (sync.isRidegradesRoleSyncInProgress = true));
  // Waiting for a read gives a reload that comes too early the time to show itself.
  await rides.fetch();
  expect(unload).not.toHaveBeenCalled();

  runInAction(() => (sync.isRidegradesRoleSyncComplete = true));
  await when(() => rides.loaded);
  expect(idsOn('2024-03-10')).toEqual(['unsent']);
  expect(unload).toHaveBeenCalledOnce();
});
