/*
 * Turns small made-up recordings into the texts and lines that a rider sees, and compares them
 * with figures worked out by hand. One path summarizes a model and joins its stat entries into a
 * single string; the other builds the chart's view model and reads it at a cursor position or on
 * its axis. The later cases feed the summary and the chart with pauses, gaps and empty recordings,
 * where a division or a missing value could spoil a figure.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { DecodeType, PoolLengthUnit } from '@app/core/units/conversions';
import {
  type ActivityFileModel,
  type ActivityPoint,
  toActivityFileModel,
} from '@app/formats/activity-file/ActivityFileModel';
import { summarizeActivity } from '@app/formats/activity-file/activitySummary';
import { emptyDataPoint, WorkoutPointModelStatus } from '@app/formats/ride-file/CyclingData';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { expect, test } from 'vitest';
import { getActivityStatEntries } from './activityStats';
import { ActivityDetailsChartViewModel } from './chart/ActivityDetailsChartViewModel';

const { Cycling, Running, Swimming, Walking } = ActivityType;

/**
 * Gives one point per second with both ends included, so 1250 seconds make 1251 points. Whatever
 * read leaves out keeps the value of an empty point.
 */
function recording(seconds: number, read: (tick: number) => Partial<ActivityPoint>): ActivityFileModel {
  return {
    workoutData: Array.from({ length: seconds + 1 }, (_, tick) => ({ ...emptyDataPoint(tick), ...read(tick) })),
  };
}

/**
 * At 4 m/s a kilometre takes 250 seconds, a pace of 4:10. Each second climbs 0.08 m over 4 m,
 * which is the grade of 2%.
 */
const run = recording(1250, (tick) => ({
  speed: 4,
  distance: 4 * tick,
  cadence: 85,
  heartRate: 150,
  altitude: 100 + tick / 12.5,
}));
/**
 * Goes through toActivityFileModel, unlike the run, so the conversion is tested too. 800 active
 * seconds at 1.25 m/s make 1000 m, and the 2 m/s of the first interval is faster than any point.
 * The second interval has nothing but its ticks.
 */
const swim = (poolLengthUnit?: PoolLengthUnit) =>
  toActivityFileModel({
    duration: 860,
    activeDuration: 800,
    decodeType: DecodeType.Fit,
    subSport: 17,
    poolLengthUnit,
    dataPoints: Array.from({ length: 801 }, (_, tick) => ({
      speed: 1.25,
      distance: 1.25 * tick,
      cadence: 28,
      heartRate: 140,
    })),
    intervalSummaries: [
      { startTick: 0, endTick: 400, distance: 500, maxSpeed: 2, avgCadence: 28, avgHeartRate: 140 },
      { startTick: 400, endTick: 800 },
    ],
  });

/**
 * Entries whose data is null drop out, while a figure shown as "---" stays, so the expected texts
 * tell the two apart. The activity's own 5 km and 1250 seconds appear when the model has no
 * points; the swim shows its recorded 800 seconds and 1000 m instead.
 */
function statsOf(type: ActivityType, model: ActivityFileModel, isMetric: boolean): string {
  const activity = { type, distance: 5, activeDuration: durationOf(1_250_000) };
  return getActivityStatEntries({ activity, model, summary: summarizeActivity(model.workoutData), tss: null, isMetric })
    .flatMap(({ label, data, unit = '' }) => (data === null ? [] : `${label} ${data} ${unit}`.trim()))
    .join(', ');
}

const chartOf = (type: ActivityType, model: ActivityFileModel, isMetric = true) =>
  new ActivityDetailsChartViewModel(model, { type, isExternal: true, isMetric });
/**
 * The cursor position is in milliseconds, hence the factor of 1000.
 */
const readingsOf = (chart: ActivityDetailsChartViewModel, second: number) =>
  chart
    .readingsAt(1000 * second)
    .map(({ label, value }) => `${label} ${value}`)
    .join(', ');

