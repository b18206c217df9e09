// The data of a ride as the web service sends and takes it. Ride records come in Pascal case, activities in camel case.

import { durationOf } from '@app/core/dates/DateTime';
import { ApiTimeSpanFormat, formatDuration } from '@app/core/dates/timeSpan';
import { foldInFakesFromRawIntervals, isWorkoutInterval } from '../workout-file/courseIntervals';
import type { ExtendInterval } from '../workout-file/extensions';
import type { CoursePoint } from '../workout-file/WorkoutFile';
import type { CyclingData, IntervalSummary, WorkoutDataPoint, WorkoutPointModelStatus } from './CyclingData';
import { isSameInterval, readPointTime } from './parseRideFile';

/** A corner of the course: its second and its target in watts. */
export interface SimpleFilePointModel {
  T: number;
  V: number;
}

/**
 * Has no room for the applied and undo flags. The mapper sets them on the way in, and
 * toRidePackage refuses undo records on the way out.
 */
export interface ExtendIntervalModel {
  Start: number;
  Duration: number;
}

/** A recorded second as it arrives: ticks, cadence, heart rate, watts, speed, target, distance and position. */
export interface WorkoutPointModel {
  T: number;
  C: number | null;
  H: number | null;
  W: number | null;
  S: number | null;
  A: number | null;
  D: number | null;
  Lat: number | null;
  Lng: number | null;
  Alt: number | null;
  Status: WorkoutPointModelStatus | null;
  Time: string | null;
}

/** A recorded second as it is sent. */
export interface WorkoutDataModel {
  _ticks: number;
  Cadence: number | null;
  Distance: number | null;
  HRate: number | null;
  Kmh: number | null;
  Watts: number | null;
  TargetData: number | null;
  Time: string | null;
}

/**
 * The figures may be null here, whereas mapFromCyclingInterval turns null into 0.
 */
export interface IntervalModel {
  StartTick: number;
  EndTick: number;
  Description: string;
  AverageCadence: number | null;
  AverageHeartRate: number | null;
  AverageTargetPower: number | null;
  AveragePower: number | null;
  Kj: number | null;
  NormalizedPower: number | null;
  Tss: number | null;
}

export interface SentIntervalModel extends IntervalModel {
  /** How much of the interval was ridden. */
  Duration: string;
  /** 0 for the whole workout, 1 for any other interval. */
  TypeId: number;
}

/**
 * Only the recorded points are required. The other two lists may be absent and then count as
 * empty.
 */
export interface RideDataModel {
  WorkoutFilePoints?: SimpleFilePointModel[] | null;
  ExtendIntervals?: ExtendIntervalModel[] | null;
  WorkoutDataPoints: WorkoutPointModel[];
}

export interface RidePackageModel {
  WorkoutFilePoints: SimpleFilePointModel[];
  ExtendIntervals: ExtendIntervalModel[];
  DataList: WorkoutDataModel[];
  WeightedDataList: WorkoutDataModel[];
}

/**
 * Lowers the first letter of each key and keeps the value types: StartTick becomes startTick, and
 * T becomes t. The activity mappers take their shapes from this, so a field added to a model has
 * to be passed on there too.
 */
export type CamelCase<Model> = { [Key in keyof Model as Uncapitalize<Key & string>]: Model[Key] };

/** Converts one value or a list from the web service's form. A list that is absent counts as empty. */
function incoming<Model, Value, Context extends unknown[]>(mapFrom: (model: Model, ...context: Context) => Value) {
  // The wrapper hands the mapper its own context, such as the FTP. Giving mapFrom straight to map
  // would pass the index in that place.
  const mapFromAll = (models: readonly Model[] | null | undefined, ...context: Context) =>
    (models ?? []).map((model) => mapFrom(model, ...context));
  return { mapFrom, mapFromAll };
}

/**
 * The counterpart of incoming, except that the list must exist: null or undefined fails here.
 */
function outgoing<Value, Model, Context extends unknown[]>(mapTo: (value: Value, ...context: Context) => Model) {
  const mapToAll = (values: readonly Value[], ...context: Context) => values.map((value) => mapTo(value, ...context));
  return { mapTo, mapToAll };
}

/**
 * Converts between watts and percent of the FTP. Both directions round to whole numbers, so a
 * round trip can shift a target: at FTP 300, 200 watts become 67 percent, which goes back as 201
 * watts.
 */
export const simpleFilePointModelMapper = {
  ...incoming(({ T, V }: SimpleFilePointModel, ftp: number): CoursePoint => ({
    seconds: T,
    ftpPercent: Math.round((100 * V) / ftp),
  })),
  ...outgoing(({ seconds, ftpPercent }: CoursePoint, ftp: number): SimpleFilePointModel => ({
    T: seconds,
    V: Math.round((ftpPercent / 100) * ftp),
  })),
};

