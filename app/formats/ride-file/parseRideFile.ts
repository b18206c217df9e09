/*
 * Turns the tab-separated lines of a saved ride into one CyclingData. The first field of a line
 * selects the record type, and the small readers below convert the remaining fields by position
 * into lists that grow in file order. Once the last line is read, pending extensions are folded
 * into the course and repeated summaries are reduced to the latest ones. A line of an unknown type
 * is passed over, but a malformed boolean stops the whole read.
 */
import moment from 'moment';
import { readDecimal, readInteger } from '../textFields';
import { isWorkoutInterval } from '../workout-file/courseIntervals';
import {
  type ExtendInterval,
  regenerateCourseDataWithExtension,
  regenerateCourseIntervalDataWithExtension,
  removeIntervalExtendUndoPairs,
} from '../workout-file/extensions';
import type { CourseInterval, CoursePoint } from '../workout-file/WorkoutFile';
import {
  COURSEDATA_TYPE_NAME,
  COURSEINTERVALDATA_TYPE_NAME,
  type CyclingData,
  EXTENDINTERVAL_TYPE_NAME,
  figuresOf,
  INTERVALDATA_TYPE_NAME,
  type IntervalSummary,
  recordPoint,
  WORKOUTDATA_TYPE_NAME,
  type WorkoutDataPoint,
  WorkoutPointModelStatus,
} from './CyclingData';

/**
 * Undefined arises when a line has fewer fields than the pattern that takes it apart.
 */
type Field = string | undefined;

/** Old files name their records in full. */
const LEGACY_TYPE_NAMES = new Map(
  Object.entries({
    ICourseData: COURSEDATA_TYPE_NAME,
    ICourseIntervalData: COURSEINTERVALDATA_TYPE_NAME,
    IWorkoutData: WORKOUTDATA_TYPE_NAME,
    IIntervalData: INTERVALDATA_TYPE_NAME,
    IExtendInterval: EXTENDINTERVAL_TYPE_NAME,
  }).map(([name, type]) => [
    `Velantor.Interfaces.${name}, Velantor.Interfaces, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null`,
    type,
  ]),
);

/** Reads a ride file as it was last ridden: rewound seconds are gone, and the course includes every extension. */
export function parseRideFile(lines: readonly string[]): CyclingData {
  const points: CoursePoint[] = [];
  const intervals: CourseInterval[] = [];
  const extensions: ExtendInterval[] = [];
  const workoutData: WorkoutDataPoint[] = [];
  const summaries: IntervalSummary[] = [];

  for (const line of lines) {
    const [type = '', ...fields] = line.split('\t');
    switch (LEGACY_TYPE_NAMES.get(type) ?? type) {
      case COURSEDATA_TYPE_NAME:
        points.push({ seconds: readInteger(fields[0]), ftpPercent: readInteger(fields[1]) });
        break;
      case COURSEINTERVALDATA_TYPE_NAME:
        // The fifth field may be absent, and the interval then is no filler. The length is tested
        // first because readBoolean throws on undefined.
        intervals.push({ ...readSpan(fields), isFake: fields.length > 4 && readBoolean(fields[4]) });
        break;
      case WORKOUTDATA_TYPE_NAME:
        recordPoint(workoutData, readDataPoint(fields));
        break;
      case INTERVALDATA_TYPE_NAME:
        summaries.push(readSummary(fields));
        break;
      case EXTENDINTERVAL_TYPE_NAME:
        extensions.push(readExtension(fields));
        break;
    }
  }

  // One applied extension is enough to take the saved course as already extended; folding the list
  // in again would lengthen it twice. Otherwise the extensions, undo records included, are folded
  // in file order, each on the result of the one before. Either way the returned course contains
  // them, hence applied is set to true on the returned list.
  const pending = extensions.some(({ applied }) => applied) ? [] : extensions;
  return {
    sparseCourseData: pending.reduce(regenerateCourseDataWithExtension, inPairs(points)),
    courseIntervalData: pending.reduce<readonly CourseInterval[]>(regenerateCourseIntervalDataWithExtension, intervals),
    extendIntervals: removeIntervalExtendUndoPairs(extensions).map((extension) => ({ ...extension, applied: true })),
    workoutData,
    intervalData: latestSummaries(summaries, intervals).sort((a, b) => a.start - b.start || b.end - a.end),
  };
}

/**
 * Takes the four leading fields that course intervals and summaries share; the caller adds isFake.
 * A missing name becomes empty, but a missing isTest throws.
 */
function readSpan([start, end, name = '', isTest]: Field[]) {
  return { start: readInteger(start), end: readInteger(end), name, isTest: readBoolean(isTest) };
}

/**
 * Only undo may be blank or absent, and then counts as false.
 */
function readExtension([start, duration, applied, undo]: Field[]): ExtendInterval {
  return {
    start: readInteger(start),
    duration: readInteger(duration),
    applied: readBoolean(applied),
    undo: !isBlank(undo) && readBoolean(undo),
  };
}

