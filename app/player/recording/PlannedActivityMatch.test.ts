import { DATE_ID_FORMAT } from '@app/core/dates/days';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import { dayIdOf } from '@app/domain/calendar/calendarDays';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { plannedActivitiesOf } from '@service/calendar/PlannedActivity';
import { ManualTime } from '@testing/ManualTime';
import { installWorkout, loadRide, storedRide, TEST_WORKOUT_ID } from '@testing/rides';
import { robin, serviceForEachTest } from '@testing/service';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import moment from 'moment-timezone';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WorkoutPlayerControlMessageType as Control } from '../messages';
import { PlannedActivityMatch } from './PlannedActivityMatch';

vi.setConfig({ testTimeout: 30_000 });

const { current } = serviceForEachTest();

// At this instant it is the 10th west of Greenwich and the 11th far east of it.
beforeEach(() => void vi.setSystemTime('2025-03-10T20:00:00Z'));
afterEach(() => void vi.useRealTimers());

/** Starts a ride of a workout that is planned so many days from the member's today. */
async function startPlanned(daysAhead: number, { isOnline = true, zone = 'Pacific/Auckland', hasTwin = false } = {}) {
  const time = new ManualTime();
  const disk = await newTestDisk({ workouts: true });
  const device = await openTestDevice(current.service.apiAddress, disk, { configure: time.bindTo });
  const { container, members } = device;
  await device.login.login('robin', robin.password);
  vi.spyOn(members, 'timezoneId', 'get').mockReturnValue(zone);
  await installWorkout(device, [[60, 75, 'Steady']]);

  const today = moment.tz(zone).format(DATE_ID_FORMAT);
  const memberId = members.current!.id;
  const date = moment.utc(today).add(daysAhead, 'days');
  const fields = { date, memberId, creatorId: memberId, name: 'Planned', workoutId: TEST_WORKOUT_ID };
  const activity = new PlannedActivity(fields);
  for (const each of hasTwin ? [new PlannedActivity(fields), activity] : [activity])
    await container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(each);

  device.network.setConnected(isOnline);
  const args = { workoutId: TEST_WORKOUT_ID, basedOnFtp: 200, plannedActivityIdToAssociate: activity.id };
  const ride = await loadRide(device, time, args);
  await ride.send({ type: Control.Play });
  async function planned() {
    await container.get(PlannedActivityMatch).idle;
    const stored = (await container.get(PlannedActivityRepository).find(activity.id))!;
    return {
      daysAhead: moment.utc(dayIdOf(stored.date)).diff(moment.utc(today), 'days'),
      ride: stored.workoutRecordId,
    };
  }
  const pairedOnService = () =>
    plannedActivitiesOf({ data: current.service.data, memberId })
      .all()
      .filter(({ workoutRecordId }) => workoutRecordId === ride.id)
      .map(({ id }) => id);
  return { device, ride, activity, planned, pairedOnService };
}

test.each([
  [0, 'Pacific/Auckland', true],
  [6, 'Pacific/Auckland', true],
  [1, 'America/Los_Angeles', true],
  [7, 'America/Los_Angeles', false],
  [-1, 'Pacific/Auckland', false],
])('a workout planned %i days ahead in %s is paired: %s', async (daysAhead, zone, isPaired) => {
  const { ride, planned } = await startPlanned(daysAhead, { zone });
  expect(await planned()).toEqual(isPaired ? { daysAhead: 0, ride: ride.id } : { daysAhead, ride: null });
});

test.each([true, false])(
  'the web service learns which of two like workouts was loaded (online: %s)',
  async (isOnline) => {
    const { device, ride, activity, planned, pairedOnService } = await startPlanned(0, { isOnline, hasTwin: true });
    await planned();
    device.network.setConnected(true);
    await expect.poll(pairedOnService, { timeout: 20_000 }).toEqual([activity.id]);
    await ride.send({ type: Control.Discard });
    await planned();
    expect(pairedOnService()).toEqual([]);
  },
);

test('a discarded ride gives the workout back to its day', async () => {
  const { ride, planned } = await startPlanned(3);
  await planned();
  await ride.send({ type: Control.Discard });
  expect(await planned()).toEqual({ daysAhead: 3, ride: null });
});

test('offline the ride is recorded all the same, and paired when the network is back', async () => {
  const { device, ride, planned } = await startPlanned(3, { isOnline: false });
  await ride.pass(10);
  expect((await storedRide(device, ride.id)).workoutData).toHaveLength(11);
  expect(await planned()).toEqual({ daysAhead: 3, ride: null });
  device.network.setConnected(true);
  await expect.poll(planned, { timeout: 20_000 }).toEqual({ daysAhead: 0, ride: ride.id });
});

test('offline a ride is discarded all the same', async () => {
  const { device, ride, planned } = await startPlanned(0, { isOnline: false });
  expect(await planned()).toEqual({ daysAhead: 0, ride: ride.id });
  await ride.send({ type: Control.Discard });
  expect(await planned()).toEqual({ daysAhead: 0, ride: null });
  expect((await storedRide(device, ride.id)).record).toMatchObject({ isDeleted: true });
});
