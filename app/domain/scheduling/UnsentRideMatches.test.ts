/*
 * Finishes rides on a signed-in device, stores matches to planned activities with add, and lets
 * send or a full synchronisation deliver them. The outcome is read from the data of the test
 * service, not from the device, so a match counts only once the service holds it. Faults set on
 * the service refuse or delay a single write of an activity.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { robin, serviceForEachTest } from '@testing/service';
import { finishRide, signedInDevice, syncFully } from '@testing/synchronisation';
import { expect, it } from 'vitest';
import { PlannedActivity } from '../calendar/PlannedActivity';
import { CalendarSchedulingService } from './CalendarSchedulingService';
import { UnsentRideMatches } from './UnsentRideMatches';

const { current } = serviceForEachTest();

it('one that cannot be sent holds up no other', async () => {
  const device = await signedInDevice(current.service.apiAddress);
  const memberId = robin.member.Id;
  const unsent = device.container.get(UnsentRideMatches);
  const rides: string[] = [];
  for (const activityId of ['first', 'second']) {
    const activity = new PlannedActivity({ id: activityId, memberId, creatorId: memberId });
    await device.container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(activity);
    const { id } = await finishRide(device);
    await unsent.add({ rideId: id, activityId });
    rides.push(id);
  }
  const matched = () =>
    plannedActivitiesOf({ data: current.service.data, memberId })
      .all()
      .map(({ workoutRecordId }) => workoutRecordId);
  // The one fault hits the match of 'first', which was added first. Status 500 is an answer, so
  // the loop goes on to 'second', but it is not a status that drops a match, so 'first' stays
  // stored and send rejects at the end.
  current.service.faults.set('PUT v3/plannedactivities', { status: 500, times: 1 });
  await expect(unsent.send()).rejects.toThrow();
  expect(matched()).toEqual([null, rides[1]]);
  // Only the match of 'first' is left to send, and the fault is used up.
  await unsent.send();
  expect(matched()).toEqual(rides);
});

it('one that is sent while the rider edits the activity leaves the edit', async () => {
  const device = await signedInDevice(current.service.apiAddress);
  const memberId = robin.member.Id;
  const scheduling = device.container.get(CalendarSchedulingService);
  const unsent = device.container.get(UnsentRideMatches);
  const activity = new PlannedActivity({ id: 'planned', memberId, creatorId: memberId });
  await scheduling.addOrUpdatePlannedActivity(activity);
  const { id: rideId } = await finishRide(device);
  await unsent.add({ rideId, activityId: activity.id });
  current.service.faults.set('PUT v3/plannedactivities', { delay: 500, times: 1 });
  const known = activity.toJS();
  // The two changes overlap. Each is given with the state it started from, so the edit sends the
  // notes and the match sends the ride, and neither overwrites the other.
  await Promise.all([scheduling.addOrUpdatePlannedActivity({ ...known, notes: 'With Kim' }, known), unsent.send()]);
  const stored = plannedActivitiesOf({ data: current.service.data, memberId }).get(activity.id);
  expect(stored).toMatchObject({ notes: 'With Kim', workoutRecordId: rideId });
});

it('one that was made without a network keeps the activity from every other ride of its day', async () => {
  const device = await signedInDevice(current.service.apiAddress);
  const memberId = robin.member.Id;
  const dateTime = utcNow().subtract(1, 'day');
  // The day is taken in the member's time zone, where yesterday in UTC may be another date. The
  // activity then lies on the day of both rides.
  const date = toStoredDay(dateTime.clone().tz(device.members.timezoneId));
  const activity = new PlannedActivity({ id: 'planned', memberId, creatorId: memberId, date });
  await device.container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(activity);
  // The rides are sent in the order of their ids.
  for (const id of ['another', 'ridden-as-planned']) await finishRide(device, { id, dateTime });
  await device.container.get(UnsentRideMatches).add({ rideId: 'ridden-as-planned', activityId: activity.id });
  await syncFully(device);
  const stored = plannedActivitiesOf({ data: current.service.data, memberId }).get(activity.id);
  expect(stored?.workoutRecordId).toBe('ridden-as-planned');
});