// The pool's unit wins for a swim: yards are expected although isMetric is true. 100 yards are
// 91.44 m, which take 73 seconds at 1.25 m/s (1:13) and 46 at 2 m/s (0:46).
test.each([
  [
    Running,
    run,
    true,
    'Duration 00:20:50, Distance 5 km, Pace 4:10 /km, Max Pace 4:10 /km, HR 150, Max HR 150, Cadence 170, Max Cad 170, Elev. Gain 99 m',
  ],
  [
    Running,
    { workoutData: [] },
    false,
    'Duration 00:20:50, Distance 3.11 miles, HR ---, Max HR ---, Cadence ---, Max Cad ---',
  ],
  [
    Swimming,
    swim(PoolLengthUnit.Statute),
    true,
    'Duration 00:13:20, Distance 1093.6 yards, Pace 1:13 /100y, Max Pace 0:46 /100y, HR 140, Max HR 140, Stroke Rate 28, Max Stroke Rate 28',
  ],
  [
    Walking,
    swim(),
    false,
    'Duration 00:13:20, Distance 0.6 miles, Speed 2.8 mph, Max Speed 4.5 mph, HR 140, Max HR 140',
  ],
])('the figures of an activity of type %i', (type, model, isMetric, expected) => {
  expect(statsOf(type, model, isMetric)).toBe(expected);
});

test.each([
  [Running, run, true, 'Pace 4:10 /km, HR 150, Cadence 170 spm, Elevation 164 m, Grade 2%, Distance 3.20 km'],
  [Running, run, false, 'Pace 6:42 /mi, HR 150, Cadence 170 spm, Elevation 538 ft, Grade 2%, Distance 1.99 mi'],
  [Swimming, swim(PoolLengthUnit.Metric), false, 'Pace 1:20 /100m, HR 140, Stroke Rate 28, Distance 1,000.00 m'],
  [Swimming, swim(), false, 'Pace 1:13 /100yd, HR 140, Stroke Rate 28, Distance 1,093.61 yd'],
])('the cursor reads an activity of type %i', (type, model, isMetric, expected) => {
  expect(readingsOf(chartOf(type, model, isMetric), 800)).toBe(`Time 00:13:20, ${expected}`);
});

test('a swim knows how it was recorded, and its sets', () => {
  // The second interval came without averages, and they are expected as 0 rather than left out.
  const sets = [
    { name: '', start: 0, end: 400, averageCadence: 28, averageHeartRate: 140 },
    { name: '', start: 400, end: 800, averageCadence: 0, averageHeartRate: 0 },
  ];
  expect(swim()).toMatchObject({ duration: 860, decodeType: DecodeType.Fit, subSport: 17, intervalData: sets });
});

test('a ride is charted against its course, and another sport has speeds', () => {
  const ride: ActivityFileModel = {
    ...recording(60, () => ({ power: 212, targetPower: 220, speed: 8, cadence: 90 })),
    sparseCourseData: [50, 100].map((ftpPercent, index) => ({ seconds: 60 * index, ftpPercent })) as CoursePoint[],
  };
  // With an FTP of 250, the course's 50 and 100 percent become 125 and 250 watts. The cursor at 30
  // seconds stands halfway between these two points, so its target is 75%.
  const chart = new ActivityDetailsChartViewModel(ride, { type: Cycling, isExternal: false, isMetric: true, ftp: 250 });
  expect([chart.yAxisScale, chart.has('speed'), chart.series.course.map(({ y }) => y)]).toEqual([
    500,
    false,
    [125, 250],
  ]);
  expect(readingsOf(chart, 30)).toBe('Time 00:00:30, Target 75%, Power 212/220, HR ---, Cadence 90');
  expect(readingsOf(chartOf(Walking, swim()), 800)).toBe('Time 00:13:20, Speed 4.5 kph, HR 140, Distance 1.00 km');
});

