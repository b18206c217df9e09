// @vitest-environment document
import { ProgressionId } from '@app/core/enumerations';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { expect, it } from 'vitest';
import {
  makePostWorkoutProgressionChartData,
  makeRideProgressionChartData,
  makeWorkoutProgressionChartData,
  type RideLevelRow,
} from './levelChartRows';

const { Endurance, Tempo, Threshold, Sprint } = ProgressionId;
/**
 * Endurance is missing on purpose: its target is expected to come out as 0.
 */
const workoutLevels = [
  { progressionId: Threshold, value: 4.4 },
  { progressionId: Tempo, value: 2 },
];
const summary = (rows: RideLevelRow[]) => rows.map((row) => [row.zoneName, row.delta, row.workoutTarget]);

it("lists a ride's own zone first, then the others without Sprint", () => {
  // Each zone starts at 3, so an end of 2.5 gives -0.5 and an end of 3.2 gives 0.2.
  const scored = (progressionId: ProgressionId, levelAfterActivity: number) => ({
    progressionId,
    keyLevel: 1,
    levelBeforeActivity: 3,
    levelAfterActivity,
  });
  // The secondary zones are given out of order, so the expected Endurance before Tempo proves the
  // sorting.
  const ride = {
    ...scored(Threshold, 2.5),
    secondaryProgressions: [Sprint, Tempo, Endurance].map((z) => scored(z, 3.2)),
  };
  expect(summary(makeRideProgressionChartData(PROGRESSION_ORDER, workoutLevels, ride))).toEqual([
    ['Threshold', -0.5, 4.4],
    ['Endurance', 0.2, 0],
    ['Tempo', 0.2, 2],
  ]);
  // Without a scored ride there is a placeholder for each zone in the order except Sprint.
  expect(makeRideProgressionChartData(PROGRESSION_ORDER, workoutLevels, null)).toHaveLength(6);
});

it('projects gains only', () => {
  // At 3.4 the member is already above the Tempo workout level of 2, but 1 below the Threshold
  // level of 4.4.
  const member = [Tempo, Threshold].map((id) => ({ id, rungmark: 3.4 }));
  expect(summary(makeWorkoutProgressionChartData(PROGRESSION_ORDER, workoutLevels, member))).toEqual([
    ['Tempo', 0, 2],
    ['Threshold', 1, 4.4],
  ]);
  // Going from 3 to 2 would be -1, which the projection reports as 0.
  const dropped = { progressionId: Tempo, previousDisplayLevel: 3, displayFinalLevel: 2 };
  expect(summary(makePostWorkoutProgressionChartData(PROGRESSION_ORDER, [dropped]))).toEqual([['Tempo', 0, 0]]);
});
