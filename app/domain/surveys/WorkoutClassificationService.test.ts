/*
 * Checks the package that is built from a short ride with three extensions, one of which undoes
 * another.
 */
import { expect, test } from 'vitest';
import { buildJsonPackageModel } from './WorkoutClassificationService';

test('a ride is sent with rounded readings, over its course with the extensions that still stand', () => {
  const point = {
    ticks: 0,
    speed: 31.25,
    power: 199.5,
    targetPower: 138,
    startTargetPower: 138,
    distance: null,
    cadence: null,
    heartRate: null,
    latitude: null,
    longitude: null,
    altitude: null,
    status: null,
    time: null,
  };
  const extension = (start: number, duration: number, undo = false) => ({ start, duration, undo, applied: false });
  const sent = buildJsonPackageModel(250, {
    mostRecentRealTick: point,
    workoutData: [point],
    sparseCourseData: [0, 600, 900, 1200].map((seconds) => ({ seconds, ftpPercent: 55 })),
    extendIntervals: [extension(600, 60), extension(600, 60, true), extension(900, 30)],
  });
  // The second entry takes back the first, so only the third is left.
  expect(sent.ExtendIntervals).toEqual([{ Start: 900, Duration: 30 }]);
  // The course ends at 1200 seconds and grows by 30 to 1230. The target is 55 percent of 250,
  // which is 137.5 and is sent as 138.
  expect(sent.WorkoutFilePoints.at(-1)).toEqual({ T: 1230, V: 138 });
  // A missing distance becomes 0, while a missing cadence stays null.
  expect(sent.DataList).toMatchObject([{ Kmh: 31.3, Watts: 200, Distance: 0, Cadence: null }]);
});
