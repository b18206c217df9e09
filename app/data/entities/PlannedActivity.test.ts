/*
 * Checks which score a planned activity counts: that of the recorded ride, the one entered or the
 * planned one. The cases start from a planned row or from the same row marked as done, and change
 * only the fields that matter to them.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { StressEstimateType } from '@app/core/enumerations';
import { expect, test } from 'vitest';
import type { DbSet } from '../context/DbSet';
import { PlannedActivity } from './PlannedActivity';

const set = { navigationConfig: {} } as DbSet;
const hour = durationOf(3_600_000);
const { Tss, Uir } = StressEstimateType;

const planned = { stressEstimateType: Tss, stressEstimateValue: 40, duration: hour, isManualComplete: false };
const done = { ...planned, isManualComplete: true, actualStressEstimateType: Tss };

// An entered score counts only once the activity is marked as done, and 0 falls back to the
// planned 40 just like null. An intensity of 10 gives 100 over the planned hour and 50 over half
// of it.
test.each([
  ['as planned', planned, 40],
  ['planned by intensity', { ...planned, stressEstimateType: Uir, stressEstimateValue: 5 }, 56],
  ['done, with a score', { ...done, actualStressEstimateValue: 70 }, 70],
  ['done, without a score', { ...done, actualStressEstimateValue: null }, 40],
  ['done, with a score of nothing', { ...done, actualStressEstimateValue: 0 }, 40],
  ['not done, but scored', { ...planned, actualStressEstimateValue: 70 }, 40],
  [
    'done by intensity, for as long as planned',
    { ...done, actualStressEstimateType: Uir, actualStressEstimateValue: 10, actualDuration: null },
    100,
  ],
  [
    'done by intensity, for half as long',
    { ...done, actualStressEstimateType: Uir, actualStressEstimateValue: 10, actualDuration: durationOf(1_800_000) },
    50,
  ],
])('%s', (_, row, tss) => {
  expect(new PlannedActivity(row, set).tss).toBe(tss);
});

test('a recorded ride wins over the rider and the plan, even without a score', () => {
  const activity = new PlannedActivity({ ...done, actualStressEstimateValue: 70 }, set);
  activity.workoutRecord = { tss: 81 } as PlannedActivity['workoutRecord'];
  expect(activity.tss).toBe(81);
  // A record without a score counts as 0 and does not fall back to the entered 70.
  activity.workoutRecord = { tss: null } as PlannedActivity['workoutRecord'];
  expect(activity.tss).toBe(0);
});
