/*
 * Rides a planned workout on a test device against a test web service, and checks which planned
 * activity ends up with the ride and on which day, both on the device and on the service.
 * startPlanned sets each scene: it logs in, stores the planned activities, brings on a trouble and
 * starts the ride. The tests then pass time or discard, end the trouble and compare. The service
 * is polled, since synchronisation runs beside the test.
 */
import { setClockCorrection } from '@app/core/dates/clock';
import { DATE_ID_FORMAT } from '@app/core/dates/days';
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { PlannedActivityMatch } from '@app/domain/scheduling/PlannedActivityMatch';
import { addDays } from '@service/calendar/days';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { ManualTime } from '@testing/ManualTime';
import { installWorkout, loadRide, TEST_WORKOUT_ID } from '@testing/rides';
import { robin, serviceForEachTest } from '@testing/service';
import { syncFully } from '@testing/synchronisation';
import { newTestDisk, openTestDevice, restart, type TestDevice } from '@testing/testDevice';
import moment from 'moment-timezone';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { WorkoutPlayerControlMessageType as Control } from '../messages';

vi.setConfig({ testTimeout: 120_000 });
/** A device that lost the web service asks for it every few seconds, and a busy machine may need several tries. */
const patiently = { timeout: 60_000 };

const { current } = serviceForEachTest();

// At this instant it is the 10th west of Greenwich and the 11th far east of it.
beforeEach(() => void vi.setSystemTime('2025-03-10T20:00:00Z'));
afterEach(() => {
  vi.useRealTimers();
  setClockCorrection(0);
});

const online = (_device: TestDevice) => {};
/**
 * Both sides are cut: the device is told that its network is gone, and the service drops whatever
 * request still reaches it.
 */
const offline = ({ network }: TestDevice) => {
  network.setConnected(false);
  current.service.faults.set('*', { disconnects: true });
};

/**
 * The fail step is called without being awaited, so it must do its work before it returns. Only
 * recover may be asynchronous.
 */
type Step = (device: TestDevice) => unknown;
const troubles: [string, fail: Step, recover: Step][] = [
  ['online', online, online],
  [
    'offline',
    offline,
    ({ network }) => {
      // The faults go first, so that what the device sends on seeing its network again meets a
      // working service.
      current.service.faults.clear();
      network.setConnected(true);
    },
  ],
  [
    'while the web service fails',
    () => current.service.faults.set('PUT v3/plannedactivities', { status: 500 }),
    async (device) => {
      current.service.faults.clear();
      await syncFully(device);
    },
  ],
  [
    'with a restart before the network is back',
    offline,
    async (device) => {
      // What the device held only in memory is gone after the restart, so the change has to reach
      // the service from what was stored.
      current.service.faults.clear();
      await syncFully(await restart(device));
    },
  ],
];

/** Starts a ride of a workout that is planned this many days after the member's today. */
async function startPlanned(daysAhead: number, { zone = 'Pacific/Auckland', rival = '', fail = online } = {}) {
  const time = new ManualTime();
  const disk = await newTestDisk({ workouts: true });
  const device = await openTestDevice(current.service.apiAddress, disk, { configure: time.bindTo });
  const { container, members } = device;
  await device.login.login('robin', robin.password);
  vi.spyOn(members, 'timezoneId', 'get').mockReturnValue(zone);
  await installWorkout(device, [[60, 75, 'Steady']]);

  // Read in the mocked zone before fail can shift the clock: the 11th in Auckland, the 10th in Los
  // Angeles. Later counts of days start from it.
  const today = moment.tz(zone).format(DATE_ID_FORMAT);
  const memberId = members.current!.id;
  const dateOf = (day: number) => parseDay(today).add(day, 'days');
  const fields = { memberId, creatorId: memberId, workoutId: TEST_WORKOUT_ID };
  const activity = new PlannedActivity({ ...fields, name: 'Planned', date: dateOf(daysAhead) });
  const others = rival ? [new PlannedActivity({ ...fields, name: rival, date: dateOf(0) })] : [];
  for (const each of [...others, activity])
    await container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(each);

  // The trouble begins once the plan is stored and before the ride is loaded, so the match is made
  // under it while the plan itself is unaffected.
  fail(device);
  async function start({ id }: PlannedActivity) {
    const args = { workoutId: TEST_WORKOUT_ID, basedOnFtp: 200, plannedActivityIdToAssociate: id };
    const ride = await loadRide(device, time, args);
    await ride.send({ type: Control.Play });
    return ride;
  }
  const ride = await start(activity);

  const daysFromToday = (date: moment.MomentInput) => moment.utc(date).diff(moment.utc(today), 'days');
  async function planned() {
    await container.get(PlannedActivityMatch).idle;
    const stored = (await container.get(PlannedActivityRepository).find(activity.id))!;
    return { daysAhead: daysFromToday(dayIdOf(stored.date)), ride: stored.workoutRecordId };
  }
  /** The planned activities as the web service has them, as "Planned 2", with a tick where a ride was matched. */
  const onService = () =>
    plannedActivitiesOf({ data: current.service.data, memberId })
      .all()
      .map(({ name, date, workoutRecordId }) => `${name} ${daysFromToday(date)}${workoutRecordId ? ' ✓' : ''}`)
      .sort();
  // planned reads the first device's store, even after a restart has replaced that device, so the
  // outcome after recovery is judged by onService. startRival needs a rival to have been named.
  return { device, ride, startRival: () => start(others[0]!), planned, onService };
}

