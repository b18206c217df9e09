/*
 * Reads catalogue sources into workouts. All files are first split into lines and their blocks
 * gathered, so that a course can use a block from any file; then each file is read from top to
 * bottom, where a zone line applies to the families after it. A family holds the course and the
 * wordings once, and each of its workout lines supplies the values with which they are composed
 * and spoken.
 */
import { ProgressionId } from '@app/core/enumerations';
import { type Blocks, type Course, composeCourse } from './composeCourse';
import { keyword, readSourceLines, type SourceLine, sourceError, value } from './SourceLine';
import { readVariables, speak, type Variables } from './Variables';

export interface Workout {
  readonly id: number;
  readonly name: string;
  /** Workouts of one family share their structure and grow harder from one to the next. */
  readonly family: string;
  readonly zone: ProgressionId;
  readonly type: WorkoutType;
  readonly profile: string;
  readonly remark: string;
  readonly about: string;
  readonly goals: string;
  readonly ftpMultiplier: number;
  readonly course: Course;
  /**
   * Null unless the workout's values include "outside", which is the id of this version.
   */
  readonly outside: OutsideVersion | null;
  /** Devices get the others by synchronisation. */
  readonly comesInstalled: boolean;
}

export interface OutsideVersion {
  readonly id: number;
  /** In seconds, with the way there and back. */
  readonly duration: number;
  /** With targets in braces, which the application turns into the rider's watts. */
  readonly byPower: string;
  readonly byFeel: string;
}

/**
 * A family gives its type by one of these member names, and the numbers go into the packaged rows.
 */
export enum WorkoutType {
  Regular = 1,
  Test = 776,
  Openers = 807,
  Outside = 810,
  Recovery = 812,
}

const ZONES: Readonly<Record<string, ProgressionId>> = {
  Endurance: ProgressionId.Endurance,
  Tempo: ProgressionId.Tempo,
  'Sweet Spot': ProgressionId.SweetSpot,
  Threshold: ProgressionId.Threshold,
  'VO2 Max': ProgressionId.VO2Max,
  Anaerobic: ProgressionId.Anaerobic,
  Sprint: ProgressionId.Sprint,
};

/** A file with this line holds workouts that an installation need not bring along. */
const NOT_INSTALLED = 'by synchronisation';

/** Reads the sources, given as text by file name. Blocks of one file may be used in all. */
export function readCatalogue(sources: Readonly<Record<string, string>>): Workout[] {
  const files = Object.entries(sources).map(([file, source]) => readSourceLines(source, file));
  const blocks = new Map(
    files.flat().flatMap((line) => (keyword(line) === 'block' ? [[value(line), line.children]] : [])),
  );
  return files.flatMap((lines) => readFile(lines, blocks));
}

function readFile(lines: readonly SourceLine[], blocks: Blocks): Workout[] {
  const workouts: Workout[] = [];
  // The line counts for the whole file, wherever it stands.
  const comesInstalled = !lines.some(({ text }) => text === NOT_INSTALLED);
  let zone: ProgressionId | undefined;
  for (const line of lines) {
    // An unknown name leaves the zone undefined, so a family that follows is refused below.
    if (keyword(line) === 'zone') zone = ZONES[value(line)];
    else if (keyword(line) === 'family' && zone) {
      workouts.push(...readFamily(line, zone, blocks).map((workout) => ({ ...workout, comesInstalled })));
    } else if (keyword(line) !== 'block' && line.text !== NOT_INSTALLED)
      throw sourceError(line, 'expected a zone, then its families');
  }
  return workouts;
}

/**
 * The first two separators split the line, so a remark may contain " | " itself.
 */
const WORKOUT = /^(\d+) (.+?) \| (.+?) \| (.+)$/;

function readFamily(family: SourceLine, zone: ProgressionId, blocks: Blocks): Omit<Workout, 'comesInstalled'>[] {
  const find = (name: string) => family.children.find((line) => keyword(line) === name);
  const read = (name: string) => {
    const line = find(name);
    if (!line) throw sourceError(family, `no "${name}"`);
    return value(line);
  };
  // Looked up first because read throws for an absent entry, and a family without a type is a
  // regular one.
  const type = find('type') ? WorkoutType[read('type') as keyof typeof WorkoutType] : WorkoutType.Regular;
  const course = find('course')?.children ?? [];
  return family.children
    .filter((line) => keyword(line) === 'workout')
    .map((line) => {
      const match = WORKOUT.exec(value(line));
      if (!match) throw sourceError(line, 'expected "id name | values | remark"');
      const [, id, name, values, remark] = match;
      const variables = readVariables(values!);
      // The id serves as the turn, so workouts with consecutive ids get different wordings of a
      // text that has several.
      const composed = composeCourse(course, variables, blocks, Number(id));
      return {
        id: Number(id),
        name: name!,
        family: value(family),
        zone,
        type,
        profile: read('profile'),
        remark: remark!,
        about: speak(read('about'), variables),
        goals: speak(read('goals'), variables),
        ftpMultiplier: Number(variables.ftp ?? 0),
        course: composed,
        outside: variables.outside ? readOutside(read, variables, outsideDuration(type, composed)) : null,
      };
    });
}

/** On the road, a ride takes full half hours, and training an hour at least. */
function outsideDuration(type: WorkoutType, { duration }: Course): number {
  const shortest = type === WorkoutType.Recovery ? 0 : 3600;
  // A training of 70 minutes takes 90 outside, one of 40 takes 60, and a recovery ride of 30 stays
  // at 30.
  return Math.max(shortest, Math.ceil(duration / 1800) * 1800);
}

function readOutside(read: (name: string) => string, variables: Variables, duration: number): OutsideVersion {
  const describe = (name: string) => {
    const text = read(name);
    const whole = text.includes('$length') ? text : `${text} With the way there and back, it takes $length.`;
    // A duration of 5400 becomes "90:00", which is spoken as an hour and a half. It takes the
    // place of any length among the workout's own values.
    return speak(whole, { ...variables, length: `${duration / 60}:00` });
  };
  return { id: Number(variables.outside), duration, byPower: describe('outside'), byFeel: describe('feel') };
}
