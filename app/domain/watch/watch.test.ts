/*
 * Tests the watch and notification services against a scripted iPhone. The first group opens a
 * device alone and checks refusals, the order of changes, and which permission results are stored.
 * The second signs in to a test service, lets the synchronisation settle, and then counts the
 * pushes that follow each change of the plan, the FTP or the permission. Those counts rely on
 * faked timeouts, so that the push delay passes without waiting.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { todayOf } from '@app/core/dates/StoredDay';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { DbContext } from '@app/data/context/DbContext';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { externalWorkoutLedgerItemTable } from '@app/data/tables/externalWorkoutTables';
import { fitnessThresholdTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { ScriptedIphone } from '@testing/ScriptedIphone';
import { robin, sam, serviceForEachTest } from '@testing/service';
import { openDeviceAlone, storeOn } from '@testing/storedRows';
import { untilIdle } from '@testing/synchronisation';
import { openTestDevice } from '@testing/testDevice';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { AppleActivitiesEndpoint, PUSH_DELAY } from './AppleWorkoutEventManager';
import { AppleWorkoutService } from './AppleWorkoutService';
import { PushNotificationService } from './PushNotificationService';

vi.setConfig({ testTimeout: 60_000 });
// `openIphone` returns with faked timeouts, which would otherwise stay in force for the next test.
afterEach(() => void vi.useRealTimers());

/**
 * For results that nobody awaits, such as the settings that the service writes in the background.
 * It gives up after 30 seconds, inside the test limit of 60, and the assertion made on it must be
 * awaited.
 */
const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 30_000 });

async function openAlone(iphone?: ScriptedIphone) {
  // Without an iPhone nothing is installed on the device, which gives the browser case below.
  const device = await openDeviceAlone({}, { configure: iphone?.install });
  return { ...device, watch: device.container.get(AppleWorkoutService) };
}

