// Where the chart of weekly training stress draws what, in points from its top left corner.

import type { StoredDay } from '@app/core/dates/StoredDay';
import { sum } from '@app/core/tools/numbers';
import type { PhaseType } from '@app/domain/plans/custom/planBlocks';
import { scaleBand, scaleLinear } from 'd3-scale';
import type { OverviewBlock, OverviewWeek } from '../OverviewData';

export const yAxisLabelsSection = { width: 30, height: 160, marginRight: 5 };
/** The bars stand between these edges and the right and upper edge of the drawing. */
export const BARS_LEFT = yAxisLabelsSection.width + yAxisLabelsSection.marginRight;
export const BARS_BOTTOM = yAxisLabelsSection.height;

export const tssChartColors = {
  base: '#F7B604',
  recovery: '#F7B604',
  build: '#E45814',
  specialty: '#801810',
  event: '#34681A',
  workout: '#5bb836',
  movingAverage: '#a9a9a9',
  grid: '#aaaaaa4f',
};

const LEAST_WEEK_WIDTH = 23;
const BAND_PADDING = 0.45;
const TICK_COUNT = 6;
const AVERAGED_WEEKS = 6;

export type ChartBlock = Pick<OverviewBlock, 'phaseType' | 'numWeeks'> & {
  readonly weeks: readonly Pick<OverviewWeek, 'workoutTss' | 'eventTss' | 'totalTss' | 'weekOf'>[];
};

export type ChartWeek = ChartBlock['weeks'][number] & {
  readonly left: number;
  readonly centre: number;
  /** The first weeks are divided by six too, because the plan knows no training before its start. */
  readonly sixWeekAverageTss: number;
};

export interface TssChartLayout {
  readonly width: number;
  readonly weekWidth: number;
  /** From one bar to the next. */
  readonly step: number;
  readonly yOf: (tss: number) => number;
  readonly yAxisTicks: readonly number[];
  readonly weeks: readonly ChartWeek[];
  readonly phases: readonly { readonly phase: PhaseType; readonly left: number; readonly width: number }[];
  /** Each month at the week that holds its first day, and the first month also if the plan starts within its first week. */
  readonly months: readonly { readonly date: StoredDay; readonly x: number }[];
}

export function layOutTssChart(blocks: readonly ChartBlock[], visibleWidth: number): TssChartLayout {
  const planWeeks = blocks.flatMap((block) => block.weeks);
  const totals = planWeeks.map(({ totalTss }) => totalTss);
  const width = Math.max(visibleWidth, LEAST_WEEK_WIDTH * planWeeks.length);
  const bands = scaleBand(planWeeks.keys(), [BARS_LEFT, width]).padding(BAND_PADDING);
  const [weekWidth, step] = [bands.bandwidth(), bands.step()];
  // A plan without any stress still gets an axis.
  const yOf = scaleLinear([0, Math.max(0, ...totals) || 100], [BARS_BOTTOM, 0]).nice(TICK_COUNT);

  const weeks = planWeeks.map((week, index) => {
    const left = bands(index)! + weekWidth / 2;
    const recent = totals.slice(Math.max(0, index + 1 - AVERAGED_WEEKS), index + 1);
    const sixWeekAverageTss = sum(recent) / AVERAGED_WEEKS;
    return { ...week, left, centre: left + weekWidth / 2, sixWeekAverageTss };
  });

  let weekIndex = 0;
  const phases = blocks.map(({ phaseType, numWeeks, weeks: own }, index) => {
    const previous = blocks[index - 1];
    const overlap = previous && previous.numWeeks > previous.weeks.length ? weekWidth / 2 : 0;
    const left = weeks[weekIndex]!.left + overlap;
    weekIndex += own.length;
    return { phase: phaseType, left, width: (numWeeks - 1) * step + weekWidth - overlap };
  });

  const months = weeks.flatMap(({ weekOf, left }, index) => {
    const sunday = weekOf.clone().add(6, 'days');
    const startsMonth = sunday.date() <= 7 || (index === 0 && weekOf.date() <= 7);
    return startsMonth ? { date: sunday, x: left - weekWidth / 2 } : [];
  });
  return { width, weekWidth, step, yOf, yAxisTicks: yOf.ticks(TICK_COUNT), weeks, phases, months };
}

/** The index of the week whose bar was pressed. A press just beside or below the bar counts too. -1 for none. */
export function findWeekAt({ weeks, weekWidth, step, yOf }: TssChartLayout, x: number, y: number): number {
  const tolerance = weeks.length < 2 ? 1.25 * weekWidth : step;
  return weeks.findIndex(({ centre, totalTss }) => Math.abs(centre - x) <= tolerance / 2 && yOf(totalTss) <= y);
}
