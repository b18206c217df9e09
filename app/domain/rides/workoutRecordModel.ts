/*
 * Translates ride records between the web service's capitalised JSON and the stored row. Incoming
 * models go through `toPartialEntity`, which keeps "left out" (undefined) apart from "empty"
 * (null), and `toEntity` then drops what was left out so that a partial answer does not erase
 * stored values. Outgoing records go through `toModel`, which combines the row with the ride's
 * data and prefers figures from that data. The two directions have separate model types because
 * durations, ride data and intervals are written differently in each.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ApiTimeSpanFormat, formatDuration, parseTimeSpan } from '@app/core/dates/timeSpan';
import { ActivityType, type IntegrationTokenType } from '@app/core/enumerations';
import type { DbWorkoutRecord, SentWorkoutRecord } from '@app/data/tables/activityTables';
import type { CapitalisedModelOf } from '@app/data/tables/models';
import { computeWorkoutDistanceFromSpeed, type CyclingData } from '@app/formats/ride-file/CyclingData';
import {
  type IntervalModel,
  type RideDataModel,
  type RidePackageModel,
  type SentIntervalModel,
  toIntervalModels,
  toRidePackage,
} from '@app/formats/ride-file/rideDataModels';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import moment from 'moment';
import { ifPresent, withoutAbsent } from '../entities/modelFields';

type Fields = CapitalisedModelOf<SentWorkoutRecord>;
/**
 * Adds null to each field whose type admits a boolean, since the web service may send a flag as
 * null. `toPartialEntity` turns such a null into false, or into true for `UseInTssScore`.
 */
type WithUnsetFlags<Model> = { [Name in keyof Model]: Model[Name] | (boolean extends Model[Name] ? null : never) };
/**
 * The durations are taken out because they arrive in another form than they are sent: an active
 * duration of 90 comes in as a number of seconds and goes out as "00:00:01:30.000".
 */
type SharedFields = Omit<Fields, 'ActiveDuration' | 'Duration'>;

/**
 * These values become the flat `outside...` fields of the row. The presence of the object is
 * itself the sign of an outside ride.
 */
export interface OutsideInfoModel {
  ElevationGain: number | null;
  AverageSpeed: number | null;
  MaxSpeed: number | null;
  WorkoutName: string | null;
  Source: IntegrationTokenType | null;
}

/** A ride record as the web service sends it. Some resources leave fields out. */
export interface WorkoutRecordModel extends Partial<WithUnsetFlags<SharedFields>> {
  Id: string;
  /** In seconds. */
  ActiveDuration?: number | null;
  /** As "d.hh:mm:ss". */
  Duration?: string;
  OutsideInfo?: OutsideInfoModel | null;
  /**
   * Null means that there is no ride data and sets the power and coordinate flags to false. When
   * the field is left out, both flags stay undefined.
   */
  Data?: RideDataModel | null;
  Intervals?: IntervalModel[] | null;
}

/** A ride record as the web service takes it. */
export interface SentWorkoutRecordModel extends Fields {
  OutsideInfo: null;
  Data: null;
  /**
   * The readings travel in here, while `Data` stays null.
   */
  Package: RidePackageModel;
  Intervals: SentIntervalModel[];
  FailReason: null;
  Failed: false;
}

/**
 * The id is required even in a partial record, as it tells which row the fields belong to.
 */
export type PartialWorkoutRecord = Partial<DbWorkoutRecord> & { id: string };

