import { mean } from '@app/core/tools/numbers';
import type { WorkoutDataPoint } from '../ride-file/CyclingData';
import type { CoursePoint } from '../workout-file/WorkoutFile';

export type ChartPoint = Pick<WorkoutDataPoint, 'ticks' | 'power' | 'heartRate' | 'targetPower' | 'speed'>;
type Reading = Exclude<keyof ChartPoint, 'ticks'>;

export interface ChartInput {
  readonly workoutData: readonly ChartPoint[];
  readonly width: number;
  readonly height: number;
  readonly durationSeconds: number;
}

/** Out of this many segments, a line keeps one. */
const THINNING = 10;
/** The heart rate that an activity's chart draws at half height. */
const HEART_RATE_SCALE = 200;

export function workoutDuration(points: readonly CoursePoint[]): number {
  return points.reduce((longest, { seconds }) => Math.max(longest, seconds), 0);
}

/** The points of a polyline, with the FTP at half height. */
export function generateCourseDataLinepoints(width: number, height: number, points: readonly CoursePoint[]): string {
  const duration = workoutDuration(points);
  if (duration === 0) return '';
  return points
    .filter(({ ftpPercent }) => ftpPercent)
    .map(({ seconds, ftpPercent }) => `${(width / duration) * seconds},${heightOf(ftpPercent, 100, height)}`)
    .join(' ');
}

/** The paths of a ride, all scaled by the FTP. A missing reading leaves a gap. */
export function generateWorkoutRecordLines(chart: ChartInput & { readonly ftp: number }) {
  const line = (values: readonly (number | null)[]) => pathOf(chart, values, chart.ftp, 'gaps');
  return {
    power: line(smoothed(chart, 'power')),
    heartRate: line(smoothed(chart, 'heartRate')),
    targetPower: line(chart.workoutData.map(({ targetPower }) => targetPower)),
  };
}

/**
 * The paths of an activity, with its mean speed and mean power at half height. The caller adds the point at which each
 * path begins.
 */
export function generateActivityLines(chart: ChartInput) {
  const line = (reading: Reading, scale = meanOf(chart.workoutData, reading) ?? 0) =>
    pathOf(chart, smoothed(chart, reading), scale, 'continuous');
  return { speed: line('speed'), power: line('power'), heartRate: line('heartRate', HEART_RATE_SCALE) };
}

function heightOf(value: number, atHalfHeight: number, height: number): number {
  return height - ((value / atHalfHeight) * height) / 2;
}

/** Zeros do not count, so that coasting does not pull a line down. */
function meanOf(points: readonly ChartPoint[], reading: Reading): number | null {
  const values = points.map((point) => point[reading] ?? 0).filter((value) => value !== 0);
  return values.length > 0 ? mean(values) : null;
}

/** Averages each reading over the seconds that share its pixel. */
function smoothed({ workoutData, width, durationSeconds }: ChartInput, reading: Reading): (number | null)[] {
  const seconds = Math.ceil(durationSeconds / width);
  return workoutData.map((point, index) => {
    if (point[reading] === null) return null;
    const recent = workoutData.slice(Math.max(index - seconds, 0), index + 1);
    return meanOf(
      recent.filter(({ ticks }) => ticks > point.ticks - seconds),
      reading,
    );
  });
}

function pathOf(
  chart: ChartInput,
  values: readonly (number | null)[],
  scale: number,
  style: 'gaps' | 'continuous',
): string {
  const { workoutData, width, height, durationSeconds } = chart;
  if (!(scale > 0 && durationSeconds > 0)) return '';
  const commands: string[] = [];
  let segments = 0;
  for (const [index, value] of values.entries()) {
    if (value === null) continue;
    const isStart = style === 'gaps' && (values[index - 1] ?? null) === null;
    if (!isStart && segments++ % THINNING !== 0) continue;
    const x = (width / durationSeconds) * workoutData[index]!.ticks;
    commands.push(`${isStart ? 'M' : 'L'}${x} ${heightOf(value, scale, height)}`);
  }
  return commands.join(' ');
}
