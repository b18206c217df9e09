/*
 * Rides each catalogue workout that has a progression on paper and checks the verdict that
 * classifyRide gives. The targets of a workout become watts at a fixed FTP, each test distorts
 * them in one way, and verdictOn wraps the result as a recording. The tests share one store.
 */
import { ProgressionId, WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { type CatalogueWorkout, targetsOfWorkout, workoutCatalogue } from '../catalogue/workouts';
import { Store } from '../store/Store';
import type { Second } from '../tables/Recording';
import { classifyRide } from './classifyRide';

const FTP = 250;
const owner = { data: new Store(), memberId: 1 };
const rated = workoutCatalogue()
  .workouts.all()
  .filter(({ progressionId }) => progressionId);

const toWatts = (percent: number) => Math.round((percent * FTP) / 100);

/**
 * Each call stores its verdict under the same id and so replaces the one before. The type that
 * comes back is still that of the ride just judged.
 */
function verdictOn(workout: CatalogueWorkout, watts: readonly number[]): Outcome {
  const points = workout.coursePoints.split(';').map((point) => point.split(',').map(Number));
  const course = points.map(([t, percent]) => ({ t: t!, v: toWatts(percent!) }));
  // Ticks count from 1: the power at index 0 is the work between second 0 and second 1 of the
  // course.
  const seconds = watts.map((power, second): Second => [second + 1, power, null, null, null, null, null, null]);
  const recording = { course, extensions: [], intervals: [], seconds };
  return classifyRide(owner, 'ride', recording, { workoutId: workout.id, ftp: FTP }).type;
}

it.each([0, 1, 2, 3])('every workout that is ridden as written passes with its power %i seconds late', (delay) => {
  const failed = rated.filter((workout) => {
    const watts = targetsOfWorkout(workout).map(toWatts);
    // Cutting the end keeps the ride as long as the workout, so the last seconds of power are
    // lost.
    const late = [...Array<number>(delay).fill(0), ...watts].slice(0, watts.length);
    return verdictOn(workout, late) !== Outcome.Pass;
  });
  expect(failed.map(({ name }) => name)).toEqual([]);
});

it('every workout passes without its warm-up', () => {
  const failed = rated.filter((workout) => {
    const firstInterval = workout.intervals[1]!.start;
    const watts = targetsOfWorkout(workout).map((percent, second) => (second < firstInterval ? 0 : toWatts(percent)));
    return verdictOn(workout, watts) !== Outcome.Pass;
  });
  expect(failed.map(({ name }) => name)).toEqual([]);
});

it('every workout passes on a trainer that takes seconds to reach a target', () => {
  const failed = rated.filter((workout) => {
    let held = 0;
    // Each second closes 40% of the gap. After a rise of 200 watts, 120, 72, 43.2 and so on are
    // missing, in sum 300 joules or 1.5 seconds of the rise, which is what SECONDS_TO_RISE
    // forgives.
    const watts = targetsOfWorkout(workout).map((percent) => (held += 0.4 * (toWatts(percent) - held)));
    return verdictOn(workout, watts) !== Outcome.Pass;
  });
  expect(failed.map(({ name }) => name)).toEqual([]);
});

it('no workout from VO2 Max up passes without its efforts', () => {
  const { VO2Max, Anaerobic, Sprint } = ProgressionId;
  const passed = rated
    .filter(({ progressionId }) => [VO2Max, Anaerobic, Sprint].includes(progressionId!))
    .filter((workout) => {
      const watts = targetsOfWorkout(workout).map((percent) => Math.min(FTP, toWatts(percent)));
      return [Outcome.Pass, Outcome.SuperPass].includes(verdictOn(workout, watts));
    });
  expect(passed.map(({ name }) => name)).toEqual([]);
});

it('three readings that no rider reaches make no pass of a failed ride', () => {
  const workout = rated.find(({ progressionId }) => progressionId === ProgressionId.Threshold)!;
  const watts = targetsOfWorkout(workout).map((percent) => 0.7 * toWatts(percent));
  const spikes = [65_535, 65_535, 65_535];
  // Counted as power, the spikes would add 196,605 joules, as much as 786 seconds at FTP.
  expect(verdictOn(workout, [...watts.slice(0, 900), ...spikes, ...watts.slice(903)])).toBe(Outcome.Fail);
});