/** A field that the web service left out is undefined. */
export function toPartialEntity(model: WorkoutRecordModel): PartialWorkoutRecord {
  // Both may be undefined or null, and the difference matters below. A null `OutsideInfo` makes
  // `isOutside` false and the other outside fields null, while a missing one leaves them
  // undefined.
  const { Data: data, OutsideInfo: outside } = model;
  // Times without an offset are read as UTC, and active seconds are multiplied by 1000 for
  // `durationOf`. A reading of 0 W still counts as power data. The closing `satisfies` makes the
  // compiler demand an entry for each column except `motivation`, which is not taken from the
  // model, so a new column must be handled here.
  return {
    id: model.Id,
    activityType: model.ActivityType ?? ActivityType.Cycling,
    updated: ifPresent(model.Updated, (text) => moment.utc(text)),
    dateTime: ifPresent(model.DateTime, (text) => moment.utc(text)),
    activeDuration: ifPresent(model.ActiveDuration, (seconds) =>
      seconds === null ? null : durationOf(1000 * seconds),
    ),
    duration: ifPresent(model.Duration, (text) => parseTimeSpan(text)),
    excludeFromPRs: ifPresent(model.ExcludeFromPRs, Boolean),
    isManualMatch: ifPresent(model.IsManualMatch, Boolean),
    isOutside: ifPresent(outside, Boolean),
    outsideElevationGain: outside && outside.ElevationGain,
    outsideSpeedAvg: outside && outside.AverageSpeed,
    outsideSpeedMax: outside && outside.MaxSpeed,
    outsideWorkoutName: outside && outside.WorkoutName,
    outsideSource: outside && outside.Source,
    hasPathCoordinates: ifPresent(data, (sent) =>
      Boolean(outside && sent?.WorkoutDataPoints.some(({ Lat, Lng, Alt }) => Lat && Lng && Alt)),
    ),
    hasPowerData: ifPresent(data, (sent) => Boolean(sent?.WorkoutDataPoints.some(({ W }) => typeof W === 'number'))),
    useInTssScore: ifPresent(model.UseInTssScore, (value) => Boolean(value ?? true)),
    excludeFromProgressionHistory: ifPresent(model.ExcludeFromProgressionHistory, Boolean),
    excludeFromKestrel: ifPresent(model.ExcludeFromKestrel, Boolean),
    appVersion: model.AppVersion,
    averagePower: model.AveragePower,
    clientSupportLevel: model.ClientSupportLevel,
    distance: model.Distance,
    ftp: model.Ftp,
    originalFtp: model.OriginalFtp,
    postRideFtp: model.PostRideFtp,
    recommendedFtp: model.RecommendedFtp,
    groupWorkoutSessionId: model.GroupWorkoutSessionId,
    kj: model.Kj,
    memberId: model.MemberId,
    normalizedPower: model.NormalizedPower,
    notes: model.Notes,
    os: model.Os,
    powerSource: model.PowerSource,
    stressEstimateType: model.StressEstimateType,
    stressEstimateValue: model.StressEstimateValue,
    tss: model.Tss,
    workoutId: model.WorkoutId,
    isDeleted: false,
    isStable: true,
    isSynchronized: true,
    imagesLastGenerated: null,
  } satisfies Record<Exclude<keyof DbWorkoutRecord, 'motivation'>, unknown>;
}

/** Only the fields that the web service sent, so that the result can be laid over a stored record. */
export function toEntity(model: WorkoutRecordModel): PartialWorkoutRecord {
  // The activity type, with Cycling as its default, and the fixed state fields such as
  // `isSynchronized` are in the result whatever was sent, so laying it over a row sets those too.
  return { ...withoutAbsent(toPartialEntity(model)), id: model.Id };
}

export function toModel(record: DbWorkoutRecord, data: CyclingData): SentWorkoutRecordModel {
  // The package is built with the original FTP. The record's `ftp` is sent only as a field of its
  // own.
  const ridePackage = toRidePackage(data, record.originalFtp);
  // The first interval that stands for the workout supplies power, work and stress. Without one,
  // or where its figure is null, the `??` below falls back to the stored value, and a computed 0
  // is kept.
  const workout = data.intervalData.find(isWorkoutInterval);
  // Distance is computed again from the speed readings, not copied from the row. `ActiveDuration`
  // is null only when the row has none: a duration of zero is still an object, so it is sent as
  // zeros.
  return {
    Id: record.id,
    AppVersion: record.appVersion,
    AveragePower: workout?.averagePower ?? record.averagePower,
    ActiveDuration: record.activeDuration ? formatDuration(record.activeDuration, ApiTimeSpanFormat) : null,
    ClientSupportLevel: record.clientSupportLevel,
    Data: null,
    DateTime: record.dateTime.toISOString(),
    Distance: computeWorkoutDistanceFromSpeed(data.workoutData),
    Duration: formatDuration(record.duration, ApiTimeSpanFormat),
    ExcludeFromPRs: record.excludeFromPRs,
    Ftp: record.ftp,
    OriginalFtp: record.originalFtp,
    PostRideFtp: record.postRideFtp,
    RecommendedFtp: record.recommendedFtp,
    GroupWorkoutSessionId: record.groupWorkoutSessionId,
    IsManualMatch: Boolean(record.isManualMatch),
    Intervals: toIntervalModels(data),
    Kj: workout?.kilojoules ?? record.kj,
    MemberId: record.memberId,
    Motivation: record.motivation,
    Notes: record.notes,
    NormalizedPower: workout?.normalizedPower ?? record.normalizedPower,
    Os: record.os,
    OutsideInfo: null,
    Package: ridePackage,
    PowerSource: record.powerSource,
    StressEstimateValue: record.stressEstimateValue,
    StressEstimateType: record.stressEstimateType,
    Tss: workout?.trainingStressScore ?? record.tss,
    Updated: record.updated.toISOString(),
    UseInTssScore: record.useInTssScore,
    ExcludeFromKestrel: record.excludeFromKestrel,
    ExcludeFromProgressionHistory: record.excludeFromProgressionHistory,
    WorkoutId: record.workoutId,
    FailReason: null,
    Failed: false,
    ActivityType: record.activityType,
  };
}