/**
 * An arriving extension is marked as applied, since toCyclingData takes the course points as they
 * come and does not work the extensions into them.
 */
export const extendIntervalModelMapper = {
  ...incoming(({ Start, Duration }: ExtendIntervalModel): ExtendInterval => ({
    start: Start,
    duration: Duration,
    applied: true,
    undo: false,
  })),
  ...outgoing(({ start, duration }: ExtendInterval): ExtendIntervalModel => ({ Start: start, Duration: duration })),
};

/** A reading that the web service leaves out is missing, not 0: a position of 0 would be drawn on the map. */
export const workoutPointModelMapper = incoming((point: WorkoutPointModel): WorkoutDataPoint => ({
  ticks: point.T,
  cadence: point.C ?? null,
  heartRate: point.H ?? null,
  power: point.W ?? null,
  speed: point.S ?? null,
  targetPower: point.A ?? null,
  distance: point.D || 0,
  startTargetPower: 0,
  latitude: point.Lat ?? null,
  longitude: point.Lng ?? null,
  altitude: point.Alt ?? null,
  status: point.Status ?? null,
  time: point.Time ? readPointTime(point.Time) : null,
}));

/**
 * Position, altitude and status are not sent. The time goes out as ISO text in UTC, and an invalid
 * Date becomes null.
 */
export const workoutDataModelMapper = outgoing((point: WorkoutDataPoint): WorkoutDataModel => ({
  _ticks: point.ticks,
  Cadence: point.cadence,
  Distance: point.distance,
  HRate: point.heartRate,
  Kmh: point.speed,
  Watts: point.power,
  TargetData: point.targetPower,
  Time: point.time?.toJSON() ?? null,
}));

/**
 * Both spellings of an interval end up here, so the defaults are set in one place. The intensity
 * factor stays 0 until withIntensityFactors fills it in.
 */
function mapFromCyclingInterval(interval: CamelCase<IntervalModel>): IntervalSummary {
  return {
    start: interval.startTick,
    end: interval.endTick,
    name: interval.description ?? '',
    averageCadence: interval.averageCadence || 0,
    averageHeartRate: interval.averageHeartRate || 0,
    averageTargetPower: interval.averageTargetPower || 0,
    averagePower: interval.averagePower || 0,
    kilojoules: interval.kj || 0,
    normalizedPower: interval.normalizedPower || 0,
    trainingStressScore: interval.tss || 0,
    intensityFactor: 0,
    distance: 0,
    averageOriginalTargetPower: null,
    isTest: false,
    isFake: false,
  };
}

/**
 * The two methods with Cycling in their names take camel case, while mapFrom and mapFromAll from
 * the spread take Pascal case. Outgoing summaries need the last recorded tick as context.
 */
export const intervalModelMapper = {
  mapFromCyclingInterval,
  mapCyclingIntervals: incoming(mapFromCyclingInterval).mapFromAll,
  ...incoming((interval: IntervalModel) =>
    mapFromCyclingInterval({
      startTick: interval.StartTick,
      endTick: interval.EndTick,
      description: interval.Description,
      averageCadence: interval.AverageCadence,
      averageHeartRate: interval.AverageHeartRate,
      averageTargetPower: interval.AverageTargetPower,
      averagePower: interval.AveragePower,
      kj: interval.Kj,
      normalizedPower: interval.NormalizedPower,
      tss: interval.Tss,
    }),
  ),
  ...outgoing((summary: IntervalSummary, lastTick: number): SentIntervalModel => {
    // For an interval from 60 to 120, a ride that ends at tick 90 gives 30 seconds. One that ends
    // at tick 50 would give -10, which the lower bound turns into 0.
    const riddenSeconds = Math.max(0, Math.min(summary.end, lastTick) - summary.start);
    // Kilojoules read from a ride file can have a fraction, so they are rounded here. The other
    // figures go out as they are.
    return {
      AverageCadence: summary.averageCadence,
      AverageHeartRate: summary.averageHeartRate,
      AverageTargetPower: summary.averageTargetPower,
      AveragePower: summary.averagePower,
      Description: summary.name,
      Duration: formatDuration(durationOf(1000 * riddenSeconds), ApiTimeSpanFormat),
      EndTick: summary.end,
      Kj: Math.round(summary.kilojoules),
      NormalizedPower: summary.normalizedPower,
      StartTick: summary.start,
      Tss: summary.trainingStressScore,
      TypeId: isWorkoutInterval(summary) ? 0 : 1,
    };
  }),
};

