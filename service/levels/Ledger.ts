import {
  CyclingRungmarkChangeReasonSimplified as Reason,
  ProgressionId,
  SurveyOptionKind,
  type WorkoutDifficultyRating,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { clamp, preciseRound } from '@app/core/tools/numbers';
import { calculateWorkoutDifficulty } from '@app/core/training/levels';
import { ZONE_NAMES } from '../../assets/workouts/packagedCatalogue';
import { REASONS } from '../catalogue/surveyOptions';
import { DAY } from '../server/input';
import type { Guess } from '../tables/ftpGuess';

const ZONES = [...ZONE_NAMES.keys()];
const SHORT_EFFORTS = [ProgressionId.Anaerobic, ProgressionId.Sprint];
const LOWEST = 1;
const HIGHEST = 10;
/** Whoever has an FTP can ride easily for an hour. */
const ENDURANCE_AT_START = 3.5;
/** Workouts up to this level are within every rider's reach. */
export const LEVEL_FOR_ALL = 2;
/** Who marks a workout as done does not say how it went. */
const MOST_GAIN_WITHOUT_RIDE = 0.3;
const LOSS_AFTER_FAILURE = 0.5;
const LOSS_PER_PERCENT_OF_FTP = 0.2;
const LEAST_LOSS_WITH_FTP = 0.1;
/** A passed workout up to so much below the rider's level keeps it. */
const MAINTAINS = 0.5;
const DECAY = 0.3;
const DECAY_PERIOD = 14 * DAY;

export const PASSES = [Outcome.Pass, Outcome.SuperPass, Outcome.OutsideWorkoutPass, Outcome.OutsideRideAssociated];
export const FAILURES = [Outcome.Fail, Outcome.OutsideWorkoutFail];

const toLevel = (value: number) => clamp(preciseRound(value, 1), LOWEST, HIGHEST);

/** When, why and through which ride a level was set. */
export interface Cause {
  readonly date: string;
  readonly reason: Reason;
  readonly workoutRecordId: string | null;
  readonly plannedActivityId: string | null;
}

export interface ScoredRide extends Omit<Cause, 'reason'> {
  readonly workout: { readonly zone: ProgressionId; readonly level: number; readonly type: number };
  readonly outcome: Outcome;
  readonly answer: SurveyOptionKind;
  /** Whether the power alone shows that the targets were too high. */
  readonly wasTooHard?: boolean;
  /** False for a ride that the rider has excluded: what it would have done is recorded, and not kept. */
  readonly keepScore: boolean;
}

export type RideResult = Pick<ScoredRide, 'workout' | 'outcome' | 'answer' | 'wasTooHard'>;

interface Move {
  readonly zone: ProgressionId;
  readonly to: number;
  readonly keyLevel: number;
}

interface FtpMove {
  readonly zone: ProgressionId;
  readonly level: number;
  readonly from: number;
  readonly to: number;
}

export interface Level extends Omit<Cause, 'date'> {
  readonly id: ProgressionId;
  readonly rungmark: number;
  readonly previousLevel: number | null;
  readonly changed: string;
}

export interface LevelEvent {
  readonly progressionId: ProgressionId;
  readonly rungmark: number;
  readonly workoutRecordId: string | null;
  readonly keepScore: boolean;
  readonly date: string;
}

interface ZoneResult {
  readonly progressionId: ProgressionId;
  readonly keyLevel: number;
  readonly levelBeforeActivity: number;
  readonly levelAfterActivity: number;
  readonly delta: number;
  readonly fallBackProgressionId: ProgressionId;
  readonly fallBackLevel: number;
}

/** What one ride did, under the ride's id. Without a recording, it has none. */
export interface ActivityProgression extends ZoneResult {
  readonly id: string | null;
  readonly difficultyRating: WorkoutDifficultyRating;
  readonly secondaryProgressions: readonly ZoneResult[];
}

const hasReason = (answer: SurveyOptionKind) => REASONS.some((reason) => reason === answer);

/** A rider who gives a reason for not passing has not passed, whatever the power says. */
export const hasPassed = ({ outcome, answer }: Omit<RideResult, 'workout'>): boolean =>
  PASSES.includes(outcome) && !hasReason(answer);

/** A rider who gives up because of the targets has failed, however much of the workout was done. */
export const hasFailed = ({ outcome, answer }: Omit<RideResult, 'workout'>): boolean =>
  FAILURES.includes(outcome) || answer === SurveyOptionKind.Intensity;

/** The easiest workouts are for everybody. */
export const isAboveRider = (workoutLevel: number, level: number): boolean =>
  workoutLevel > Math.max(level, LEVEL_FOR_ALL);

/**
 * What a ride adds to the rider's level in the workout's zone. A pass lifts it to the workout's level; a struggle, or a
 * pass that took everything, half as far. A workout that was not above the rider and proved too intense lowers it.
 */
export function gainOf(result: RideResult, level: number): number {
  const { workout, outcome, answer } = result;
  if (answer === SurveyOptionKind.Intensity) return isAboveRider(workout.level, level) ? 0 : -LOSS_AFTER_FAILURE;
  const gap = Math.max(0, workout.level - level);
  if (outcome === Outcome.Struggle) return hasReason(answer) ? 0 : gap / 2;
  if (!hasPassed(result)) return 0;
  return answer === SurveyOptionKind.AllOut ? gap / 2 : gap;
}

/** A higher FTP makes every workout harder, so every level falls. A lower one, or the first, changes none. */
export function levelAfterFtpChange(level: number, from: number, to: number): number {
  if (to <= from || from <= 0) return level;
  return toLevel(level - Math.max(LEAST_LOSS_WITH_FTP, (LOSS_PER_PERCENT_OF_FTP * 100 * (to - from)) / from));
}

/** A rider's levels, from 1 to 10 in each zone, and how they came about. It is told what happened in the order of time. */
export class Ledger {
  readonly levels = new Map<ProgressionId, Level>();
  readonly history: LevelEvent[] = [];
  readonly progressions: ActivityProgression[] = [];
  /** By zone: when its present period of decay began. */
  private readonly idleSince = new Map<ProgressionId, number>();
  /** By zone: what it began with, at the present FTP. No decay goes below it. */
  private readonly beginnings = new Map<ProgressionId, number>();
  /**
   * By zone: the date of the last recorded ride. A workout that is only marked as done shows neither the rider's level
   * nor whether the FTP is right.
   */
  private readonly lastRides = new Map<ProgressionId, string>();

  constructor(
    date: string,
    private readonly guess: Guess = { until: '', lastEntry: '' },
  ) {
    for (const zone of ZONES) this.beginIn(zone, zone === ProgressionId.Endurance ? ENDURANCE_AT_START : LOWEST, date);
  }

  /** Whether the rider's level in a zone was known on that date: rides at a guessed FTP don't show it. */
  hasShown(zone: ProgressionId, date: string): boolean {
    const last = this.lastRides.get(zone);
    return last !== undefined && last >= this.guess.lastEntry && date > this.guess.until;
  }

  /** Lifts the zones in which no ride has shown the rider's level. */
  begin(levels: Readonly<Partial<Record<ProgressionId, number>>>, date: string): void {
    this.decayUntil(date);
    for (const zone of ZONES) {
      const level = toLevel(levels[zone] ?? LOWEST);
      if (!this.hasShown(zone, date) && level > this.beginnings.get(zone)!) this.beginIn(zone, level, date);
    }
  }

  /**
   * Where a ride would lead, its own zone first. A gain carries over by half to the next easier zone, but never lifts
   * that zone above the ride's own.
   */
  private movesOf(ride: ScoredRide): [main: Move, ...secondary: Move[]] {
    const { zone, level: keyLevel } = ride.workout;
    const most = ride.workoutRecordId ? Infinity : MOST_GAIN_WITHOUT_RIDE;
    const gain = Math.min(most, gainOf(ride, this.levelIn(zone)));
    const main = { zone, keyLevel, to: toLevel(this.levelIn(zone) + gain) };
    const easier = easierThan(zone);
    if (!easier || gain <= 0 || this.levelIn(easier) >= main.to) return [main];
    const to = toLevel(Math.min(main.to, this.levelIn(easier) + gain / 2));
    return [main, { zone: easier, to, keyLevel: to }];
  }

  score(ride: ScoredRide): void {
    const { workout, date, workoutRecordId, plannedActivityId, keepScore } = ride;
    this.decayUntil(date);
    const cause = { date, reason: Reason.WorkoutOutcome, workoutRecordId, plannedActivityId };
    const move = ({ zone, to, keyLevel }: Move): ZoneResult => {
      const before = this.levelIn(zone);
      this.set(zone, to, cause, keepScore);
      const easier = easierThan(zone);
      return {
        progressionId: zone,
        keyLevel,
        levelBeforeActivity: before,
        levelAfterActivity: this.levelIn(zone),
        delta: preciseRound(this.levelIn(zone) - before, 1),
        fallBackProgressionId: easier ?? ProgressionId.Missing,
        fallBackLevel: easier ? this.levelIn(easier) : 0,
      };
    };

    if (workoutRecordId) this.lastRides.set(workout.zone, date);
    const level = this.levelIn(workout.zone);
    const [main, ...secondary] = this.movesOf(ride);
    const secondaryProgressions = secondary.map(move);
    this.progressions.push({
      id: workoutRecordId,
      ...move(main),
      difficultyRating: calculateWorkoutDifficulty(workout.type, workout.level, level),
      secondaryProgressions,
    });
    if (keepScore && (gainOf(ride, level) > 0 || hasPassed(ride))) this.keepUpTo(workout, date);
  }

  changeFtp(from: number, to: number, cause: Cause): void {
    const isGuess = cause.date <= this.guess.until;
    // Until the first ride, the levels are those of any beginner.
    if ((to <= from && !isGuess) || this.lastRides.size === 0) return;
    this.decayUntil(cause.date);
    for (const zone of ZONES) {
      const before = this.levelIn(zone);
      const level = this.atFtp({ zone, level: before, from, to }, cause.date);
      if (to > from || level > before) this.set(zone, level, cause);
      if (!isGuess) this.beginnings.set(zone, levelAfterFtpChange(this.beginnings.get(zone)!, from, to));
      // Devices wait for levels that name the test.
      else if (level === before && cause.workoutRecordId) this.levels.set(zone, toRow(zone, level, level, cause));
    }
  }

  /**
   * Where a new FTP leads from a level. What the rider began with holds at the right FTP, so correcting a guess costs
   * nothing of it.
   */
  atFtp({ zone, level, from, to }: FtpMove, date: string): number {
    const after = levelAfterFtpChange(level, from, to);
    return date <= this.guess.until ? Math.max(after, this.beginnings.get(zone)!) : after;
  }

  /** A zone loses a little for each full period without a productive workout, but nothing of what it began with. */
  decayUntil(date: string): void {
    // Nobody has been idle in the future, whatever date a ride carries.
    const end = Math.min(Date.parse(date), Date.now());
    for (const [zone, since] of this.idleSince) {
      for (let due = since + DECAY_PERIOD; due <= end; due += DECAY_PERIOD) {
        this.idleSince.set(zone, due);
        const level = this.levelIn(zone);
        const lowest = this.beginnings.get(zone)!;
        if (level <= lowest) continue;
        const cause = {
          date: new Date(due).toISOString(),
          reason: Reason.TimeDecay,
          workoutRecordId: null,
          plannedActivityId: null,
        };
        this.set(zone, toLevel(Math.max(level - DECAY, lowest)), cause);
      }
    }
  }

  /**
   * Whoever can do the workout can also do those of its level in the easier zones. Short efforts tell this of the next
   * easier zone alone.
   */
  private keepUpTo({ zone: hardest, level }: RideResult['workout'], date: string): void {
    const last = ZONES.indexOf(hardest);
    const first = SHORT_EFFORTS.includes(hardest) ? last - 1 : 0;
    for (const zone of ZONES.slice(first, last + 1)) {
      if (this.levelIn(zone) - MAINTAINS <= level) this.idleSince.set(zone, Date.parse(date));
    }
  }

  private beginIn(zone: ProgressionId, level: number, date: string): void {
    if (level > (this.levels.get(zone)?.rungmark ?? 0)) this.set(zone, level, startOn(date));
    this.beginnings.set(zone, level);
    this.idleSince.set(zone, Date.parse(date));
  }

  private levelIn(zone: ProgressionId): number {
    return this.levels.get(zone)!.rungmark;
  }

  private set(zone: ProgressionId, rungmark: number, cause: Cause, keepScore = true): void {
    const { date, workoutRecordId } = cause;
    this.history.push({ progressionId: zone, rungmark, workoutRecordId, keepScore, date });
    const previousLevel = this.levels.get(zone)?.rungmark ?? null;
    if (keepScore && rungmark !== previousLevel) this.levels.set(zone, toRow(zone, rungmark, previousLevel, cause));
  }
}

function toRow(id: ProgressionId, rungmark: number, previousLevel: number | null, { date, ...cause }: Cause): Level {
  return { id, rungmark, previousLevel, changed: date, ...cause };
}

const startOn = (date: string): Cause => ({
  date,
  reason: Reason.Initial,
  workoutRecordId: null,
  plannedActivityId: null,
});

const easierThan = (zone: ProgressionId): ProgressionId | undefined => ZONES[ZONES.indexOf(zone) - 1];
