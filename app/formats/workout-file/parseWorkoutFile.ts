/*
 * Turns the lines of a workout file into points, intervals, trainer modes and texts in a single
 * pass. An open section hands its lines, split at tabs, to the reader function for its kind, until
 * a line that begins with `[END` closes it. The result depends on line order in one place: the
 * start of the cool-down texts must be known before the texts it applies to are read.
 */
import { TrainerMode } from '@app/core/enumerations';
import { readDecimal, readInteger } from '../textFields';
import type { CourseInterval, CoursePoint, ParsedWorkoutFile, TrainerModeTransition, WorkoutText } from './WorkoutFile';

const COOLDOWN_TEXT_START = 'COOLDOWN TEXT START';
/**
 * Used only when a text record has no third field.
 */
const DEFAULT_TEXT_DURATION = 8;

/** Outside the sections of a workout file, only the start of the cool-down texts is read. */
export function parseWorkoutFile(lines: readonly string[]): ParsedWorkoutFile {
  const sparsePoints: CoursePoint[] = [];
  const realIntervals: CourseInterval[] = [];
  const trainerModes: TrainerModeTransition[] = [];
  const workoutTexts: WorkoutText[] = [];
  let cooldownTextStart: number | null = null;

  // The text reader looks up `cooldownTextStart` at the time of each record, so a value found
  // between two sections affects only the later one.
  const sections: readonly [header: string, read: (fields: string[]) => unknown][] = [
    ['[COURSE DATA]', (fields) => sparsePoints.push(readPoint(fields))],
    ['[COURSE TEXT]', (fields) => workoutTexts.push(readText(fields, cooldownTextStart))],
    ['[INTERVAL DATA]', (fields) => realIntervals.push(readInterval(fields))],
    ['[MODE DATA]', (fields) => trainerModes.push(...readTransition(fields))],
  ];

  let readRecord: ((fields: string[]) => unknown) | undefined;
  for (const line of lines) {
    // This test comes first, so a header or a cool-down line inside an open section is taken as a
    // record.
    if (readRecord) {
      if (line.startsWith('[END')) readRecord = undefined;
      else readRecord(line.split('\t'));
    } else if (line.startsWith(COOLDOWN_TEXT_START)) {
      cooldownTextStart = readInteger(line.split(' ').at(-1));
    } else {
      // Headers match by prefix, so words after the bracket do no harm. A line that matches none
      // leaves no section open.
      readRecord = sections.find(([header]) => line.startsWith(header))?.[1];
    }
  }
  return { sparsePoints, realIntervals, trainerModes, workoutTexts, cooldownTextStart };
}

function readPoint([minutes, percent]: string[]): CoursePoint {
  return { seconds: Math.round(60 * readDecimal(minutes)), ftpPercent: readInteger(percent) };
}

/**
 * Whatever follows the name is only counted, never read.
 */
function readInterval([start, end, name, ...flags]: string[]): CourseInterval {
  return { start: readInteger(start), end: readInteger(end), name: name!, isFake: false, isTest: flags.length > 0 };
}

function readText(fields: string[], cooldownTextStart: number | null): WorkoutText {
  const [start, text = '', duration] = fields;
  const offset = fields.length >= 8 ? readInteger(fields[7]) : null;
  // The offset moves the start even where it is not kept in the result: 100 with an offset of 20
  // starts at 120.
  const startTicks = readInteger(start) + (offset ?? 0);
  return {
    startTicks,
    durationTicks: duration === undefined ? DEFAULT_TEXT_DURATION : readInteger(duration),
    text,
    rampTestCooldownOffset: cooldownTextStart !== null && startTicks >= cooldownTextStart ? offset : null,
  };
}

/**
 * Returns a list so that an unknown kind can add nothing. In a known kind exactly one of the two
 * data fields is filled, and the other stays null.
 */
function readTransition([tick, keyword, value]: string[]): TrainerModeTransition[] {
  if (keyword === undefined) throw new Error('The workout file has a trainer mode without a name.');
  const at = { tick: readInteger(tick), ergModeData: null, standardModeData: null };
  switch (keyword.toLowerCase()) {
    case 'slope':
      return [{ ...at, type: TrainerMode.Standard, standardModeData: { level: readInteger(value) } }];
    case 'erg':
      return [{ ...at, type: TrainerMode.Erg, ergModeData: { power: readInteger(value) } }];
    default:
      return [];
  }
}
