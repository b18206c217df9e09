/*
 * Tests the resources for rides and other activities through whole requests, so that storage,
 * conversion and ownership are covered together. Each test sends a ride under the id `ride-1`, and
 * several look at it through another resource than the one that took it. Answers to `call` have
 * their names in Pascal case and those to `read` in camel case, which is why the same ride is
 * spelled in two ways.
 */
import { ActivityType } from '@app/core/enumerations';
import { toEntity, type WorkoutRecordModel } from '@app/domain/rides/workoutRecordModel';
import { cyclingPointModelMapper, toCyclingData } from '@app/formats/ride-file/rideDataModels';
import { noorsToken, robin, sentRide, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { toPascalCase } from '../server/keyCase';

const { call, read, current } = serviceForEachTest();
const upload = (ride = sentRide()) => call('PUT', 'v4/workoutrecords', ride);
/**
 * Asks for a single id, so the ride is the first element. It is undefined if the ride is not
 * there.
 */
const readRecord = async () => (await call('GET', 'v4/workoutrecords?ids=ride-1&i2=true')).body[0];

it('serves a ride that was sent, as a workout record and as an activity with the same stamp', async () => {
  // Has to come before the upload, while the rider has no activity yet.
  expect(await read('v1/career/has-internal-activity')).toEqual({ any: false });
  const { body: answer } = await upload();
  const stubs = [{ id: 'ride-1', updated: answer.Updated }];
  expect([await read('v4/workoutrecords?i2=true'), await read('v1/activities')]).toEqual([stubs, stubs]);
  expect(await read('v1/career/has-internal-activity')).toEqual({ any: true });

  const model = await readRecord();
  expect(model).toMatchObject({ Duration: '00:10:00', ActiveDuration: 598, MemberId: 1001, ActivityType: 1 });
  // Channels that the ride lacks must be there as null: `toEqual` would let an undefined one pass
  // for a missing one, but not for null.
  expect(model.Data.WorkoutDataPoints[1]).toEqual({
    T: 1,
    W: 200,
    A: 200,
    C: 90,
    H: null,
    S: 30.5,
    D: 0,
    Time: null,
    Lat: null,
    Lng: null,
    Alt: null,
    Status: null,
  });
  // The stress fits 598 seconds at 200 watts with an FTP of 250: the intensity is 0.8, and 598 /
  // 3600 * 0.8² * 100 is about 10.6.
  expect(toEntity(model)).toMatchObject({ isOutside: false, hasPowerData: true, tss: 11, excludeFromPRs: false });
  // Uses the app's own conversion, so the test fails if a device could not read the answer.
  const data = toCyclingData(model, model.OriginalFtp)!;
  expect(data).toMatchObject({
    sparseCourseData: [
      { seconds: 0, ftpPercent: 80 },
      { seconds: 600, ftpPercent: 80 },
    ],
    extendIntervals: [{ start: 60, duration: 30 }],
    intervalData: [{ name: 'Workout', end: 600, averagePower: 200 }],
  });

  const [activity] = await read('v1/activities?ids=ride-1');
  expect(activity).toMatchObject({ type: 1, duration: '00:10:00', isExternal: false, intervals: [{ endTick: 600 }] });
  // Both forms of the ride must lead a device to the same seconds.
  expect(cyclingPointModelMapper.mapFromAll(activity.data.workoutDataPoints)).toEqual(data.workoutData);
});

it('serves rides with the seconds that came last, also from the data file of an older version', async () => {
  await upload();
  await upload(sentRide({ Id: 'ride-2' }, { seconds: 300 }));
  // Sends `ride-1` a second time, now longer. Tick 0 counts as well, so 700 seconds make 701
  // points.
  await upload(sentRide({}, { seconds: 700 }));
  const pull = async () => (await call('GET', 'v4/workoutrecords?ids=ride-1,ride-2,ride-3')).body;
  const rides = await pull();
  expect(rides.map(({ Id, Data }: WorkoutRecordModel) => [Id, Data!.WorkoutDataPoints.length])).toEqual([
    ['ride-1', 701],
    ['ride-2', 301],
  ]);
  // Without its prepared row, the ride has to be served from what else is stored, and must come
  // out the same.
  current.service.data.table(`PreparedRecording/${robin.member.Id}`).delete('ride-1');
  expect(await pull()).toEqual(rides);
  const [inCamelCase] = await read('v4/workoutrecords?ids=ride-1');
  expect(toPascalCase(inCamelCase)).toEqual(rides[0]);
  expect((await call('GET', 'v4/workoutrecords?ids=ride-3')).body).toEqual([]);
});

it('works the stress out again after an edit, and keeps that when the device sends the ride again', async () => {
  const { body: first } = await upload();
  const { body: edited } = await call('POST', 'v4/workoutrecords', { id: 'ride-1', ftp: 200, notes: 'Hot' });
  // 598 seconds at FTP.
  expect(edited.Tss).toBe(17);
  // Compared in whole seconds, so a stamp that is later by a few milliseconds only would fail.
  expect(Math.floor(Date.parse(edited.Updated) / 1000)).toBeGreaterThan(Math.floor(Date.parse(first.Updated) / 1000));
  // The edit changes `Ftp` alone. `OriginalFtp` stays at the 250 that the ride was ridden with.
  expect(await readRecord()).toMatchObject({ Notes: 'Hot', Ftp: 200, OriginalFtp: 250, UseInTssScore: true });
  expect((await upload(sentRide({ Ftp: 200, Notes: 'Hot' }))).body.Tss).toBe(17);
  // Another device has ridden on, and its file still counts with the first FTP.
  const whole = { Duration: '00:00:20:00.000', ActiveDuration: '00:00:20:00.000', Tss: 21 };
  // The file's 21 comes from an FTP of 250: 1200 / 3600 * 0.8² * 100 is about 21.3. With the
  // edited FTP of 200 the intensity is 1, which gives 33.
  expect((await upload(sentRide({ Ftp: 200, ...whole }, { seconds: 1200 }))).body.Tss).toBe(33);

  // A stress value that the rider enters replaces the one worked out, and leaves the FTP alone.
  await call('POST', 'v1/activities/ride-1', { stressEstimateType: 1, stressEstimateValue: 40 });
  expect(await readRecord()).toMatchObject({ Tss: 40, Ftp: 200 });
});

it('keeps the columns of a ride that a device of an older version does not know, and empties those that it does', async () => {
  await upload(sentRide({ PowerSource: 'Trainer', PostRideFtp: 260, Notes: 'With Tom' }));
  // Names `PowerSource` with null, which empties it, but leaves `PostRideFtp` out, which keeps the
  // 260.
  await upload(sentRide({ PowerSource: null, Notes: 'Alone' }));
  expect(await readRecord()).toMatchObject({ PowerSource: null, PostRideFtp: 260, Notes: 'Alone' });
});

it('keeps a ride deleted, though a device that has not heard of that sends it again', async () => {
  await upload();
  expect(await read('v4/workoutrecords/ride-1/status')).toEqual({ status: 0 });
  expect((await call('DELETE', 'v4/workoutrecords?id=ride-1')).status).toBe(204);
  // Deletes the same ride again by the other path, which must succeed although it is gone.
  expect((await call('DELETE', 'v1/activities/ride-1')).status).toBe(204);
  // The device is told that all went well, yet the checks below find that nothing has come back.
  expect((await upload()).status).toBe(200);
  expect([await read('v4/workoutrecords'), await read('v1/classifications')]).toEqual([[], []]);
  expect(await read('v4/workoutrecords/ride-1/status')).toEqual({ status: 2 });
  // An id that was never sent is not found, unlike a deleted one, which has a status of its own.
  expect((await call('GET', 'v4/workoutrecords/other/status')).status).toBe(404);
});

it("lets no member read, change or delete another's ride", async () => {
  await upload();
  // A list leaves out what belongs to somebody else instead of refusing the request.
  expect(await read('v4/workoutrecords?ids=ride-1', noorsToken)).toEqual([]);
  const attempts = [
    call('PUT', 'v4/workoutrecords', sentRide({ Notes: 'Mine' }), noorsToken),
    call('POST', 'v4/workoutrecords', { id: 'ride-1', notes: 'Mine' }, noorsToken),
    call('DELETE', 'v4/workoutrecords?id=ride-1', undefined, noorsToken),
    call('GET', 'v1/activities/ride-1', undefined, noorsToken),
    call('GET', 'v1/ridegrade/ride-difficulty?workoutRecordId=ride-1', undefined, noorsToken),
  ];
  // To delete what one does not have is no error.
  expect((await Promise.all(attempts)).map(({ status }) => status)).toEqual([403, 404, 204, 404, 404]);
  // The ride was sent without notes, so null shows that neither the put nor the post got through,
  // and that the ride still exists.
  expect((await readRecord()).Notes).toBeNull();
});

it('refuses what would harm the ride or the devices that pull it, and keeps the ride as it was', async () => {
  await upload();
  const before = await readRecord();
  // The first four are malformed, hence 400. The last is well formed but has no seconds, which
  // conflicts with the ride already stored, hence 409.
  const refusals: [object, number][] = [
    [{ Id: '../ride' }, 400],
    [{ Duration: 'long' }, 400],
    [{ DateTime: '9999-01-01T00:00:00Z' }, 400],
    [{ Package: { DataList: [{ _ticks: 0, Watts: 'many' }] } }, 400],
    [{ Package: { DataList: [] } }, 409],
  ];
  // The fields stand beside the status so that a failure shows which case it was.
  for (const [fields, status] of refusals)
    expect([fields, (await upload(sentRide(fields))).status]).toEqual([fields, status]);
  expect(await readRecord()).toEqual(before);
  // Hundreds of rides in one answer would hold everybody up.
  expect((await call('GET', `v4/workoutrecords?ids=${[...Array(33).keys()].join()}`)).status).toBe(413);
});

it('sums up a thousand laps at most', async () => {
  const Intervals = Array.from({ length: 10_000 }, (_, lap) => ({ StartTick: lap, EndTick: 20_000, Description: '' }));
  const swim = sentRide({ ActivityType: ActivityType.Swimming, Intervals }, { seconds: 20_000 });
  // With a distance equal to the tick, lap 5 must measure 20,000 - 5 = 19,995.
  swim.Package.DataList.forEach((point, tick) => (point.Distance = tick));
  expect((await upload(swim)).status).toBe(200);
  const { intervals, intervalSummaries, dataPoints } = await read('v1/activities/ride-1');
  expect([intervals.length, intervalSummaries.length, dataPoints.length]).toEqual([1000, 1000, 20_001]);
  // The speed of 30.5 km/h is 30.5 / 3.6, about 8.47 metres per second.
  expect(intervalSummaries[5]).toMatchObject({ distance: 19_995, maxSpeed: 8.47 });
});
