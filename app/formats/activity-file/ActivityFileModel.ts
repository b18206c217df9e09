import type { ActivityType } from '@app/core/enumerations';
import { pick } from '@app/core/tools/collections';
import type { DecodeType, PoolLengthUnit } from '@app/core/units/conversions';
import moment from 'moment';
import type { WorkoutDataPoint, WorkoutPointModelStatus } from '../ride-file/CyclingData';
import type { CoursePoint } from '../workout-file/WorkoutFile';

/** One second of a run, a swim or another sport. Unlike in a ride, its speed is in metres per second. */
export type ActivityPoint = Pick<
  WorkoutDataPoint,
  'ticks' | 'power' | 'targetPower' | 'cadence' | 'heartRate' | 'speed' | 'distance' | 'altitude' | 'status'
> &
  Partial<Pick<WorkoutDataPoint, 'latitude' | 'longitude' | 'time'>>;

/** An average is 0 if there is no reading. */
export interface ActivityInterval {
  /** In seconds from the start. */
  readonly start: number;
  readonly end: number;
  readonly name: string;
  readonly averageCadence: number;
  readonly averageHeartRate: number;
}

/** In metres, and metres per second. */
export interface Lap {
  readonly distance: number;
  readonly maxSpeed: number;
}

/** What was recorded of an activity. Every sport has points; the other fields may be missing. */
export interface ActivityFileModel {
  readonly workoutData: readonly ActivityPoint[];
  /** In seconds, with pauses. */
  readonly duration?: number | null;
  /** In seconds. */
  readonly activeDuration?: number | null;
  readonly laps?: readonly Lap[];
  readonly poolLengthUnit?: PoolLengthUnit | null;
  /** In the pool's unit. */
  readonly poolLength?: number | null;
  /** The watch's number for the kind of swim. */
  readonly subSport?: number | null;
  readonly decodeType?: DecodeType;
  readonly intervalData?: readonly ActivityInterval[];
  /** As they were sent, without averages. */
  readonly intervals?: readonly SentInterval[] | null;
  /** Only a ride has a course. */
  readonly sparseCourseData?: readonly CoursePoint[];
}

type Sent<Fields extends string> = { readonly [Field in Fields]?: number | null };

/** The recording of a swim or another sport without a ride file, as the web service sends it. */
export interface ActivityFileRecord extends Sent<'duration' | 'activeDuration' | 'poolLength' | 'subSport'> {
  readonly activityType?: ActivityType;
  readonly decodeType?: DecodeType;
  readonly poolLengthUnit?: PoolLengthUnit | null;
  /** One for each second. */
  readonly dataPoints?: readonly SentPoint[] | null;
  readonly intervals?: readonly SentInterval[] | null;
  readonly intervalSummaries?: readonly IntervalSummaryRecord[] | null;
}

interface SentPoint extends Sent<
  'cadence' | 'distance' | 'heartRate' | 'speed' | 'elevationInMeters' | 'latitude' | 'longitude'
> {
  readonly time?: string | null;
  readonly status?: WorkoutPointModelStatus | null;
}

interface SentInterval {
  readonly title?: string | null;
  readonly startTick: number;
  readonly endTick: number;
}

interface IntervalSummaryRecord extends SentInterval, Sent<'distance' | 'maxSpeed' | 'avgCadence' | 'avgHeartRate'> {}

export function toActivityFileModel(record: ActivityFileRecord): ActivityFileModel {
  const workoutData = (record.dataPoints ?? []).map((point, ticks) => ({
    ticks,
    power: null,
    targetPower: null,
    cadence: point.cadence ?? null,
    heartRate: point.heartRate ?? null,
    speed: point.speed ?? null,
    distance: point.distance ?? null,
    altitude: point.elevationInMeters ?? null,
    status: point.status ?? null,
    latitude: point.latitude ?? null,
    longitude: point.longitude ?? null,
    time: point.time ? moment.utc(point.time).toDate() : null,
  }));
  const laps = (record.intervalSummaries ?? []).map(({ startTick, endTick, distance, maxSpeed }) => {
    const points = workoutData.slice(startTick, endTick + 1);
    return { distance: distance ?? changeOver(points, 'distance'), maxSpeed: maxSpeed ?? highest(points, 'speed') };
  });
  const intervalData = (record.intervalSummaries ?? []).map((summary) => ({
    name: summary.title ?? '',
    start: summary.startTick,
    end: summary.endTick,
    averageCadence: summary.avgCadence ?? 0,
    averageHeartRate: summary.avgHeartRate ?? 0,
  }));
  const sent = pick(record, [
    'duration',
    'activeDuration',
    'poolLengthUnit',
    'poolLength',
    'subSport',
    'decodeType',
    'intervals',
  ]);
  return { ...sent, workoutData, laps, intervalData };
}

/** In metres. The first and the last seconds of a recording often lack the reading. */
export function changeOver(points: readonly ActivityPoint[], key: 'distance' | 'altitude'): number {
  const isMeasured = (point: ActivityPoint) => point[key] !== null;
  return (points.findLast(isMeasured)?.[key] ?? 0) - (points.find(isMeasured)?.[key] ?? 0);
}

/** 0 if no item has the reading. A long recording has more points than `Math.max` takes arguments. */
export function highest<Key extends string>(items: readonly Readonly<Record<Key, number | null>>[], key: Key): number {
  return items.reduce((most, item) => Math.max(most, item[key] ?? 0), 0);
}
