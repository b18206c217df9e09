/*
 * Runs the calendar and ride endpoints against the test service instead of mocked answers. Each
 * test first writes data through call, then uses an endpoint from the container of a logged-in
 * device, and checks either its answer or what read finds afterwards. The login in beforeEach has
 * to come first, since the endpoints are taken from that device's container.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import { robin, sentRide, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import moment from 'moment';
import { beforeEach, expect, it } from 'vitest';
import { WorkoutRecordEndpoint } from '../rides/rideEndpoints';
import { CalendarRecurrenceEndpoint, type CalendarRecurrenceModel } from '../scheduling/CalendarRecurrenceEndpoint';
import { PlannedActivityEndpoint } from './calendarEndpoints';

const { call, current, read } = serviceForEachTest();
const MONDAY = '2025-06-02T00:00:00.000Z';

let container: Awaited<ReturnType<typeof openTestDevice>>['container'];

beforeEach(async () => {
  const device = await openTestDevice(current.service.apiAddress);
  await device.login.login(robin.member.Username, robin.password);
  ({ container } = device);
});

it("moves a group workout to its new start on the rider's clock", async () => {
  const planned = { id: 'group', created: MONDAY, date: MONDAY, duration: '01:00:00', groupWorkoutRoomId: 'room' };
  await call('PUT', 'v3/plannedactivities', planned);
  const endpoint = container.get(PlannedActivityEndpoint);
  // The rider's clock is two hours ahead of UTC here, so 22:30 on 10 June is 00:30 on the 11th.
  // Date and time of day must therefore both change.
  const start = moment.utc('2025-06-10T22:30:00Z');
  await endpoint.updateGroupWorkout('room', start);
  const [moved] = await read('v3/plannedactivities?ids=group');
  expect(moved).toMatchObject({ date: '2025-06-11T00:00:00.000Z', timeOfDay: '00:30:00' });
  // A room that no planned activity belongs to is an error, not a silent success.
  await expect(endpoint.updateGroupWorkout('another', start)).rejects.toThrow('404');
});

it('changes a series from one occurrence on', async () => {
  const weekly = { Id: 'r1', Created: MONDAY, StartDate: MONDAY, RecurType: 2, RecurEvery: 1, TemplateType: 0 };
  await call('POST', 'v2/calendarrecurrences', { ...weekly, DataTemplate: { Name: 'Old' } });
  const changed = { ...weekly, StartDate: '2025-06-17T00:00:00.000Z', DataTemplate: { Name: 'New' } };
  // The split falls on 16 June, so the old series ends the day before, on the 15th. The new one
  // keeps its own start on the 17th, has no end and gets a new id, which the answer supplies.
  const { data } = await container
    .get(CalendarRecurrenceEndpoint)
    .putThisAndFuture(changed as unknown as CalendarRecurrenceModel, parseDay('2025-06-16'));
  expect(await read(`v2/calendarrecurrences?ids=r1,${data.Id}`)).toMatchObject([
    { endDate: '2025-06-15T00:00:00.000Z' },
    { startDate: changed.StartDate, endDate: null },
  ]);
});

it('finds the rides of workouts', async () => {
  for (const [Id, WorkoutId] of Object.entries({ one: 20401, two: 20402, three: 20403 })) {
    await call('PUT', 'v4/workoutrecords', sentRide({ Id, WorkoutId }, { seconds: 20 }));
  }
  // Workout 20402 is left out of the request, so its ride must not come back. The ids are sorted
  // because the order of the answer is not part of the check.
  const { data } = await container.get(WorkoutRecordEndpoint).getByWorkoutIds([20401, 20403]);
  expect(data.map(({ Id }) => Id).toSorted()).toEqual(['one', 'three']);
});
