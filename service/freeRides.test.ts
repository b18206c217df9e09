/*
 * Checks that workouts whose targets are all zero stay out of everything that picks or judges
 * workouts. The first test gathers the picks for plans, suggestions and alternates and looks for
 * such rides among them. The second sends one as a recorded ride and also marks it as done, then
 * reads levels, surveys, difficulty and detection to see that nothing came of it.
 */
import { ProgressionId } from '@app/core/enumerations';
import { robin, sentRide, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { RideRole } from '../assets/plans/CataloguePlan';
import { candidatesFor } from './catalogue/planWorkouts';
import { targetsOfWorkout, workoutCatalogue } from './catalogue/workouts';
import { rankWorkouts } from './workouts/rankWorkouts';

const { current, call, read } = serviceForEachTest();
const workouts = workoutCatalogue().workouts.all();
/**
 * A workout with an empty list of targets counts as well, since `every` holds for an empty array.
 */
const freeRides = workouts.filter((workout) => targetsOfWorkout(workout).every((target) => target === 0));
const WorkoutId = freeRides[0]!.id;
/**
 * A numeric enum also lists its names among its values, so only the numbers are kept.
 */
const zones = Object.values(ProgressionId).filter((zone) => typeof zone === 'number');

it('no plan, adaptation, suggestion or alternate picks a ride without targets', async () => {
  const forPlans = zones.flatMap((zone) =>
    [RideRole.Hard, RideRole.Endurance, RideRole.Easy].flatMap((role) => candidatesFor({ role, zone })),
  );
  const suggested = rankWorkouts({ ...current.service, memberId: robin.member.Id }, zones, 60);
  const alternates: number[][] = await Promise.all(
    workouts.map(({ id }) => read(`v1/workoutrecommender/alternates/${id}/1/`)),
  );
  const picked = new Set([...[...forPlans, ...suggested].map(({ id }) => id), ...alternates.flat()]);
  // Without a large set of picks, the next check would pass even if the pickers returned nothing.
  expect(picked.size).toBeGreaterThan(300);
  expect(freeRides.filter(({ id }) => picked.has(id)).map(({ name }) => name)).toEqual([]);
});

it('a ride without targets moves no level, asks for no survey and is no workout for the FTP detection', async () => {
  // Read before the ride is sent, because the comparison below needs the untouched history.
  const before = await read('v1/cyclingrungmarks/history');
  const DateTime = new Date(Date.now() - 3_600_000).toISOString();
  const sent = sentRide({ WorkoutId, DateTime });
  const WorkoutFilePoints = [0, 600].map((T) => ({ T, V: 0 }));
  await call('PUT', 'v4/workoutrecords', { ...sent, Package: { ...sent.Package, WorkoutFilePoints } });
  const date = '2025-06-02T00:00:00.000Z';
  // Completion by hand is a second way to score a workout, apart from the recording.
  const done = { id: 'done', created: date, date, workoutId: WorkoutId, isManualComplete: true };
  await call('PUT', 'v3/plannedactivities', done);

  expect(await read('v1/activityprogressions')).toEqual([]);
  expect(await read('v1/cyclingrungmarks/history')).toEqual(before);
  expect(await read('v1/surveyresponses/check')).toBeNull();
  expect(await read('v1/surveyresponses/options/ride-1')).toEqual([]);
  expect((await read('v1/ridegrade/ride-difficulty?workoutRecordId=ride-1')).prescribed).toBeNull();
  expect((await read('v1/kestrel/detection')).details.additionalData.currentCount).toBe(0);
});
