import type { CamelCase, RideDataModel, WorkoutPointModel } from '@app/formats/ride-file/rideDataModels';
import { gunzipSync, gzipSync } from 'node:zlib';
import { calendarTime, integer, list, or, orNull, type Read, record, text } from '../server/input';
import { toPascalCase } from '../server/keyCase';
import { type Owner, tablePerMember } from '../store/Store';
import { figure } from './Activity';

type Reading = number | null;

/** A list instead of an object, because names would be two thirds of what is stored. Only outdoors has it a position. */
export type Second = readonly [
  tick: number,
  watts: Reading,
  targetWatts: Reading,
  cadence: Reading,
  heartRate: Reading,
  kmh: Reading,
  metres: Reading,
  time: string | null,
  latitude?: number,
  longitude?: number,
  altitude?: number,
];

/** A meter without a value sends 65,535, and no rider comes near this. */
const MOST_WATTS = 2500;

/** The power of a second. One without a believable reading counts as no power. */
export const wattsOf = ([, watts]: Second): number => (watts && watts <= MOST_WATTS ? watts : 0);

/** What was recorded of an activity. It is large, and read only when a device asks for that activity. */
export interface Recording {
  /** Seconds and watts. */
  readonly course: readonly { readonly t: number; readonly v: number }[];
  readonly extensions: readonly { readonly start: number; readonly duration: number }[];
  readonly intervals: readonly Read<typeof INTERVAL_FIELDS>[];
  readonly seconds: readonly Second[];
  /** In metres, for a swim. */
  readonly poolLength?: number;
}

export const recordingsOf = tablePerMember<Recording>('Recording');
/** What devices pull of each recording, as compressed JSON in Base64. To write it anew for each holds up everybody else. */
const preparedOf = tablePerMember<string>('PreparedRecording');

function prepare(owner: Owner, id: string, recording: Recording): string {
  const pulled = { Data: toWorkoutRecordData(recording), Intervals: toPascalCase(recording.intervals) };
  const prepared = gzipSync(JSON.stringify(pulled)).toString('base64');
  preparedOf(owner).set(id, prepared);
  return prepared;
}

export function storeRecording(owner: Owner, id: string, recording: Recording): void {
  recordingsOf(owner).set(id, recording);
  prepare(owner, id, recording);
}

export function deleteRecording(owner: Owner, id: string): void {
  for (const tableOf of [recordingsOf, preparedOf]) tableOf(owner).delete(id);
}

/** The JSON of an object with `Data` and `Intervals`. A recording of an older version is prepared when it is first read. */
export function readPrepared(owner: Owner, id: string): Buffer {
  const prepared = preparedOf(owner).get(id) ?? prepare(owner, id, recordingsOf(owner).get(id)!);
  return gunzipSync(Buffer.from(prepared, 'base64'));
}

const MOST_SECONDS = 7 * 86_400;
const tick = integer(0, MOST_SECONDS);
const reading = orNull(figure);

const INTERVAL_FIELDS = {
  startTick: tick,
  endTick: tick,
  description: or(text(1000), ''),
  averageCadence: reading,
  averageHeartRate: reading,
  averagePower: reading,
  averageTargetPower: reading,
  kj: reading,
  normalizedPower: reading,
  tss: reading,
};

const readPoint = record({
  _ticks: tick,
  watts: reading,
  targetData: reading,
  cadence: reading,
  hRate: reading,
  kmh: reading,
  distance: reading,
  time: orNull(calendarTime),
  lat: reading,
  lng: reading,
  alt: reading,
});

type SentPoint = ReturnType<typeof readPoint>;

const readSent = record({
  intervals: or(list(record(INTERVAL_FIELDS), 10_000), []),
  package: record({
    workoutFilePoints: or(list(record({ t: figure, v: figure }), 100_000), []),
    extendIntervals: or(list(record({ start: figure, duration: figure }), 10_000), []),
    dataList: list(readPoint, MOST_SECONDS),
  }),
});

function toSecond({
  _ticks,
  watts,
  targetData,
  cadence,
  hRate,
  kmh,
  distance,
  time,
  lat,
  lng,
  alt,
}: SentPoint): Second {
  const second = [_ticks, watts, targetData, cadence, hRate, kmh, distance, time] as const;
  return lat === null || lng === null || alt === null ? second : [...second, lat, lng, alt];
}

/** From a body with a `Package`, the form in which devices send rides. They read them in another. */
export function readRecording(body: unknown): Recording {
  const { intervals, package: sent } = readSent(body);
  return {
    course: sent.workoutFilePoints,
    extensions: sent.extendIntervals,
    intervals,
    seconds: sent.dataList.map(toSecond),
  };
}

const isIn = ([tick, , , , , , , time]: Second, { seconds }: Recording) =>
  seconds.some((second) => second[0] === tick && second[7] === time);

/**
 * Whether another device has ridden on from the sent recording, so that the stored one is newer. If neither continues
 * the other, as when the rider went back in the ride, the one that ended later is newer.
 */
export function isOlder(recording: Recording, stored: Recording): boolean {
  const [end, storedEnd] = [recording.seconds.at(-1), stored.seconds.at(-1)];
  if (!end || !storedEnd || isIn(storedEnd, recording)) return false;
  return isIn(end, stored) || (end[7] ?? '') < (storedEnd[7] ?? '');
}

/** How far a copy of a ride goes: its length in seconds, and the time of its last second where that is known. */
interface Extent {
  readonly duration: number;
  readonly end: number | null;
}

/** Of each deleted activity, by id. Unknown for those of an earlier version. */
export const deletedExtentsOf = tablePerMember<Extent>('DeletedExtent');

export function extentOf({ duration }: Pick<Extent, 'duration'>, recording: Recording | undefined): Extent {
  return { duration, end: Date.parse(recording?.seconds.at(-1)?.[7] ?? '') || null };
}

/** Whether the rider has ridden on since the other copy. A part that was ridden anew can make the later copy the shorter. */
export function isRiddenOn(copy: Extent, other: Extent): boolean {
  return copy.end && other.end ? copy.end > other.end : copy.duration > other.duration;
}

/** A missing reading is sent as null and never left out: a device would store an absent position as 0. */
export function toWorkoutRecordData({ course, extensions, seconds }: Recording): RideDataModel {
  return {
    WorkoutFilePoints: course.map(({ t, v }) => ({ T: t, V: v })),
    ExtendIntervals: extensions.map(({ start, duration }) => ({ Start: start, Duration: duration })),
    WorkoutDataPoints: seconds.map(([T, W, A, C, H, S, D, Time, Lat = null, Lng = null, Alt = null]) => ({
      T,
      W,
      A,
      C,
      H,
      S,
      D,
      Time,
      Lat,
      Lng,
      Alt,
      Status: null,
    })),
  };
}

export function toActivityPoints({ seconds }: Recording): CamelCase<WorkoutPointModel>[] {
  return seconds.map(([t, w, a, c, h, s, d, time, lat = null, lng = null, alt = null]) => ({
    t,
    w,
    a,
    c,
    h,
    s,
    d,
    time,
    lat,
    lng,
    alt,
    status: null,
  }));
}

/** Sports other than cycling tell their speed in metres per second. */
export const toMetresPerSecond = (kmh: Reading) => kmh && Math.round(kmh / 0.036) / 100;
