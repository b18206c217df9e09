/*
 * Serves activities in two forms and takes edits and deletions of them. The synchronised list
 * sends each with its recording through `toModel`, which shapes rides and other sports
 * differently, while a request for one id gets the file form with a summary of each lap. Both join
 * an activity with the recording stored under the same id. An edit goes through `withEdits`, and
 * its result is both saved and used for the metrics.
 */
import { changesOf, flag, orNull, text } from '../server/input';
import { found, NO_CONTENT, type Resource, type ServiceRequest } from '../server/Resource';
import { toTimeSpan } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import {
  activitiesOf,
  type Activity,
  activityMetricsOf,
  EDITABLE_FIELDS,
  isRide,
  storeMetrics,
  withEdits,
} from '../tables/Activity';
import { type Recording, recordingsOf, toActivityPoints, toMetresPerSecond } from '../tables/Recording';
import { deleteActivity, saveActivity } from './saveActivity';
import { RIDES_PER_BATCH } from './workoutRecords';

enum DecodeType {
  None = 0,
  Fit = 1,
}

const LAP_SWIMMING = 17;
/** Beyond these, no rider reads on. Each may span the whole activity. */
const MOST_LAPS = 1000;

/**
 * The two added fields go by other names in the stored activity, so `post` translates them.
 */
const readEdits = changesOf({ ...EDITABLE_FIELDS, name: orNull(text()), excludeFromPersonalRecords: flag });

function toModel(activity: Activity, request: ServiceRequest) {
  // Names these three only to keep them out of `fields`, and so out of the answer.
  const { motivation: _motivation, failed: _failed, failReason: _failReason, ...fields } = activity;
  const { outsideInfo, excludeFromPRs } = activity;
  const recording = recordingsOf(request).get(activity.id)!;
  const points = toActivityPoints(recording);
  const common = {
    ...fields,
    duration: toTimeSpan(activity.duration),
    isExternal: outsideInfo !== null,
    externalName: outsideInfo?.workoutName ?? null,
    externalSource: outsideInfo?.source ?? null,
  };
  const course = { workoutFilePoints: recording.course, extendIntervals: recording.extensions };
  // Rides leave here with their speed as stored. For other sports it is converted to metres per
  // second below, so 30.5 becomes about 8.47.
  if (isRide(activity))
    return { ...common, intervals: recording.intervals, data: { ...course, workoutDataPoints: points } };
  // The first seconds may lack a position, so the start is the first point that has one.
  const start = points.find(({ lat }) => lat !== null);
  return {
    ...common,
    // Devices draw the track of a run only if it has a start.
    startLocation: start ? `${start.lat},${start.lng}` : null,
    excludeFromRankings: false,
    excludeFromPersonalRecords: excludeFromPRs,
    elevationGain: outsideInfo?.elevationGain ?? null,
    intervals: toLaps(recording.intervals),
    data: { ...course, workoutDataPoints: points.map((point) => ({ ...point, s: toMetresPerSecond(point.s) })) },
  };
}

const toLaps = (intervals: Recording['intervals']) =>
  intervals.map(({ startTick, endTick, description }) => ({ startTick, endTick, title: description, isCustom: false }));

/**
 * Leaves `end` out, and gives 0 for an empty range.
 */
function highestIn(values: Float64Array, start: number, end: number): number {
  let highest = 0;
  for (let index = start; index < end; index++) if (values[index]! > highest) highest = values[index]!;
  return highest;
}

/** Devices keep no seconds of swims and other sports, and ask for this when they show one. */
function toFileModel({ type, duration, activeDuration, outsideInfo }: Activity, recording: Recording) {
  const { poolLength } = recording;
  // Cut before both lists are made, so that each lap keeps its summary at the same position.
  const laps = recording.intervals.slice(0, MOST_LAPS);
  const dataPoints = toActivityPoints(recording).map(({ c, d, h, s, lat, lng, alt, time }) => ({
    cadence: c,
    distance: d,
    heartRate: h,
    speed: toMetresPerSecond(s),
    latitude: lat,
    longitude: lng,
    elevationInMeters: alt,
    status: 0,
    time,
  }));
  // Laps may overlap, so the same seconds can be searched up to a thousand times. A flat array of
  // numbers keeps that quick, and a missing speed counts as 0.
  const speeds = Float64Array.from(dataPoints, ({ speed }) => speed ?? 0);
  const intervalSummaries = laps.map(({ startTick, endTick, ...interval }) => {
    // Ticks serve as positions among the points, and `endTick` belongs to the lap. With 601
    // points, a lap that ends at tick 600 gets an `end` of 601 and reads its last distance at 600.
    // A lap that starts at 700 lies beyond the end, so its distance and highest speed are 0.
    const end = Math.min(endTick + 1, dataPoints.length);
    return {
      title: interval.description,
      startTick,
      endTick,
      avgCadence: interval.averageCadence,
      avgHeartRate: interval.averageHeartRate,
      distance: startTick < end ? (dataPoints[end - 1]!.distance ?? 0) - (dataPoints[startTick]!.distance ?? 0) : 0,
      maxSpeed: highestIn(speeds, startTick, end),
    };
  });
  return {
    activityType: type,
    decodeType: outsideInfo ? DecodeType.Fit : DecodeType.None,
    duration,
    activeDuration: activeDuration ?? duration,
    dataPoints,
    intervals: toLaps(laps),
    intervalSummaries,
    ...(poolLength && { subSport: LAP_SWIMMING, poolLength, poolLengthUnit: 'Metric' }),
  };
}

/**
 * Looks only among the caller's own activities, so another member's id is not found.
 */
const activityIn = (request: ServiceRequest) => found(activitiesOf(request).get(request.parameters.id!), 'activity');

export const activityResources: readonly Resource[] = [
  synchronised('v1/activities', activitiesOf, { toModel, batchSize: RIDES_PER_BATCH }),
  synchronised('v1/activitymetrics', activityMetricsOf),
  {
    path: 'v1/activities/:id',
    get: (request) => {
      const activity = activityIn(request);
      return { body: toFileModel(activity, recordingsOf(request).get(activity.id)!) };
    },
    post: (request) => {
      const activity = activityIn(request);
      const { name, excludeFromPersonalRecords, ...edits } = readEdits(request.body);
      const { outsideInfo } = activity;
      // A field that was not sent stays as it was. The name is kept within `outsideInfo`, so it is
      // ignored for an activity without that, and null clears it.
      const edited = withEdits(activity, {
        ...edits,
        ...(excludeFromPersonalRecords !== undefined && { excludeFromPRs: excludeFromPersonalRecords }),
        ...(outsideInfo && name !== undefined && { outsideInfo: { ...outsideInfo, workoutName: name } }),
      });
      saveActivity(request, edited);
      storeMetrics(request, edited);
      return NO_CONTENT;
    },
    // Does not look the activity up first, so deleting one that is already gone succeeds as well.
    delete: (request) => {
      deleteActivity(request, request.parameters.id!);
      return NO_CONTENT;
    },
  },
];