function readDataPoint(fields: Field[]): WorkoutDataPoint {
  // The gap in the pattern skips the sixth field; without it the target and the distance would be
  // read one field too early. A line may end after the distance: the later fields are then
  // undefined and become null, except for the status, which becomes None.
  const [ticks, cadence, heartRate, power, speed, , targetPower, distance, ...newerFields] = fields;
  const [startTargetPower, latitude, longitude, altitude, status, time] = newerFields;
  return {
    ticks: readInteger(ticks),
    cadence: nullable(cadence, readInteger),
    heartRate: nullable(heartRate, readInteger),
    power: nullable(power, readInteger),
    speed: nullable(speed, readDecimal),
    targetPower: nullable(targetPower, readInteger),
    distance: nullable(distance, readDecimal),
    startTargetPower: isBlank(startTargetPower) ? null : readInteger(startTargetPower),
    latitude: optional(latitude, readDecimal),
    longitude: optional(longitude, readDecimal),
    altitude: optional(altitude, readDecimal),
    status: isBlank(status) ? WorkoutPointModelStatus.None : nullable(status, readInteger),
    time: optional(time, readPointTime),
  };
}

function readSummary(fields: Field[]): IntervalSummary {
  // The figures begin at the fifth field, behind the four that readSpan takes.
  const [kilojoules, cadence, heartRate, power, target, normalized, stress, intensity, distance] = fields.slice(4);
  return {
    ...readSpan(fields),
    isFake: false,
    kilojoules: readDecimal(kilojoules),
    averageCadence: readInteger(cadence),
    averageHeartRate: readInteger(heartRate),
    averagePower: readInteger(power),
    averageTargetPower: readInteger(target),
    normalizedPower: readInteger(normalized),
    trainingStressScore: readDecimal(stress),
    intensityFactor: readDecimal(intensity),
    distance: readDecimal(distance),
    averageOriginalTargetPower: null,
  };
}

/** A text without a zone is in UTC. The usual form bypasses moment, which is slow over thousands of points. */
export function readPointTime(text = ''): Date {
  // A text with an offset such as +02:00 goes through moment too, which converts it to UTC.
  // Malformed text does not throw but gives an invalid Date.
  return text.endsWith('Z') ? new Date(text) : moment.utc(text, moment.ISO_8601).toDate();
}

function readBoolean(field: Field): boolean {
  const text = field?.toLowerCase();
  // Case is ignored, but nothing is trimmed, so a line break stuck to the last field ends up here.
  if (text !== 'true' && text !== 'false') throw new Error("String is not a boolean -- maybe there's a newline.");
  return text === 'true';
}

const isBlank = (field: Field) => !field?.trim();

/**
 * Only the exact text null marks a missing reading. A blank field still goes to the reader.
 */
const nullable = <T>(field: Field, read: (field: Field) => T) => (field === 'null' ? null : read(field));

/**
 * Blank is tested first, so a field that the line does not have never reaches the reader.
 */
const optional = <T>(field: Field, read: (field: Field) => T) => (isBlank(field) ? null : nullable(field, read));

/** After the first point, each second needs two points: the end of one segment and the start of the next. */
function inPairs(points: readonly CoursePoint[]): readonly CoursePoint[] {
  // Works on a copy and lets it grow during the loop. Points at seconds 0, 60, 120 have 60 before
  // index 2, which holds 120, so the point of 60 is inserted again: 0, 60, 60, 120. A list that is
  // already paired passes unchanged.
  const paired = [...points];
  for (let index = 2; index < paired.length; index += 2) {
    const before = paired[index - 1]!;
    if (paired[index]!.seconds !== before.seconds) paired.splice(index, 0, before);
  }
  return paired;
}

/** Old files got a summary appended whenever an interval ended, so a rewound ride holds some of them twice. */
function latestSummaries(summaries: readonly IntervalSummary[], course: readonly CourseInterval[]): IntervalSummary[] {
  // Sorting puts equal spans side by side, so a look at the next neighbour finds the first span
  // that occurs twice in the course. Names are not compared here.
  const duplicated = course
    .toSorted((a, b) => a.start - b.start || a.end - b.end)
    .find(({ start, end }, index, sorted) => sorted[index + 1]?.start === start && sorted[index + 1]?.end === end);
  let kept: IntervalSummary[] = [];
  let wholeWorkout: IntervalSummary | undefined;
  for (const summary of summaries) {
    if (isWorkoutInterval(summary)) {
      // The last summary of the whole workout wins. It stays out of the list so that the filter
      // for rewound intervals cannot remove it.
      wholeWorkout = summary;
      continue;
    }
    if (kept.some((earlier) => isSameInterval(earlier, summary))) {
      // Where the course itself has a span twice, an all-zero repeat is no sign of a rewind.
      // Reading stops there, and the earlier summary keeps its figures.
      if (duplicated && isSameInterval(duplicated, summary) && figuresOf(summary).every((figure) => figure === 0))
        break;
      // A repeat means that the ride went back, so whatever starts or ends no earlier than this
      // interval is out of date. With 0–60, 60–120 and 120–180 kept, a second 60–120 leaves only
      // 0–60 and is then added itself.
      kept = kept.filter(({ start, end }) => start < summary.start && end < summary.end);
    }
    kept.push(summary);
  }
  return wholeWorkout ? [...kept, wholeWorkout] : kept;
}

export function isSameInterval(a: CourseInterval, b: CourseInterval): boolean {
  // The flags isTest and isFake play no part in the match.
  return a.start === b.start && a.end === b.end && a.name === b.name;
}