// A ride may be up to 6 days early. On the 11th in Auckland, a workout of the 17th is 6 days ahead
// and moves to the 11th. On the 10th in Los Angeles, one of the 17th is 7 days ahead and stays.
test.each([
  [0, 'Pacific/Auckland', true],
  [6, 'Pacific/Auckland', true],
  [1, 'America/Los_Angeles', true],
  [7, 'America/Los_Angeles', false],
  [-1, 'Pacific/Auckland', false],
])('a workout planned %i days ahead in %s is matched: %s', async (daysAhead, zone, isMatched) => {
  const { ride, planned } = await startPlanned(daysAhead, { zone });
  expect(await planned()).toEqual(isMatched ? { daysAhead: 0, ride: ride.id } : { daysAhead, ride: null });
});

describe('a ride that was started from the workout of another day is matched with that workout and no other', () => {
  test.each(troubles)('%s', async (_, fail, recover) => {
    // The rival stands on the day of the ride, where pairing by day alone could pick it. The check
    // before recover demands that the device already has the match in its own store.
    const { device, ride, planned, onService } = await startPlanned(2, { rival: 'Today', fail });
    await ride.pass(61);
    expect(await planned()).toEqual({ daysAhead: 0, ride: ride.id });
    await recover(device);
    await expect.poll(onService, patiently).toEqual(['Planned 0 ✓', 'Today 0']);
  });
});

test("today's workout is done today, also when another device has moved it during the ride", async () => {
  const { device, ride, onService } = await startPlanned(0, { fail: offline });
  const table = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
  const [planned] = table.all();
  // Written straight into the service's table, the move stays unknown to the device, which is
  // offline.
  table.set(planned!.id, { ...planned!, date: addDays(planned!.date, 2) });
  await ride.pass(61);
  current.service.faults.clear();
  device.network.setConnected(true);
  await expect.poll(onService, patiently).toEqual(['Planned 0 ✓']);
});

test.each([200, 1, -1, -40])(
  'a ride under a clock that is %i days ahead gets its own day and its planned workout',
  async (days) => {
    const start = Date.now();
    const fail = (device: TestDevice) => {
      offline(device);
      setClockCorrection(days * 86_400_000);
    };
    const { device, ride, planned, onService } = await startPlanned(2, { rival: 'Today', fail });
    await ride.pass(61);
    current.service.faults.clear();
    device.network.setConnected(true);
    await expect.poll(onService, patiently).toEqual(['Planned 0 ✓', 'Today 0']);
    await expect.poll(planned, patiently).toEqual({ daysAhead: 0, ride: ride.id });

    // A device with a new disk can know the ride only from the service. The list of one start also
    // rules out a second copy of the ride.
    const another = await openTestDevice(current.service.apiAddress, await newTestDisk({ workouts: true }));
    await another.login.login('robin', robin.password);
    for (const each of [device, another]) {
      await syncFully(each);
      const rides = each.container.get(WorkoutRecordService);
      await rides.load();
      expect(rides.entityList.map(({ dateTime }) => dateTime.toISOString())).toEqual([new Date(start).toISOString()]);
    }
  },
);

test("two of today's workouts, ridden under a clock that is days behind, return to today", async () => {
  const fail = (device: TestDevice) => {
    offline(device);
    setClockCorrection(-2 * 86_400_000);
  };
  const { device, ride, startRival, planned, onService } = await startPlanned(0, { rival: 'Other', fail });
  await ride.pass(61);
  await (await startRival()).pass(61);
  // The shifted clock makes it the 9th, so a workout of the 11th counts as 2 days early and moves
  // to the 9th, which is -2 from the real today.
  expect(await planned()).toEqual({ daysAhead: -2, ride: ride.id });
  current.service.faults.clear();
  device.network.setConnected(true);
  await expect.poll(onService, patiently).toEqual(['Other 0 ✓', 'Planned 0 ✓']);
  await expect.poll(planned, patiently).toEqual({ daysAhead: 0, ride: ride.id });
});

describe('after a ride is discarded, its planned workout returns to its own day', () => {
  test.each(troubles)('%s', async (_, fail, recover) => {
    // No fail is passed here: the match must have reached the service before the trouble begins,
    // or there would be nothing on it to take back.
    const { device, ride, planned, onService } = await startPlanned(2);
    await expect.poll(onService, patiently).toEqual(['Planned 0 ✓']);
    fail(device);
    await ride.send({ type: Control.Discard });
    expect(await planned()).toEqual({ daysAhead: 2, ride: null });
    await recover(device);
    await expect.poll(onService, patiently).toEqual(['Planned 2']);
  });
});
