/*
 * Checks which source each figure of an activity comes from: the row of its sport, its metrics or
 * an empty default. One ride row and one run row with different values serve as fixtures, and each
 * case attaches the rows it needs. The later tests cover the measured duration, the search for
 * power and the attaching of a file model.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityMetricType, ActivityType, StressEstimateType } from '@app/core/enumerations';
import { expect, test, vi } from 'vitest';
import type { DbSet } from '../context/DbSet';
import { Activity } from './Activity';
import { CyclingActivity } from './CyclingActivity';
import { ActivityMetric } from './plainEntities';
import { RunningActivity } from './RunningActivity';

const set = { navigationConfig: {} } as DbSet;
const minutes = (count: number) => durationOf(count * 60_000);

/**
 * `externalName` starts as null so that the name falls through to the ride's. `related` is
 * assigned last and can replace it, as the run named Park does.
 */
function activity(type: ActivityType, related: Partial<Activity> = {}): Activity {
  return Object.assign(new Activity({ id: 'a', type, externalName: null }, set), related);
}

/**
 * The row's own `tss` of 99 differs from the estimate of 61, so the ride case shows that the
 * activity's score comes from the estimate.
 */
const ride = new CyclingActivity(
  {
    activeDuration: minutes(45),
    distance: 20,
    excludeFromPRs: true,
    ftp: 250,
    hasPowerData: true,
    outsideWorkoutName: 'Hills',
    stressEstimateType: StressEstimateType.Tss,
    stressEstimateValue: 61,
    tss: 99,
    useInTssScore: true,
  },
  set,
);
/**
 * An intensity of 5 over 60 minutes is the input for the score of 56 that the run case expects.
 */
const run = new RunningActivity(
  {
    activeDuration: minutes(60),
    distance: 10,
    excludeFromPersonalRecords: false,
    stressEstimateType: StressEstimateType.Uir,
    stressEstimateValue: 5,
    useInTssScore: false,
  },
  set,
);

/**
 * What an activity shows when no source has a figure. Each case names only its differences, so a
 * value from the wrong row fails the comparison.
 */
const nothing = {
  name: '',
  distance: null,
  activeDuration: minutes(0),
  ftp: null,
  hasPowerData: false,
  includeInPersonalRecords: false,
  useInTssScore: false,
  stressEstimateType: StressEstimateType.None,
  stressEstimateValue: null,
  tss: 0,
};

// The swim gets both rows but takes only the name, because that getter reads the ride's row
// without looking at the type. A ride or run without its row still counts for personal records,
// since a missing exclusion flag reads as not excluded.
test.each([
  ['a swim', activity(ActivityType.Swimming, { cyclingActivity: ride, runningActivity: run }), { name: 'Hills' }],
  [
    'a swim that the rider has rated',
    activity(ActivityType.Swimming, {
      metrics: [new ActivityMetric({ type: ActivityMetricType.ManualTss, value: 33 }, set)],
    }),
    { stressEstimateType: StressEstimateType.Tss, stressEstimateValue: 33, tss: 33 },
  ],
  ['a ride without its row', activity(ActivityType.Cycling), { includeInPersonalRecords: true }],
  ['a run without its row', activity(ActivityType.Running), { includeInPersonalRecords: true }],
  [
    'a ride',
    activity(ActivityType.Cycling, { cyclingActivity: ride }),
    {
      name: 'Hills',
      distance: 20,
      activeDuration: minutes(45),
      ftp: 250,
      hasPowerData: true,
      useInTssScore: true,
      stressEstimateType: StressEstimateType.Tss,
      stressEstimateValue: 61,
      tss: 61,
    },
  ],
  [
    'a run',
    activity(ActivityType.Running, { runningActivity: run, externalName: 'Park' }),
    {
      name: 'Park',
      distance: 10,
      activeDuration: minutes(60),
      includeInPersonalRecords: true,
      stressEstimateType: StressEstimateType.Uir,
      stressEstimateValue: 5,
      tss: 56,
    },
  ],
])('%s shows what its sport knows', (_, shown, expected) => {
  expect(shown).toMatchObject({ ...nothing, ...expected });
});

test('a measured active duration wins over the one of the sport', () => {
  // The metric is in seconds: 1800 gives 30 minutes, against 45 in the ride's row. Distance stands
  // first, so the lookup has to go by type and not by position.
  const metrics = [
    new ActivityMetric({ type: ActivityMetricType.Distance, value: 7 }, set),
    new ActivityMetric({ type: ActivityMetricType.ActiveDuration, value: 1800 }, set),
  ];
  const measured = activity(ActivityType.Cycling, { cyclingActivity: ride, metrics });
  expect(measured.activeDuration.asMinutes()).toBe(30);
});

// The search covers samples 0 to 99, so 99 is the last index that is found and 100 the first that
// is missed.
test.each([
  [99, true],
  [100, false],
])('a run whose first power stands at sample %d has power data: %s', (index, expected) => {
  const runningActivity = new RunningActivity({ id: 'a' }, set);
  const shown = activity(ActivityType.Running, { runningActivity });
  expect(shown.hasPowerData).toBe(false);
  const workoutData = Array.from({ length: 200 }, (_, at) => ({ power: at < index ? 0 : 180 }));
  runningActivity.loadData({ intervalData: [], workoutData });
  expect(shown.hasPowerData).toBe(expected);
});

// Models are compared by identity: the same object again only warns, while another object throws
// even with equal content, and the first one stays attached.
test('the file model is attached once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const shown = activity(ActivityType.Cycling);
  const model = { workoutData: [] };
  shown.setFileModel(model);
  shown.setFileModel(model);
  expect(warn).toHaveBeenCalledOnce();
  expect(() => shown.setFileModel({ workoutData: [] })).toThrow('<Activity> file model is already set');
  expect(shown.fileModel).toBe(model);
});
