import type { ExtendInterval } from '../workout-file/extensions';
import type { CourseInterval, CoursePoint } from '../workout-file/WorkoutFile';
import {
  COURSEDATA_TYPE_NAME,
  COURSEINTERVALDATA_TYPE_NAME,
  EXTENDINTERVAL_TYPE_NAME,
  figuresOf,
  INTERVALDATA_TYPE_NAME,
  type IntervalSummary,
  type RideFileContent,
  type ShortIntervalSummary,
  WORKOUTDATA_TYPE_NAME,
  type WorkoutDataPoint,
} from './CyclingData';

/** The lines of a ride file, without line ends. */
export function* serializeRideFile(data: RideFileContent): Generator<string> {
  for (const point of data.sparseCourseData ?? []) yield serializeCourseData(point);
  for (const interval of data.courseIntervalData ?? []) yield serializeCourseIntervalData(interval);
  for (const extension of data.extendIntervals ?? []) yield serializeExtendInterval(extension);
  for (const point of data.workoutData) yield serializeWorkoutData(point);
  for (const summary of data.intervalData) yield serializeIntervalData(summary);
}

/** The text of a ride file, one line at a time. */
export function* asLines(data: RideFileContent): Generator<string> {
  for (const line of serializeRideFile(data)) yield `${line}\n`;
}

export function serializeCourseData({ seconds, ftpPercent }: CoursePoint): string {
  return line(COURSEDATA_TYPE_NAME, seconds, ftpPercent);
}

export function serializeCourseIntervalData({ start, end, name, isTest, isFake }: CourseInterval): string {
  return line(COURSEINTERVALDATA_TYPE_NAME, start, end, text(name), flag(isTest), flag(isFake));
}

export function serializeExtendInterval({ start, duration, applied, undo }: ExtendInterval): string {
  return line(EXTENDINTERVAL_TYPE_NAME, start, duration, flag(applied), flag(undo));
}

export function serializeWorkoutData(point: WorkoutDataPoint): string {
  return line(
    WORKOUTDATA_TYPE_NAME,
    point.ticks,
    fixed(point.cadence, 0),
    fixed(point.heartRate, 0),
    fixed(point.power, 0),
    shortest(point.speed),
    // Readers skip this field.
    0,
    fixed(point.targetPower, 0),
    shortest(point.distance),
    point.startTargetPower === null ? '' : fixed(point.startTargetPower, 0),
    fixed(point.latitude, 8),
    fixed(point.longitude, 8),
    fixed(point.altitude, 1),
    point.status,
    time(point.time),
  );
}

export function serializeIntervalData(summary: IntervalSummary | ShortIntervalSummary): string {
  if (!('start' in summary)) {
    const { startTick, endTick, title, isCustom } = summary;
    return line(INTERVALDATA_TYPE_NAME, startTick, endTick, text(title), flag(isCustom));
  }
  return line(
    INTERVALDATA_TYPE_NAME,
    summary.start,
    summary.end,
    text(summary.name),
    flag(summary.isTest),
    ...figuresOf(summary),
  );
}

const line = (...fields: (string | number | null)[]) => fields.join('\t');

/** Nothing is quoted, so a tab or a line end inside a name would begin a new field. */
const text = (name: string | null) => (name ?? '').replace(/[\t\r\n]/g, ' ');

const flag = (value: boolean) => (value ? 'True' : 'False');

function fixed(value: number | null, decimals: number): string | number {
  if (value === null) return 'null';
  // Most readings are whole numbers, for which `toFixed` would be the slowest step of writing a ride.
  return decimals === 0 && Number.isSafeInteger(value) ? value : (value || 0).toFixed(decimals);
}

const shortest = (value: number | null) => (value === null ? 'null' : value || 0);

/** Sixty points in a row share their minute, and formatting a date costs as much as all the rest of a line. */
let lastMinute = { minute: Number.NaN, text: '' };

function time(value: Date | null): string {
  if (!value?.getTime()) return 'null';
  const minute = Math.floor(value.getTime() / 60_000);
  if (minute !== lastMinute.minute) lastMinute = { minute, text: value.toISOString().slice(0, 17) };
  return `${lastMinute.text}${String(value.getUTCSeconds()).padStart(2, '0')}Z`;
}
