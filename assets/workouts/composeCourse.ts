/*
 * Turns the indented lines of a course into a timeline in seconds: target points, named intervals,
 * texts and trainer modes. A composer walks the lines depth first and keeps one clock, which only
 * segments move forward; repeats, blocks and headings compose the lines they stand for and then
 * read from the clock how long those took. A scope travels down with the lines and tells which
 * round is under way, so that texts can be limited to some rounds. Sorting the texts and numbering
 * equal interval names wait until the whole course is composed.
 */
import { TrainerMode } from '@app/core/enumerations';
import type { CourseInterval, CoursePoint, TrainerModeTransition } from '@app/formats/workout-file/WorkoutFile';
import { type SourceLine, sourceError } from './SourceLine';
import { fillIn, readTime, speak, type Variables } from './Variables';

export interface TimedText {
  readonly start: number;
  readonly text: string;
  /** The end of the effort or rest that the text belongs to. */
  readonly until: number;
}

export interface Course {
  readonly duration: number;
  /**
   * Two for each segment, its start and its end, so neighbouring segments meet in two points with
   * the same second. Code that works out targets takes the points in pairs.
   */
  readonly points: readonly CoursePoint[];
  readonly intervals: readonly CourseInterval[];
  readonly texts: readonly TimedText[];
  readonly trainerModes: readonly TrainerModeTransition[];
}

/** Parts of workouts that many of them share, by name. */
export type Blocks = ReadonlyMap<string, readonly SourceLine[]>;

const TIME = String.raw`\d+(?::\d\d)+`;
const SEGMENT = new RegExp(String.raw`^(?:(\D.*?) )?(${TIME})(~?) ([\d+-]+)(?:\.\.([\d+-]+))?( free)?( test)?$`);
const ROUNDS = String.raw`(?:first|last|middle|halfway|\d+|, | in )+`;
/**
 * The words may not begin with "[", so a misspelt round such as "[frist]" is refused instead of
 * being shown to the rider.
 */
const TIMED_TEXT = new RegExp(String.raw`^@(-?)(${TIME}|\d+%) (?:\[(${ROUNDS})\] )?([^[].*)$`);
/** A last segment marked "~" goes on until the workout's length is a multiple of this. */
const ROUND_LENGTH = 5 * 60;
/** After a stretch without a target, the trainer is set to this many watts for one second, until the next target. */
const POWER_AFTER_FREE_RIDING = 100;

/** Which round of the innermost repeat is being composed. */
interface Scope {
  readonly variables: Variables;
  readonly round: number;
  readonly rounds: number;
  readonly inInterval: boolean;
  /** The same for the enclosing repeat. Null for the outermost one. */
  readonly around: Scope | null;
}

/** `turn` chooses among the wordings of each text. */
export function composeCourse(lines: readonly SourceLine[], variables: Variables, blocks: Blocks, turn = 0): Course {
  const composer = new Composer(blocks, turn);
  // Outside every repeat, a line counts as round 1 of 1: "[first]" and "[last]" both match there,
  // and $left is 0.
  composer.addAll(lines, { variables, round: 1, rounds: 1, inInterval: false, around: null });
  return composer.finish();
}

class Composer {
  private now = 0;
  private readonly points: CoursePoint[] = [];
  private readonly intervals: CourseInterval[] = [];
  private readonly texts: TimedText[] = [];
  private readonly trainerModes: TrainerModeTransition[] = [];

  constructor(
    private readonly blocks: Blocks,
    private readonly turn: number,
  ) {}

  /**
   * Texts are added when their line is complete, inner lines before outer ones, so they still need
   * sorting by time.
   */
  finish(): Course {
    return {
      duration: this.now,
      points: this.points,
      intervals: numberEqualNames(this.intervals),
      texts: this.texts.toSorted((a, b) => a.start - b.start),
      trainerModes: this.trainerModes,
    };
  }

  addAll(lines: readonly SourceLine[], scope: Scope): void {
    for (const line of lines) if (!line.text.startsWith('@')) this.add(line, scope);
  }

  private add(line: SourceLine, scope: Scope): void {
    const start = this.now;
    const text = fillIn(line.text, scope.variables);
    const repeat = /^(\d+) ?x$/.exec(text);
    const block = /^use (\S+)$/.exec(text);
    const segment = SEGMENT.exec(text);
    // Returns early because addRounds places the texts once in every round; going on to addTexts
    // would place them again over the whole repeat.
    if (repeat) return this.addRounds(line, Number(repeat[1]), scope);
    if (block) this.addBlock(line, block[1]!, scope);
    else if (text.endsWith(':')) {
      // The interval is added after its children, when the clock stands at its end, and with the
      // outer scope, since the heading itself is not inside the interval.
      this.addAll(line.children, { ...scope, inInterval: true });
      this.addInterval(line, text.slice(0, -1), start, false, scope);
    } else if (segment) this.addSegment(line, segment, scope);
    else throw sourceError(line, 'cannot read');
    this.addTexts(line, start, scope);
  }