test('the axis is labelled with paces, and no line leaves the chart', () => {
  // 5:33 is 333 seconds per kilometre, or 3 m/s. The swim's 62.5 stands for 1.25 m/s, so the same
  // height means a different speed on each axis.
  expect(chartOf(Running, run).axisLabel(300)).toBe('5:33 /km');
  const chart = chartOf(Swimming, swim());
  expect(chart.axisLabel(62.5)).toBe('1:20');
  // A null that breaks a line never counts as above the scale. Comparing with an empty list makes
  // a failure print the points that stick out.
  expect(
    Object.values(chart.series)
      .flat()
      .filter(({ y }) => y! > chart.yAxisScale),
  ).toEqual([]);
});

test('a missing reading repeats the last one, and a pause breaks the line', () => {
  // The 9 falls on the paused second, so it is neither drawn nor carried on: the next gap repeats
  // the 5. The 0 is a real reading and is repeated like any other.
  const rates = [5, null, 9, null, 0, null];
  const model = recording(5, (tick) => ({
    heartRate: rates[tick],
    status: tick === 2 ? WorkoutPointModelStatus.Paused : null,
  }));
  expect(chartOf(Running, model).series.heartRate.map(({ y }) => y)).toEqual([5, 5, null, 5, 0, 0]);
});

test('a pause does not slow the average, and a noisy altimeter makes no hill', () => {
  // The 300 m are covered in the first 100 seconds, giving 3 m/s; spread over all 200 seconds it
  // would be 1.5. The altitude swings by at most 1 m around 500 and must add no gain.
  const { workoutData } = recording(200, (tick) => ({
    distance: 3 * Math.min(tick, 100),
    altitude: 500 + Math.sin(tick * 2.1),
    status: tick >= 100 ? WorkoutPointModelStatus.Paused : null,
  }));
  expect(summarizeActivity(workoutData)).toMatchObject({ speed: { avg: 3 }, elevationGain: 0 });
});

const { Paused } = WorkoutPointModelStatus;

// The numbers are the grade as a fraction, the active seconds and the total seconds. A rise of 3 m
// over 60 m is 0.05, and a climb without distance gives 0 instead of a division by zero.
test.each<[string, Partial<ActivityPoint>[], number, number, number]>([
  ['nothing', [], 0, 0, 0],
  ['a climb with a pause', [{ altitude: 500 }, { status: Paused }, {}, { altitude: 503, distance: 60 }], 0.05, 2, 3],
  ['an altimeter that wakes late', [{}, { altitude: 500 }, { altitude: 498, distance: 100 }], -0.02, 2, 2],
  ['a climb on the spot', [{ altitude: 500 }, { altitude: 503 }], 0, 1, 1],
  ['a pause alone', Array.from({ length: 11 }, () => ({ status: Paused })), 0, 9, 10],
])('%s has a grade, an active time and a length', (_name, points, avgGrade, activeDuration, totalDuration) => {
  // One less than the number of points, because recording adds the point at tick 0. An empty list
  // asks for -1 seconds and so gets no points.
  const { workoutData } = recording(points.length - 1, (tick) => points[tick]!);
  expect(summarizeActivity(workoutData)).toMatchObject({ avgGrade, activeDuration, totalDuration });
});

test.each<[string, ActivityFileModel]>([
  ['nothing', toActivityFileModel({})],
  ['ten seconds without readings', recording(10, () => ({}))],
  ['only a pause', recording(100, () => ({ speed: 0, status: WorkoutPointModelStatus.Paused }))],
  ['six hours', recording(6 * 3600, (tick) => ({ speed: 3, distance: 3 * tick, altitude: 10 }))],
])('%s gives only real numbers', (_name, model) => {
  for (const type of [Running, Swimming]) {
    const chart = chartOf(type, model);
    const values = Object.values(chart.series).flatMap((line) => line.map(({ y }) => y));
    // Everything is joined into one text, so a single pattern covers labels and line values alike.
    // Nulls that break a line join as nothing and pass.
    const shown = [statsOf(type, model, true), readingsOf(chart, 5), chart.axisLabel(chart.yAxisScale), ...values];
    expect(shown.join()).not.toMatch(/NaN|Infinity|undefined/);
  }
});
