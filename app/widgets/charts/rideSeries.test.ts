/*
 * Checks the series of a ride on short recordings with one point per second, where each case names
 * only the readings it is about.
 */
import { emptyDataPoint, type WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import { expect, it } from 'vitest';
import { makeRideSeries } from './rideSeries';

function seriesOf(readings: Partial<WorkoutDataPoint>[], ftp = 250) {
  const workoutData = readings.map((reading, ticks) => ({ ...emptyDataPoint(ticks), ...reading }));
  const nothing = { sparseCourseData: [], courseIntervalData: [], extendIntervals: [], intervalData: [] };
  return makeRideSeries({ ...nothing, workoutData }, ftp);
}

it('gives a ride without a course or an FTP both of its scales', () => {
  const { time, scale } = seriesOf([{}, {}, {}], 0);
  expect(time).toEqual({ from: 0, to: 2000 });
  expect(scale).toBeGreaterThan(0);
});

// With a margin of 25 the band runs from 75 to 325, and the scale ends at 500. So 100 m becomes 25
// / 250 * 500 = 50. The altitude of 0 counts as unknown.
it('fits the known altitudes into the power scale', () => {
  const { elevation } = seriesOf([{ altitude: 100 }, { altitude: 0 }, { altitude: 300 }, {}]);
  expect(elevation).toEqual([
    { x: 0, y: 50 },
    { x: 2000, y: 450 },
  ]);
});

// Points inside a level stretch, here at 1000 and 4000, add nothing to the line.
it('keeps only the corners of the target', () => {
  const { target } = seriesOf([100, 100, 100, 200, 200, 200].map((targetPower) => ({ targetPower })));
  expect(target.map(({ x }) => x)).toEqual([0, 2000, 3000, 5000]);
});
