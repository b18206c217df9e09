/*
 * Exercises the calendar through the service's requests: planned activities and their rides,
 * recurrences, annotations, tracked days and the first answer to a device. Each test sends its own
 * rows and then checks the answer or reads the rows again. Ids such as p1 and ride-1 recur, so the
 * tests count on starting without each other's rows.
 */
import { noorsToken, sentRide, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { workoutCatalogue } from '../catalogue/workouts';

/**
 * Planned activities come back from call with capitalised keys, and from read with camel-case
 * ones.
 */
const { call, read } = serviceForEachTest();

const DAY = '2025-06-02T00:00:00.000Z';
/**
 * The fields are spread last and may replace any default, the id too. Without another id, a second
 * call edits p1. The duration is written as days, hours, minutes and seconds, here 1 day and 1.5
 * hours, and comes back as 1.01:30:00.
 */
const plan = (fields: object = {}) =>
  call('PUT', 'v3/plannedactivities', {
    Id: 'p1',
    Created: DAY,
    Date: DAY,
    Duration: '01:01:30:00.000',
    MemberId: 1001,
    ...fields,
  });

it('keeps a planned activity for its owner, and frees it when its ride is deleted', async () => {
  await call('PUT', 'v4/workoutrecords', sentRide());
  const { body } = await plan({ TimeOfDay: '07:30:00', WorkoutRecordId: 'ride-1' });
  expect(body.Activities).toMatchObject([{ Id: 'p1', Date: DAY, Duration: '1.01:30:00', TimeOfDay: '07:30:00' }]);
  expect((await call('GET', 'v3/plannedactivities?ids=p1')).body).toEqual(body.Activities);

  // Deleting the ride clears only the link; the planned activity stays.
  await call('DELETE', 'v4/workoutrecords?id=ride-1');
  expect(await read('v3/plannedactivities?ids=p1')).toMatchObject([{ workoutRecordId: null }]);
  // Another member's token is refused even though the query names the true owner.
  expect((await call('DELETE', 'v3/plannedactivities?id=p1&memberid=1001', undefined, noorsToken)).status).toBe(403);
  expect((await call('DELETE', 'v3/plannedactivities?id=p1&memberid=1001')).body.Annotations.AddedOrModified).toEqual(
    [],
  );
  expect(await read('v3/plannedactivities')).toEqual([]);
});

it('matches a ride that is resumed and ridden on once it is long enough, but not again after the rider has unmatched it', async () => {
  const DateTime = '2025-06-02T10:00:00.000Z';
  // Total and active time differ by the skipped minutes: ride(50, 35) lasts 50 minutes, of which
  // 15 are active. Each call sends the same ride again, grown longer.
  const ride = (minutes: number, skipped = 0) => {
    const [Duration, ActiveDuration] = [minutes, minutes - skipped].map((each) => `00:00:${each}:00.000`);
    return call(
      'PUT',
      'v4/workoutrecords',
      sentRide({ DateTime, Duration, ActiveDuration }, { seconds: 60 * minutes }),
    );
  };
  const matchedRide = async () => (await read('v3/plannedactivities?ids=p1'))[0].workoutRecordId;
  await plan({ Duration: '00:01:00:00.000' });
  await ride(10);
  expect(await matchedRide()).toBeNull();
  // Against 60 planned minutes, 15 active ones are too few, though the ride lasted 50. The next
  // one has 35 and is matched.
  await ride(50, 35);
  expect(await matchedRide()).toBeNull();
  await ride(55, 20);
  expect(await matchedRide()).toBe('ride-1');

  // An explicit null is how the rider unmatches. The 58 minutes that follow would be long enough,
  // yet must not bring the match back.
  await plan({ Duration: '00:01:00:00.000', WorkoutRecordId: null });
  await ride(58);
  expect(await matchedRide()).toBeNull();
});

it('gives a planned workout whose ride never arrived, or broke off, to the next and longer ride of that workout', async () => {
  const ride = (Id: string, minutes: number) => {
    const Duration = `00:00:${minutes}:00.000`;
    const fields = { Id, WorkoutId: 20602, DateTime: '2025-06-02T10:00:00.000Z', Duration, ActiveDuration: Duration };
    return call('PUT', 'v4/workoutrecords', sentRide(fields, { seconds: minutes * 60 }));
  };
  const matchedRide = async () => (await read('v3/plannedactivities?ids=p1'))[0].workoutRecordId;
  // The activity names a ride that the service never received, which must not keep others from
  // taking its place.
  await plan({ WorkoutId: 20602, WorkoutRecordId: 'on-a-dead-phone', Duration: '00:01:00:00.000' });
  // Twelve of 60 minutes suffice here, because the ride and the plan name the same workout. A ride
  // of 11 minutes does not replace it, but one of 58 does. After that the match is settled, and
  // even 59 minutes change nothing.
  await ride('broken-off', 12);
  expect(await matchedRide()).toBe('broken-off');
  await ride('shorter', 11);
  expect(await matchedRide()).toBe('broken-off');
  await ride('whole', 58);
  expect(await matchedRide()).toBe('whole');
  await ride('second', 59);
  expect(await matchedRide()).toBe('whole');
});

it('turns a workout into its outside version or an open ride, and back; a preview stores nothing', async () => {
  const { id, outsideEquivalentId } = workoutCatalogue()
    .workouts.all()
    .find((workout) => workout.outsideEquivalentId)!;
  await plan({ WorkoutId: id });
  const toggle = async (type: number, isPreview = false) =>
    (await call('POST', `v3/plannedactivities/p1/toggle/${type}`, isPreview)).body.Activity;
  // A preview answers with the outside version, while the row read next still names the original
  // workout.
  expect(await toggle(1, true)).toMatchObject({ WorkoutId: outsideEquivalentId });
  expect(await read('v3/plannedactivities?ids=p1')).toMatchObject([{ workoutId: id }]);
  await toggle(1);
  expect(await toggle(3)).toMatchObject({ WorkoutId: outsideEquivalentId, OpenType: 1 });
  // The way back has to lead from the outside workout to the original id, and to reset the open
  // type as well.
  expect(await toggle(0)).toMatchObject({ WorkoutId: id, OpenType: 0 });
});

it('splits a recurrence at the changed occurrence, and returns its template untouched', async () => {
  // The template has one capitalised key and one in camel case. Both are expected back as they
  // were sent, so a conversion of keys must not reach into it.
  const weekly = {
    Id: 'r1',
    Created: DAY,
    StartDate: DAY,
    RecurType: 2,
    RecurEvery: 1,
    TemplateType: 0,
    DataTemplate: { Name: 'Old', groupWorkoutRoomId: null },
  };
  await call('POST', 'v2/calendarrecurrences', weekly);
  const changed = { ...weekly, StartDate: '2025-06-17T00:00:00.000Z', DataTemplate: { Name: 'New' } };
  const { body } = await call(
    'PUT',
    'v2/calendarrecurrences/thisandfuture?originalDate=2025-06-16T00:00:00.000Z',
    changed,
  );
  // The old series ends on June 15, the day before the original date of the changed occurrence.
  // The new one has its own id and starts on the moved day, June 17.
  expect((await call('GET', `v2/calendarrecurrences?ids=r1,${body.Id}`)).body).toMatchObject([
    { ...weekly, EndDate: '2025-06-15T00:00:00.000Z' },
    { StartDate: changed.StartDate, EndDate: null, DataTemplate: changed.DataTemplate },
  ]);
});

it("deletes a group's annotations of one type", async () => {
  const note = {
    created: DAY,
    date: DAY,
    duration: '03:00:00:00.000',
    plannedActivityGroupId: 'g1',
    data: { IsTri: false },
  };
  await call('PUT', 'v4/annotations', { ...note, id: 'kept', typeId: 5 });
  await call('PUT', 'v4/annotations', { ...note, id: 'gone', typeId: 4 });
  await call('DELETE', 'v4/annotations?groupId=g1&typeId=4');
  // An array must match in length too, so this also proves that the other annotation is gone.
  expect(await read('v4/annotations?ids=kept,gone')).toMatchObject([
    { id: 'kept', duration: '3.00:00:00', data: note.data },
  ]);
});

it('keeps tracked days for their owner alone', async () => {
  const day = {
    id: 1_750_000_000_000,
    date: DAY,
    periodFlowId: 2,
    symptoms: [{ id: 1, category: 'a', subcategory: 'b', description: 'c' }],
  };
  await call('PUT', 'v1/symptomtracking', day);
  expect(await read(`v1/symptomtracking?ids=${day.id}`)).toMatchObject([day]);
  expect(await read('v1/symptomtracking', noorsToken)).toEqual([]);
});

it('names for a first start what lies around today, and the planned year on either side', async () => {
  const dayIn = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10);
  await plan({ Id: 'old', Date: '2015-06-02' });
  await plan({ Id: 'last-year', Date: dayIn(-350) });
  await plan({ Id: 'near', Date: dayIn(0) });
  await plan({ Id: 'next-year', Date: dayIn(350) });
  const answer = await read('v1/prime');
  expect(answer).toMatchObject({
    plannedActivities: [{ id: 'last-year' }, { id: 'near' }, { id: 'next-year' }],
    activities: [],
  });
  // The range spans only eight weeks, so the planned activities 350 days away are named although
  // they lie outside it.
  const [start, end] = answer.range.map(Date.parse);
  expect((end - start) / 86_400_000).toBe(56);
});
