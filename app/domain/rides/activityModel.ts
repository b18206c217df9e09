// An activity of any sport as the web service sends it, and the rows and the ride file that are made from it.

import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { parseTimeSpan } from '@app/core/dates/timeSpan';
import { ActivityType } from '@app/core/enumerations';
import type { activityTable, cyclingActivityTable, runningActivityTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { RideFileContent, ShortIntervalSummary } from '@app/formats/ride-file/CyclingData';
import {
  type CamelCase,
  cyclingPointModelMapper,
  type ExtendIntervalModel,
  extendIntervalModelMapperV2,
  type IntervalModel,
  intervalModelMapper,
  type SimpleFilePointModel,
  simpleFilePointModelMapperV2,
  withIntensityFactors,
  type WorkoutPointModel,
} from '@app/formats/ride-file/rideDataModels';
import { foldInFakesFromRawIntervals } from '@app/formats/workout-file/courseIntervals';
import { ifPresent, parseInstant, withoutAbsent } from '../entities/modelFields';
import type { OutsideInfoModel } from './workoutRecordModel';

type ActivityRow = RowOf<typeof activityTable>;
type CyclingRow = RowOf<typeof cyclingActivityTable>;
type RunningRow = RowOf<typeof runningActivityTable>;
/**
 * Fields whose form in the rows differs from what is sent. They are left out of the row types and
 * declared again below as sent, except `imagesLastGenerated`, which toCyclingEntity sets to null
 * itself.
 */
type Converted = 'dateTime' | 'updated' | 'duration' | 'activeDuration' | 'imagesLastGenerated';

/**
 * Joins the columns of all three rows, each optional, so one model can be passed to each of the
 * mappers below.
 */
export interface ActivityModel extends Partial<Omit<ActivityRow & CyclingRow & RunningRow, Converted>> {
  id: string;
  dateTime?: string;
  updated?: string;
  /** A time span, or seconds. */
  duration?: string | number | null;
  /** In seconds. */
  activeDuration?: number | null;
  /**
   * Absent and null differ: without the field the stored outside columns stay untouched, while
   * null marks the ride as indoors and clears them.
   */
  outsideInfo?: CamelCase<OutsideInfoModel> | null;
  /** The intervals of a ride have figures, those of a run a title. */
  intervals?: (CamelCase<IntervalModel> & Partial<ShortIntervalSummary>)[] | null;
  data?: {
    workoutFilePoints?: CamelCase<SimpleFilePointModel>[] | null;
    extendIntervals?: CamelCase<ExtendIntervalModel>[] | null;
    workoutDataPoints: CamelCase<WorkoutPointModel>[];
  } | null;
}

function toDuration(sent: string | number | null): Duration {
  // Numbers are seconds and `durationOf` takes milliseconds, so 90 becomes 90,000. Null counts as
  // zero.
  return typeof sent === 'string' ? parseTimeSpan(sent) : durationOf(1000 * (sent ?? 0));
}

/** In all three rows, fields that the model lacks stay absent. */
export function toActivityEntity(model: ActivityModel): Partial<ActivityRow> {
  // The spread comes first so that the converted values replace the raw ones. The last three flags
  // do not depend on the model: a copy from the web service counts as present, stable and already
  // sent.
  return withoutAbsent({
    ...model,
    dateTime: ifPresent(model.dateTime, parseInstant),
    updated: ifPresent(model.updated, parseInstant),
    duration: ifPresent(model.duration, toDuration),
    isExternal: ifPresent(model.isExternal, Boolean),
    isManualMatch: ifPresent(model.isManualMatch, Boolean),
    isDeleted: false,
    isStable: true,
    isSynchronized: true,
  });
}

/**
 * Takes `data` and `outsideInfo` out of the spread, because the row holds only values derived from
 * them. If `data` is absent, the two flags made from it stay absent too, so a summary without
 * seconds does not reset them. If it is null, both become false.
 */
export function toCyclingEntity({ data, outsideInfo: outside, ...model }: ActivityModel): Partial<CyclingRow> {
  // An active duration of null stays null here, since `toDuration` would turn it into zero. A null
  // `useInTssScore` counts as true. One point with a numeric `w`, 0 included, is enough for
  // `hasPowerData`, and path coordinates count only for a ride with outside information.
  return withoutAbsent({
    ...model,
    activeDuration: ifPresent(model.activeDuration, (seconds) => (seconds === null ? null : toDuration(seconds))),
    duration: ifPresent(model.duration, toDuration),
    excludeFromPRs: ifPresent(model.excludeFromPRs, Boolean),
    excludeFromProgressionHistory: ifPresent(model.excludeFromProgressionHistory, Boolean),
    excludeFromKestrel: ifPresent(model.excludeFromKestrel, Boolean),
    useInTssScore: ifPresent(model.useInTssScore, (value) => Boolean(value ?? true)),
    isOutside: ifPresent(outside, Boolean),
    outsideElevationGain: outside && outside.elevationGain,
    outsideSource: outside && outside.source,
    outsideSpeedAvg: outside && outside.averageSpeed,
    outsideSpeedMax: outside && outside.maxSpeed,
    outsideWorkoutName: outside && outside.workoutName,
    hasPathCoordinates: ifPresent(data, (sent) =>
      Boolean(outside && sent?.workoutDataPoints.some(({ lat, lng, alt }) => lat && lng && alt)),
    ),
    hasPowerData: ifPresent(data, (sent) => Boolean(sent?.workoutDataPoints.some(({ w }) => typeof w === 'number'))),
    imagesLastGenerated: null,
  });
}

export function toRunningEntity(model: ActivityModel): Partial<RunningRow> {
  // Null is treated differently from a ride: the active duration becomes zero and `useInTssScore`
  // becomes false.
  return withoutAbsent({
    ...model,
    activeDuration: ifPresent(model.activeDuration, toDuration),
    duration: ifPresent(model.duration, toDuration),
    excludeFromRankings: ifPresent(model.excludeFromRankings, Boolean),
    excludeFromPersonalRecords: ifPresent(model.excludeFromPersonalRecords, Boolean),
    useInTssScore: ifPresent(model.useInTssScore, Boolean),
  });
}

/** Only rides and runs have a ride file, and a ride needs its FTP for the course. */
export function hasRideData({ type, data, intervals, originalFtp }: ActivityModel): boolean {
  // An original FTP of 0 counts as missing for a ride; a run is accepted without one.
  return !!data && !!intervals && (type === ActivityType.Running || (type === ActivityType.Cycling && !!originalFtp));
}

/**
 * Builds the content of the ride file, or gives undefined if `hasRideData` refuses the model. A
 * run gets titled intervals and its points; a ride also gets the course and the extended
 * intervals.
 */
export function toRideData(model: ActivityModel): RideFileContent | undefined {
  const { data, intervals, originalFtp = 0 } = model;
  // The first two checks repeat those in `hasRideData`, whose plain boolean result does not tell
  // the compiler that `data` and `intervals` are present.
  if (!data || !intervals || !hasRideData(model)) return undefined;
  const workoutData = cyclingPointModelMapper.mapFromAll(data.workoutDataPoints);

  if (model.type === ActivityType.Running) {
    // The title falls back to the description and then to an empty text, so it is a string in any
    // case.
    const intervalData = intervals.map(({ startTick, endTick, title, description, isCustom = false }) => ({
      startTick,
      endTick,
      title: title ?? description ?? '',
      isCustom,
    }));
    return { intervalData, workoutData };
  }

  // The course is scaled by the original FTP, which `hasRideData` has ensured is not 0 for a ride.
  const sparseCourseData = simpleFilePointModelMapperV2.mapFromAll(data.workoutFilePoints, originalFtp);
  // The intervals are measured against the ride's own FTP if it has one. `||` also passes over 0:
  // with an `ftp` of 0 and an original of 250, the factors use 250.
  const intervalData = withIntensityFactors(
    intervalModelMapper.mapCyclingIntervals(intervals),
    model.ftp || originalFtp,
  );
  // The course intervals are made from the two results above, so those come first, and the
  // intervals already carry their intensity factors when they are folded in.
  return {
    sparseCourseData,
    intervalData,
    courseIntervalData: foldInFakesFromRawIntervals(intervalData, sparseCourseData),
    extendIntervals: extendIntervalModelMapperV2.mapFromAll(data.extendIntervals),
    workoutData,
  };
}
