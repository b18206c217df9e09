/*
 * Checks the path from a plan preview to the overview and from weekly totals to the chart, without
 * rendering anything. The first tests send small plans through the conversion and look at sums,
 * days and blocks. The later ones lay out a chart from bare totals and check its axis, months,
 * averages and presses.
 */
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanPhase,
  CustomPlanVolume,
  RacePriority,
} from '@app/core/enumerations';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { previewItem, previewWeek } from '@testing/planPreviews';
import moment from 'moment-timezone';
import { expect, it } from 'vitest';
import { findWeekAt, layOutTssChart } from './chart/tssChartLayout';
import { convertPlanPreviewToOverviewBlocks, type OverviewSource } from './overviewConversion';

/**
 * The plan starts on a Wednesday, and its volume is Mid except for a change to Low on the Monday
 * of the second week. Tests can thus tell a block that begins on that day from one before it.
 */
const overviewOf = (Weeks: OverviewSource['Weeks'], events: PlanEvent[] = []) => {
  const second = parseDay('2025-01-13');
  const volumeChanges = [{ start: second, end: second, change: CustomPlanVolume.Low }];
  const Input = { name: 'Spring', startDate: parseDay('2025-01-08'), defaultVolume: CustomPlanVolume.Mid };
  return convertPlanPreviewToOverviewBlocks({ Weeks, Input: { ...Input, volumeChanges } }, events);
};

it.each([
  ['by their distance', null, 1500],
  ['as long as on the calendar', 1800, 1300],
])('adds up rides in minutes, runs in seconds and swims %s', (_, Duration, Distance) => {
  // The week counts the 10 planned for the run and nothing for the swim, so the ride brings the
  // other 50 of the 60. Of the 150 minutes, 60 are the run, 30 the swim in either case, and 60 the
  // ride.
  const run = previewItem({ ActivityType: ActivityType.Running, Duration: 3600, IntensityRating: 5, TSS: 10 });
  const swim = previewItem({ ActivityType: ActivityType.Swimming, Duration, Distance, TSS: null });
  const overview = overviewOf([previewWeek('2025-01-06', { Tuesday: [previewItem(), run], Friday: [swim] })]);
  const week = overview.blocks[0]!.weeks[0]!;
  expect([overview.totalWorkouts, week.workoutTss, week.duration.asMinutes()]).toEqual([3, 60, 150]);
  expect(week.weekdays).toMatchObject([{ id: '2025-01-07' }, { activities: [{ durationFormatted: '00:30:00' }] }]);
  expect([overview.dates.from, overview.dates.displayedToDate].map(dayIdOf)).toEqual(['2025-01-06', '2025-01-12']);
});

it.each(['Pacific/Auckland', 'America/Los_Angeles'])('puts each stage of a race in %s on its day and block', (zone) => {
  // The first two stages are an hour apart, on either side of midnight between Sunday and Monday.
  // The zones lie on opposite sides of UTC, so a day taken from UTC would be wrong for one of the
  // stages in each. The third stage falls after the plan and must not appear.
  const stages = ['2025-01-12T23:30', '2025-01-13T00:30', '2025-03-01'].map((time) => {
    return { id: time, type: ActivityType.Cycling, name: '', description: '', tss: 100, date: moment.tz(time, zone) };
  });
  const { StageRace: type, Gravel: targetDiscipline } = CustomPlanDiscipline;
  const race: PlanEvent = { id: 'tour', name: 'Tour', type, targetDiscipline, race: RacePriority.A, stages };
  const recovery = { IsRecoveryWeek: true, Template: { Phase: CustomPlanPhase.Build } };
  const weeks = [previewWeek('2025-01-06'), previewWeek('2025-01-13', {}, recovery)];
  const { blocks, totalEvents } = overviewOf(weeks, [race]);
  // It is one race, but it has a stage in each of the two blocks, and events are counted per
  // block.
  expect(totalEvents).toBe(2);
  expect(blocks).toMatchObject([
    {
      planTitle: 'General Base',
      volumeType: CustomPlanVolume.Mid,
      weeks: [{ eventTss: 100, weekdays: [{ id: '2025-01-12' }] }],
    },
    {
      planTitle: 'Recovery Week',
      volumeType: CustomPlanVolume.Low,
      weeks: [{ totalTss: 100, weekdays: [{ id: '2025-01-13' }] }],
    },
  ]);
});

function chartOf(totals: readonly number[], start = '2024-11-18') {
  const weeks = totals.map((totalTss, index) => {
    return { totalTss, workoutTss: totalTss, eventTss: 0, weekOf: parseDay(start).add(index, 'weeks') };
  });
  return layOutTssChart([{ phaseType: 'base', numWeeks: weeks.length, weeks }], 390);
}

it.each([
  [523, 600, 100],
  [290, 300, 50],
  [0, 100, 20],
])('the axis for a largest week of %i goes to %i by %i', (largest, top, step) => {
  const { yAxisTicks } = chartOf([largest]);
  // The ticks start at 0, so the second one equals the step.
  expect([yAxisTicks.at(-1), yAxisTicks[1]]).toEqual([top, step]);
});

// March 3 lies in the first seven days of its month, so March is marked although that week ends on
// the 9th. A start on March 10 is too late for this, and April comes first.
it.each([
  ['2025-03-03', ['2025-03-09', '2025-04-06']],
  ['2025-03-10', ['2025-04-06']],
])('a plan from %s names the months of %j', (start, days) => {
  expect(chartOf([50, 50, 50, 50, 50], start).months.map(({ date }) => dayIdOf(date))).toEqual(days);
});

it('averages six weeks, marks the months that begin, and finds the bar that was pressed', () => {
  const chart = chartOf([300, 60, 60, 60, 60, 60, 600]);
  // The first week gives 300 / 6 = 50. The seventh no longer includes the 300: (5 * 60 + 600) / 6
  // = 150.
  expect(chart.weeks.map(({ sixWeekAverageTss }) => sixWeekAverageTss)).toEqual([50, 60, 70, 80, 90, 100, 150]);
  expect(chart.months.map(({ date }) => dayIdOf(date))).toEqual(['2024-12-01', '2025-01-05']);
  const pressFirst = (steps: number, y: number) => findWeekAt(chart, chart.weeks[0]!.centre + steps * chart.step, y);
  // The first bar starts at y 80 and the second at 144. So 79 is just above the first bar and 81
  // is on it. Beyond half a step the second week is meant, which 81 misses and 180, below the
  // bars, still hits.
  expect([pressFirst(0, 79), pressFirst(0.49, 81), pressFirst(0.51, 81), pressFirst(0.51, 180)]).toEqual([
    -1, 0, -1, 1,
  ]);
});