describe('the watch service', () => {
  test.each([
    ['a browser', undefined],
    ['iOS 16', new ScriptedIphone('16.7.2')],
  ])('changes nothing in %s', async (_, iphone) => {
    const { watch, settings } = await openAlone(iphone);
    for (const change of [watch.pushWorkout(1), watch.pushPlannedWorkouts(), watch.removeAllWorkouts()])
      await expect(change).rejects.toThrow('not allowed');
    expect(iphone?.changes ?? []).toEqual([]);
    // The date still begins with 1970, so the refused push has not stored the present time.
    expect(settings.value(MemberSettingKey.WorkoutKitPushDate)).toMatch(/^1970/);
  });

  test('runs changes one at a time, and goes on after one has failed', async () => {
    const iphone = new ScriptedIphone(17);
    const { watch } = await openAlone(iphone);
    let release = () => {};
    // Holds the first change until `release` is called. The failure that is scripted next then
    // falls on the second change, as the expected outcomes show.
    iphone.obstacles.push(() => new Promise((resolve) => (release = resolve)));
    iphone.failNext();
    const outcomes = Promise.allSettled([watch.pushWorkout(7), watch.removeAllWorkouts(), watch.pushPlannedWorkouts()]);
    // This read does not wait in the queue, so it is answered while the first change still hangs.
    // The empty list after it shows that no later change has overtaken the first.
    await watch.getWkAuthorizationState();
    expect(iphone.changes).toEqual([]);
    release();
    expect((await outcomes).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
    // The failed removal leaves no entry; the workout with id 7 and the planned push appear in the
    // order of the calls.
    expect(iphone.changes).toEqual([7, 'planned']);
  });

  test('stores a state that it refuses', async () => {
    const iphone = new ScriptedIphone();
    iphone.permission = 'restricted';
    const { watch, settings } = await openAlone(iphone);
    await expect(watch.getWkAuthorizationState()).rejects.toThrow("unknown or unhandled auth state 'restricted'");
    // The service rejects without waiting for the write, so the setting has to be polled.
    await eventually(() => settings.value(MemberSettingKey.WorkoutKitAuthState)).toBe('restricted');
  });

  test('asks for Health once, even if the request fails', async () => {
    const iphone = new ScriptedIphone();
    const { watch, settings } = await openAlone(iphone);
    // Makes the Health request itself fail. The service must then still start the observer, with
    // the same date that it stores.
    iphone.failNext();
    await watch.checkHealthKitPermissions();
    expect(iphone.observesHealthSince).not.toBeNull();
    await eventually(() => settings.value(MemberSettingKey.HealthKitRequestDate)).toBe(iphone.observesHealthSince);
    await watch.checkHealthKitPermissions();
    // The scripted iPhone has not counted the failed request, so 0 shows that the second call did
    // not ask again.
    expect(iphone.healthRequests).toBe(0);
  });

  test("gives the log archiver the module's logs", async () => {
    const { bus } = await openAlone(new ScriptedIphone());
    // The answer arrives through the `reply` function that the bus hands to the service's
    // subscriber.
    const reply = await bus.publish({ type: MessageTypes.ProcessIosLogs }, { wait: {} });
    expect(reply).toMatchObject({ paths: ['/logs/watch.log', '/logs/health.log'] });
  });
});

describe('a signed-in iPhone', () => {
  const { current } = serviceForEachTest();
  const [OUTSIDE, INSIDE] = [1, 2];

  async function openIphone(permission: string) {
    const iphone = new ScriptedIphone();
    iphone.permission = permission;
    // The order matters: sign in, synchronise, and wait for the first push and for idleness, so
    // that later counts start from a quiet device.
    const device = await openTestDevice(current.service.apiAddress, undefined, { configure: iphone.install });
    await device.login.login('sam', sam.password);
    await device.sync.syncFull();
    // On a busy machine, the push that follows what the synchronisation has stored may have come too.
    await eventually(() => iphone.changes).toContain('planned');
    await eventually(() => device.settings.value(MemberSettingKey.PushNotificationAuthStatus)).toBe('notDetermined');
    await untilIdle(device);
    const memberId = device.members.loggedInMember.id;
    const store = storeOn(device);
    await store(workoutTable, { id: OUTSIDE, type: OUTSIDE_WORKOUT_TYPE_ID }, { id: INSIDE });
    // Ties the planned activity "on-watch" to an external workout, so the tests can move and
    // delete one that the watch already holds.
    await store(externalWorkoutLedgerItemTable, { id: 'item', memberId, plannedActivityId: 'on-watch' });
    // Offline from here on, so that no synchronisation with the service adds changes to those that
    // a test makes.
    device.network.setConnected(false);
    // Comes last because the steps above run in real time. Only the timeouts are faked; dates
    // still follow the real clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

    /** Counts the pushes that follow what happens. */
    async function pushesAfter(happen: () => unknown): Promise<number> {
      const before = iphone.changes.length;
      await happen();
      // The manager's two queries are answered before these are.
      for (let query = 0; query < 3; query++) await device.container.get(DbContext).workouts.take(1).toArrayAsync();
      // Lets the delay run out at once, so that a push which is waiting happens before the count
      // is taken.
      await vi.advanceTimersByTimeAsync(PUSH_DELAY);
      return iphone.changes.length - before;
    }
    // The date is counted from the member's own today, so -1 is yesterday whenever the test runs.
    const plan = (id: string, workoutId: number, inDays: number) =>
      store(plannedActivityTable, { id, memberId, workoutId, date: todayOf(device.members).add(inDays, 'days') });
    const changeFtp = () => store(fitnessThresholdTable, { id: 1, memberId, value: 250 });
    return { ...device, iphone, pushesAfter, plan, changeFtp };
  }

  test('pushes after the changes that concern the watch', async () => {
    const { container, pushesAfter, plan, changeFtp } = await openIphone('authorized');
    const remove = (id: string) => container.get(DbContext).plannedActivities.deleteById(id);
    // The entries run from top to bottom and build on each other: "a" moves from date to date,
    // ends as an inside workout, and is deleted as such. Reordering them changes the counts.
    const pushes = {
      burst: await pushesAfter(() =>
        Promise.all([plan('a', OUTSIDE, 0), plan('b', OUTSIDE, 1), plan('c', OUTSIDE, 2)]),
      ),
      yesterday: await pushesAfter(() => plan('a', OUTSIDE, -1)),
      twoDaysAgo: await pushesAfter(() => plan('a', OUTSIDE, -2)),
      inSevenDays: await pushesAfter(() => plan('a', OUTSIDE, 7)),
      inEightDays: await pushesAfter(() => plan('a', OUTSIDE, 8)),
      inside: await pushesAfter(() => plan('a', INSIDE, 1)),
      movedAway: await pushesAfter(() => plan('on-watch', OUTSIDE, 30)),
      deleted: await pushesAfter(() => remove('a')),
      deletedFromWatch: await pushesAfter(() => remove('on-watch')),
      newFtp: await pushesAfter(changeFtp),
    };
    // Three plans within one delay give one push. Dates from yesterday to seven days ahead count,
    // while -2 and 8 do not. For "on-watch" the date is no obstacle: moving it 30 days ahead and
    // deleting it each give a push.
    expect(pushes).toEqual({
      burst: 1,
      yesterday: 1,
      twoDaysAgo: 0,
      inSevenDays: 1,
      inEightDays: 0,
      inside: 0,
      movedAway: 1,
      deleted: 0,
      deletedFromWatch: 1,
      newFtp: 1,
    });
  });

  test('follows the permission, and pushes at least once a day', async () => {
    // While the permission is denied, neither a new FTP nor activating the app leads to a push.
    const { iphone, bus, settings, pushesAfter, changeFtp } = await openIphone('denied');
    const activate = () => bus.publish({ type: MessageTypes.AppActivated });
    expect(await pushesAfter(changeFtp)).toBe(0);
    expect(await pushesAfter(activate)).toBe(0);
    iphone.setPermission('authorized');
    expect(await pushesAfter(activate)).toBe(1);
    expect(settings.value(MemberSettingKey.WorkoutKitAuthState)).toBe('authorized');
    expect(await pushesAfter(changeFtp)).toBe(1);
    // The push just made has renewed the push date, so another activation adds none.
    expect(await pushesAfter(activate)).toBe(0);
    // Puts the last push 25 hours back, just over a day, which makes the next activation push
    // again.
    await settings.addOrUpdate(MemberSettingKey.WorkoutKitPushDate, utcNow().subtract(25, 'hours').toISOString());
    expect(await pushesAfter(activate)).toBe(1);
  });

  test('registers for notifications and shows those with a message', async () => {
    const iphone = new ScriptedIphone();
    const { container, login, notices, logs } = await openTestDevice(current.service.apiAddress, undefined, {
      configure: iphone.install,
    });
    await login.login('robin', robin.password);
    const push = container.get(PushNotificationService);
    const listener = vi.fn();
    push.addRegistrationListener(listener);
    // The service fails once: the first registration is logged and reaches no listener, and the
    // second is accepted.
    current.service.faults.set('v1/notifications/devices/apple/scripted-iphone', { status: 500, times: 1 });
    push.configurePushNotifications();
    await eventually(() => logs.join()).toContain('Not registered');
    expect(listener).not.toHaveBeenCalled();
    push.configurePushNotifications();
    await eventually(() => listener.mock.calls).toHaveLength(1);

    // Has no message and must leave no notice; the list below matches only if it holds exactly one
    // entry.
    iphone.pushConfiguration?.onNotification({ data: { action: 'quiet' } });
    iphone.pushConfiguration?.onNotification({ data: { action: 'sync', message: 'New plan' } });
    expect(notices).toMatchObject([{ title: 'Velantor', message: 'sync action received' }]);
    expect((await container.get(AppleActivitiesEndpoint).getPlanned()).data).toEqual([]);
  });
});