/**
 * The V2 mappers rename the keys and leave the rest to the Pascal case mappers, so that rounding
 * and defaults stay the same for records and activities.
 */
export const simpleFilePointModelMapperV2 = incoming(({ t, v }: CamelCase<SimpleFilePointModel>, ftp: number) =>
  simpleFilePointModelMapper.mapFrom({ T: t, V: v }, ftp),
);

export const extendIntervalModelMapperV2 = incoming(({ start, duration }: CamelCase<ExtendIntervalModel>) =>
  extendIntervalModelMapper.mapFrom({ Start: start, Duration: duration }),
);

/**
 * Readings left out are still undefined at this point; workoutPointModelMapper turns them into
 * null, and the distance into 0.
 */
export const cyclingPointModelMapper = incoming(
  ({ t: T, c: C, h: H, w: W, s: S, a: A, d: D, lat, lng, alt, status, time }: CamelCase<WorkoutPointModel>) =>
    workoutPointModelMapper.mapFrom({ T, C, H, W, S, A, D, Lat: lat, Lng: lng, Alt: alt, Status: status, Time: time }),
);

/** The web service keeps no intensity for an interval. It follows from the normalized power and the ride's FTP. */
export function withIntensityFactors(summaries: readonly IntervalSummary[], ftp: number): IntervalSummary[] {
  // A normalized power of 170 at FTP 200 gives 0.85. The FTP must not be 0; toCyclingData makes
  // sure of that by falling back to the original one.
  return summaries.map((summary) => ({ ...summary, intensityFactor: summary.normalizedPower / ftp }));
}

/** The ride data of an incoming record, or undefined when it brings none. */
export function toCyclingData(
  { Data, Intervals, Ftp }: { Data?: RideDataModel | null; Intervals?: readonly IntervalModel[] | null; Ftp?: number },
  originalFtp: number | null | undefined,
): CyclingData | undefined {
  // An original FTP of 0 counts as absent too, since the course targets are divided by it.
  if (!Data || !Intervals || !originalFtp) return undefined;
  // Without this check mapFromAll would take the absent list as empty, and the ride would quietly
  // arrive with no points.
  if (!Data.WorkoutDataPoints) throw new Error('The ride data has no list of points.');
  // Two FTPs are in play: the course is converted with the original one, the intensity factors
  // with the record's own if it has one.
  const sparseCourseData = simpleFilePointModelMapper.mapFromAll(Data.WorkoutFilePoints, originalFtp);
  const intervalData = withIntensityFactors(intervalModelMapper.mapFromAll(Intervals), Ftp || originalFtp);
  return {
    sparseCourseData,
    intervalData,
    courseIntervalData: foldInFakesFromRawIntervals(intervalData, sparseCourseData),
    extendIntervals: extendIntervalModelMapper.mapFromAll(Data.ExtendIntervals),
    workoutData: workoutPointModelMapper.mapFromAll(Data.WorkoutDataPoints),
  };
}

export function toRidePackage(
  data: Pick<CyclingData, 'sparseCourseData' | 'extendIntervals' | 'workoutData'>,
  originalFtp: number,
): RidePackageModel {
  // The model cannot carry the undo flag, so an undo record would arrive as one more extension.
  // Throwing comes before any conversion.
  if (data.extendIntervals.some(({ undo }) => undo)) throw new Error('Cannot sync undo intervals to the server');
  // Both lists of the package are this same array, so a change to one shows in the other.
  const points = workoutDataModelMapper.mapToAll(data.workoutData);
  return {
    WorkoutFilePoints: simpleFilePointModelMapper.mapToAll(data.sparseCourseData, originalFtp),
    ExtendIntervals: extendIntervalModelMapper.mapToAll(data.extendIntervals),
    DataList: points,
    WeightedDataList: points,
  };
}

/** The summaries in the order of the course. */
export function toIntervalModels({ courseIntervalData, intervalData, workoutData }: CyclingData): SentIntervalModel[] {
  // The course decides what is sent: fillers are dropped, and a summary that matches no interval
  // of the course is left out.
  const summaries = courseIntervalData
    .filter(({ isFake }) => !isFake)
    .map((interval) => {
      const summary = intervalData.find((candidate) => isSameInterval(candidate, interval));
      // A ride with an unmatched interval is refused as a whole instead of being sent with a gap.
      if (!summary) throw new Error(`The interval from ${interval.start} to ${interval.end} has no summary.`);
      return summary;
    });
  // The last tick limits the Duration of the intervals. With no recorded points it is 0, and so is
  // the duration of intervals that start at 0 or later.
  return intervalModelMapper.mapToAll(summaries, workoutData.at(-1)?.ticks ?? 0);
}
