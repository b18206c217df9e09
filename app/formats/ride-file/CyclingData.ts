import { sumBy } from '@app/core/tools/numbers';
import type { ExtendInterval } from '../workout-file/extensions';
import type { CourseInterval, CoursePoint } from '../workout-file/WorkoutFile';

export enum WorkoutPointModelStatus {
  None = 0,
  Injected = 1,
  Paused = 2,
}

/** One recorded second. A reading that no sensor gave is null, which is not the same as 0. */
export interface WorkoutDataPoint {
  /** The second of the ride at whose end the point was recorded. */
  readonly ticks: number;
  readonly cadence: number | null;
  readonly heartRate: number | null;
  readonly power: number | null;
  /** In km/h. */
  readonly speed: number | null;
  /** The target from this tick on, in watts. */
  readonly targetPower: number | null;
  /** In metres. */
  readonly distance: number | null;
  /** The target just before this tick, in watts. */
  readonly startTargetPower: number | null;
  readonly latitude: number | null;
  readonly longitude: number | null;
  readonly altitude: number | null;
  readonly status: WorkoutPointModelStatus | null;
  /** A plain date, because a ride holds thousands of them. */
  readonly time: Date | null;
}

/** The figures of one interval, over the points at ticks `start` + 1 to `end`. */
export interface IntervalSummary extends CourseInterval {
  readonly kilojoules: number;
  readonly averageCadence: number;
  readonly averageHeartRate: number;
  readonly averagePower: number;
  readonly averageTargetPower: number;
  readonly normalizedPower: number;
  readonly trainingStressScore: number;
  readonly intensityFactor: number;
  readonly distance: number;
  /** The target without the rider's changes of intensity. Files do not keep it. */
  readonly averageOriginalTargetPower: number | null;
}

/** In the order of the ride file. */
export function figuresOf(summary: IntervalSummary): number[] {
  return [
    summary.kilojoules,
    summary.averageCadence,
    summary.averageHeartRate,
    summary.averagePower,
    summary.averageTargetPower,
    summary.normalizedPower,
    summary.trainingStressScore,
    summary.intensityFactor,
    summary.distance,
  ];
}

/** An interval of an activity of another sport. It has no figures. */
export interface ShortIntervalSummary {
  readonly startTick: number;
  readonly endTick: number;
  readonly title: string;
  readonly isCustom: boolean;
}

/** The content of a ride file. */
export interface CyclingData {
  readonly sparseCourseData: readonly CoursePoint[];
  /** With fillers and the interval of the whole workout. */
  readonly courseIntervalData: readonly CourseInterval[];
  readonly extendIntervals: readonly ExtendInterval[];
  /** In ascending order of ticks. */
  readonly workoutData: readonly WorkoutDataPoint[];
  readonly intervalData: readonly IntervalSummary[];
}

/** What a ride file can be written from. Activities of other sports have no course. */
export interface RideFileContent extends Partial<Omit<CyclingData, 'intervalData'>> {
  readonly workoutData: readonly WorkoutDataPoint[];
  readonly intervalData: readonly (IntervalSummary | ShortIntervalSummary)[];
}

// The first field of a line says which record the line holds.
export const COURSEDATA_TYPE_NAME = '0';
export const COURSEINTERVALDATA_TYPE_NAME = '1';
export const WORKOUTDATA_TYPE_NAME = '2';
export const INTERVALDATA_TYPE_NAME = '3';
export const EXTENDINTERVAL_TYPE_NAME = '4';

/** The point of a second that was not ridden. */
export function emptyDataPoint(ticks: number): WorkoutDataPoint {
  return {
    ticks,
    cadence: null,
    heartRate: null,
    power: null,
    speed: null,
    targetPower: null,
    distance: 0,
    startTargetPower: null,
    latitude: null,
    longitude: null,
    altitude: null,
    status: null,
    time: null,
  };
}

/** Appends a point. If the ride was rewound, the point replaces every point from its tick on. */
export function recordPoint<Point extends { readonly ticks: number }>(points: Point[], point: Point): void {
  while (points.length > 0 && points.at(-1)!.ticks >= point.ticks) points.pop();
  points.push(point);
}

/** In kilometres. Each point stands for one second. */
export function computeWorkoutDistanceFromSpeed(points: readonly Pick<WorkoutDataPoint, 'speed'>[]): number {
  return sumBy(points, ({ speed }) => speed || 0) / 3600;
}