  private addRounds(line: SourceLine, rounds: number, scope: Scope): void {
    for (let round = 1; round <= rounds; round++) {
      const start = this.now;
      const roundScope = { ...scope, round, rounds, around: scope };
      this.addAll(line.children, roundScope);
      this.addTexts(line, start, roundScope);
    }
  }

  private addBlock(line: SourceLine, name: string, scope: Scope): void {
    const block = this.blocks.get(name);
    if (!block) throw sourceError(line, 'no such block');
    // The block is composed in the scope of the line that uses it, with that workout's values and
    // the current round.
    this.addAll(block, scope);
  }

  private addSegment(line: SourceLine, match: RegExpExecArray, scope: Scope): void {
    const [, name, time, fill, from, to = from, free, test] = match;
    const start = this.now;
    const end = start + readTime(time!);
    // An end of 720 becomes 900, and 900 stays 900. The clock must be set before the calls below,
    // which take it as the end of the segment.
    this.now = fill ? Math.ceil(end / ROUND_LENGTH) * ROUND_LENGTH : end;
    this.points.push({ seconds: start, ftpPercent: sum(from!) }, { seconds: this.now, ftpPercent: sum(to!) });
    if (free) this.leaveTrainerToRider(start);
    if (name && isName(name)) this.addInterval(line, name, start, test !== undefined, scope);
  }

  private leaveTrainerToRider(start: number): void {
    const mode = { ergModeData: null, standardModeData: null };
    this.trainerModes.push(
      { ...mode, tick: start, type: TrainerMode.Standard, standardModeData: { level: 3 } },
      { ...mode, tick: this.now, type: TrainerMode.Erg, ergModeData: { power: POWER_AFTER_FREE_RIDING } },
    );
  }

  private addInterval(line: SourceLine, name: string, start: number, isTest: boolean, scope: Scope): void {
    if (scope.inInterval) throw sourceError(line, 'an interval inside another');
    this.intervals.push({ start, end: this.now, name, isFake: false, isTest });
  }

  /** Of several texts for one moment, the last in the source is shown: "[last]" may follow "[3]". */
  private addTexts(line: SourceLine, start: number, scope: Scope): void {
    const byMoment = new Map<number, TimedText>();
    // In round 1 of 3, $left is 2.
    const variables = { ...scope.variables, left: String(scope.rounds - scope.round) };
    for (const child of line.children) {
      if (!child.text.startsWith('@')) continue;
      const match = TIMED_TEXT.exec(child.text);
      if (!match) throw sourceError(child, 'cannot read');
      const [, fromEnd, time, rounds, words] = match;
      if (rounds && !isMeant(rounds, scope)) continue;
      // A percentage is taken of the time that the line took in this round: 25% of 240 seconds is
      // 60, counted back from the end after "@-".
      const offset = time!.endsWith('%')
        ? Math.round(((this.now - start) * Number.parseInt(time!, 10)) / 100)
        : readTime(time!);
      const moment = fromEnd ? this.now - offset : start + offset;
      const wordings = [words!, ...child.children.map(({ text }) => text)];
      const text = speak(wordings[this.turn % wordings.length]!, variables);
      byMoment.set(moment, { start: moment, text, until: this.now });
    }
    this.texts.push(...byMoment.values());
  }
}

/** Rests, and the steps inside an interval, are described in lower case. */
const isName = (description: string) => description[0] !== description[0]!.toLowerCase();

/** "88+4" and "88-10". */
const sum = (text: string) => (text.match(/[+-]?\d+/g) ?? []).reduce((total, part) => total + Number(part), 0);

/** "first, last" names two rounds; "last in first" the last round of a repeat within the first round around it. */
function isMeant(rounds: string, scope: Scope): boolean {
  return rounds.split(', ').some((which) => {
    let around: Scope | null = scope;
    // Goes outwards one repeat per " in ": for "last in first", the innermost repeat must be in
    // its last round and the one around it in its first. Naming more levels than there are never
    // matches.
    return which.split(' in ').every((round) => {
      const matches = around !== null && isRound(round, around);
      around = around?.around ?? null;
      return matches;
    });
  });
}

function isRound(which: string, { round, rounds }: Scope): boolean {
  if (which === 'first') return round === 1;
  if (which === 'last') return round === rounds;
  if (which === 'middle') return round > 1 && round < rounds;
  // The first round to begin with at least half of them done: the third of 4, the fourth of 5 or
  // 6. Up to three rounds have none.
  if (which === 'halfway') return rounds > 3 && round === Math.ceil(rounds / 2) + 1;
  return round === Number(which);
}

function numberEqualNames(intervals: readonly CourseInterval[]): CourseInterval[] {
  const numbers = new Map<string, number>();
  const isRepeated = (name: string) => intervals.filter((interval) => interval.name === name).length > 1;
  return intervals.map((interval) => {
    const { name } = interval;
    // A name that occurs once stays without a number; the others count up in order of time.
    if (!isRepeated(name)) return interval;
    const number = (numbers.get(name) ?? 0) + 1;
    numbers.set(name, number);
    return { ...interval, name: `${name} ${number}` };
  });
}
