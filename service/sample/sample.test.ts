/*
 * Checks the invented data from outside, mostly by reading the paths of a service that has just
 * been filled, as its riders' devices would. The long test follows one rider through rides,
 * surveys, other sports, thresholds and plans, then looks at a rider without data, and last
 * deletes a ride and restarts. The order matters there, because the deletion changes what the
 * earlier expectations count.
 */
import {
  ActivityType,
  AnnotationTypes,
  FtpEvaluationMode,
  RacePriority,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { paginate } from '@app/core/tools/collections';
import { toEntity, type WorkoutRecordModel } from '@app/domain/rides/workoutRecordModel';
import { parseRideFile } from '@app/formats/ride-file/parseRideFile';
import { toCyclingData } from '@app/formats/ride-file/rideDataModels';
import { asLines } from '@app/formats/ride-file/serializeRideFile';
import { splitLines } from '@app/formats/textFields';
import { robin, serviceForEachTest, tokenOf } from '@testing/service';
import { describe, expect, it } from 'vitest';
import { hashPassword } from '../accounts/password';
import { RIDES_PER_BATCH } from '../activities/workoutRecords';
import { sampleRiders } from './sampleRiders';
import { giveYearOfTraining } from './yearOfTraining';

// The hash is computed again with the stored salt, so a password that changes in the list needs a
// new hash beside it.
it.each(sampleRiders)('$member.Username has the hash of the password', ({ password, hashed }) =>
  expect(hashed).toEqual(hashPassword(password, hashed.salt)),
);

describe('at the first start', () => {
  const { call, read, restart } = serviceForEachTest({ withHistory: true });
  const idsOf = async (path: string): Promise<string[]> => (await read(path)).map(({ id }: { id: string }) => id);
  // Rows are asked for by id, so the ids are read first and the rows in a second request.
  const readAll = async (path: string) => read(`${path}?ids=${(await idsOf(path)).join()}`);

  it('one rider has trained for sixteen weeks, in rides that a device can store, and another has nothing', async () => {
    const ids = await idsOf('v4/workoutrecords');
    const rides: WorkoutRecordModel[] = [];
    // There are more rides than one request may ask for, hence the pages.
    for (const page of paginate(ids, RIDES_PER_BATCH))
      rides.push(...(await call('GET', `v4/workoutrecords?ids=${page.join()}`)).body);
    for (const ride of rides) {
      const { isOutside, hasPathCoordinates, duration, dateTime, tss } = toEntity(ride);
      const file = [...asLines(toCyclingData(ride, ride.OriginalFtp)!)].join('');
      // The file has an entry for each second and one for the start: a ride of 3600 seconds gives
      // 3601.
      expect(parseRideFile(splitLines(file)).workoutData).toHaveLength(duration!.asSeconds() + 1);
      // The first value ties the path to the kind of ride: outside rides must have coordinates and
      // inside rides must have none.
      expect([hasPathCoordinates, dateTime!.valueOf() < Date.now(), tss! > 10 && tss! < 300]).toEqual([
        isOutside,
        true,
        true,
      ]);
    }
    expect(rides.length).toBeGreaterThan(55);
    // A survey of a ride that was cut short counts as that outcome, whatever its type says.
    const outcomes: number[] = (await readAll('v1/classifications')).map(
      ({ type, isCutShort }: { type: number; isCutShort: boolean }) => (isCutShort ? Outcome.CutShort : type),
    );
    // The comparison is exact: one struggle, then one ride cut short, in the order in which the
    // service lists them. A further outcome in the sample data has to be added here.
    expect(outcomes.filter((type) => type !== Outcome.Pass)).toEqual([Outcome.Struggle, Outcome.CutShort]);

    // The ids of the rides are taken out, which leaves the activities that are not in the ride
    // table.
    const others = await read(
      `v1/activities?ids=${(await idsOf('v1/activities')).filter((id) => !ids.includes(id)).join()}`,
    );
    expect(others).toContainEqual(
      expect.objectContaining({
        type: ActivityType.Running,
        startLocation: expect.stringMatching(/^[\d.-]+,[\d.-]+$/),
      }),
    );
    const swim = others.find(({ type }: { type: number }) => type === ActivityType.Swimming);
    // The intervals add up to 1500, which is 60 lengths of a pool of 25.
    expect(await read(`v1/activities/${swim.id}`)).toMatchObject({
      poolLength: 25,
      intervalSummaries: [200, 400, 400, 300, 200].map((distance) => ({ distance })),
    });

    // The last value equals the rider's Ftp of 245, so a change of that number in the rider's row
    // needs one here too.
    expect((await readAll('v1/fitnessthresholds')).map(({ value }: { value: number }) => value)).toEqual([
      218, 225, 233, 239, 245,
    ]);
    expect(await read('v4/members')).toMatchObject({ ftp: robin.member.Ftp, weightKg: robin.member.WeightKg });
    expect(await readAll('v4/annotations')).toContainEqual(
      expect.objectContaining({ typeId: AnnotationTypes.Sickness, duration: '7.00:00:00' }),
    );
    expect((await readAll('v3/plannedactivities')).at(-1)).toMatchObject({ racePriority: RacePriority.A });
    const [plan] = await read('v1/customplans/current');
    expect(await read(`v2/blueprint/custom-plan?customPlanId=${plan.id}`)).toMatchObject({
      Input: { FtpEvaluationMode: FtpEvaluationMode.Automatic },
      Weeks: { length: 28 },
      Events: [{ Name: 'Three Ridges Road Race' }],
    });
    expect(await read('v1/customplans/adapt/status')).toMatchObject({ PendingActivities: [] });
    expect(await read('v1/teams')).toHaveLength(1);

    // The rider is taken by position, so the password fits the name only while sam is third in the
    // list.
    const newRider = tokenOf('sam', sampleRiders[2]!.password);
    for (const path of ['v1/activities', 'v3/plannedactivities', 'v1/teams', 'v2/workoutfavorites'])
      expect(await read(path, newRider)).toEqual([]);

    // The restart starts the service again on data that lacks one ride. The ride must not be
    // invented anew, and the others must keep their order.
    await call('DELETE', `v4/workoutrecords?id=${ids[0]}`);
    await restart();
    expect(await idsOf('v4/workoutrecords')).toEqual(ids.slice(1));
  }, 120_000);
});

describe('for measuring', () => {
  const { read, current } = serviceForEachTest();

  it('a rider gets as much training as is asked for', async () => {
    // With more planned activities than rides, the last two have no ride: they fall on today and
    // tomorrow.
    giveYearOfTraining(current.service, robin.member.Id, { rides: 3, plannedActivities: 5 });
    expect([await read('v4/workoutrecords'), await read('v3/plannedactivities')].map(({ length }) => length)).toEqual([
      3, 5,
    ]);
  }, 30_000);
});
