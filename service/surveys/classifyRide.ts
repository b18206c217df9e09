import { ProgressionId, WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { sum } from '@app/core/tools/numbers';
import { toClassificationType } from '@app/core/training/surveyTypes';
import { zoneStart } from '../../assets/workouts/rateCourse';
import type { MemberModel } from '../accounts/MemberModel';
import { workoutCatalogue } from '../catalogue/workouts';
import { settingsOf } from '../settings/settings';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { lastGivenFtp } from '../tables/measurements';
import { type Recording, wattsOf } from '../tables/Recording';
import { type Classification, classificationsOf } from '../tables/Survey';

/** A rider who stops with less of the work done has cut the ride short. */
const FINISHED = 0.9;
/** The least share of the asked power that each outcome takes. */
const OUTCOMES = [
  { share: 1.05, outcome: Outcome.SuperPass },
  { share: 0.96, outcome: Outcome.Pass },
  { share: 0.88, outcome: Outcome.Struggle },
];

/**
 * Trainers report power up to this many seconds late. If that were not allowed for, no short sprint would be a pass.
 */
const MOST_DELAY = 5;
/** Riders and trainers do not reach a new target at once. What they miss in this time is not held against them. */
const SECONDS_TO_RISE = 1.5;
/** In these zones a ride can have nearly all of its work without a single effort that trains the rider. */
const ZONES_OF_EFFORTS = [ProgressionId.VO2Max, ProgressionId.Anaerobic, ProgressionId.Sprint];
/** By this factor, a rider who cannot hold the targets begins the main efforts better than they end them. */
const FADING = 1.05;
/** The main efforts are the longest one and those whose targets differ from its own by no more than this share. */
const ALIKE = 0.1;
/** Whoever stops for longer than these seconds, or skips the rest of an effort, has given it up. */
const LONGEST_PAUSE = 60;
/** Below this share of the FTP that the rider last entered or tested, fading is taken for a habit too. */
const LEAST_SHARE_OF_FTP = 0.7;

/** What a ride was meant to be. The FTP is the one for which its course was made. */
export interface Meant {
  readonly workoutId: number | null;
  readonly ftp: number;
}

interface Piece {
  readonly start: number;
  readonly end: number;
  readonly watts: number;
  /** How far it lies above the piece before it. */
  readonly rise: number;
}

type Verdict = { readonly typeAsRidden: Outcome; readonly isCutShort: boolean; readonly hasFaded?: boolean };

/** The straight pieces of a course, each with its mean target. */
function piecesOf(course: Recording['course']): Piece[] {
  let before = 0;
  return course.slice(1).flatMap((to, position) => {
    const from = course[position]!;
    if (to.t <= from.t) return [];
    const watts = (from.v + to.v) / 2;
    const rise = Math.max(0, watts - before);
    before = watts;
    return { start: from.t, end: to.t, watts, rise };
  });
}

/** The pieces that make the workout one of its zone, or none where the work as a whole tells enough. */
function effortsOf(pieces: readonly Piece[], { workoutId, ftp }: Meant): Piece[] {
  const zone = workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId;
  if (!zone || !ZONES_OF_EFFORTS.includes(zone) || ftp <= 0) return [];
  return pieces.filter(({ watts }) => 100 * watts >= zoneStart(zone) * ftp);
}

/** The share of the work asked by some pieces that was done, for a power that came `delay` seconds late. */
function shareDone(pieces: readonly Piece[], joules: readonly number[], delay: number): number {
  const reached = pieces
    .map((piece) => ({ ...piece, end: Math.min(piece.end, joules.length - 1 - delay) }))
    .filter(({ start, end }) => end > start);
  const asked = sum(reached.map(({ start, end, watts }) => (end - start) * watts));
  if (asked === 0) return 1;
  const until = (tick: number) => joules[Math.round(tick) + delay] ?? 0;
  const done = sum(reached.map(({ start, end }) => until(end) - until(start)));
  const forgiven = SECONDS_TO_RISE * sum(reached.map(({ rise }) => rise));
  return Math.max(done, Math.min(asked, done + forgiven)) / asked;
}

/**
 * Whether the main efforts began better than they ended, within one or from one to the next. Who rides less than is
 * asked by habit, or has a meter that reads less, does so from the start: by the same share or the same watts, which make
 * no difference where the targets are alike. Seconds without pedalling say nothing.
 */
function hasFaded(work: readonly Piece[], seconds: Recording['seconds'], lastTick: number, delay: number): boolean {
  const pedalled = energyByTick(seconds, lastTick, LONGEST_PAUSE);
  const longest = work.reduce((a, b) => (b.end - b.start > a.end - a.start ? b : a));
  const main = work.filter(({ watts }) => Math.abs(watts - longest.watts) <= ALIKE * longest.watts);
  const half = Math.ceil(main.length / 2);
  const middleOf = ({ start, end }: Piece) => Math.round((start + end) / 2);
  const first = main.slice(0, half).map((piece) => ({ ...piece, end: middleOf(piece), rise: 0 }));
  const second = main.slice(-half).map((piece) => ({ ...piece, start: middleOf(piece), rise: 0 }));
  return shareDone(first, pedalled, delay) >= FADING * shareDone(second, pedalled, delay);
}

/**
 * Judges a ride by its work, which is all that the course asks at or above its own average: a lazy recovery or a
 * skipped cool-down fails no workout. From VO2 Max up, the efforts in the workout's zone are judged too, and the worse
 * verdict counts. The course counts as it was written, so a rider who turns the intensity down can fail.
 */
function judge({ course, seconds }: Recording, meant: Meant): Verdict {
  const pieces = piecesOf(course);
  const average = sum(pieces.map(({ start, end, watts }) => (end - start) * watts)) / (pieces.at(-1)?.end ?? 1);
  const work = pieces.filter(({ watts }) => watts > 0 && watts >= Math.floor(average));
  const lastTick = seconds.at(-1)?.[0] ?? 0;
  if (work.length === 0 || lastTick <= work[0]!.start) return { typeAsRidden: Outcome.NotStarted, isCutShort: true };
  const isCutShort = lastTick < FINISHED * work.at(-1)!.end;
  // Without power the ride cannot be judged, so it counts as passed. Such a ride moves no level.
  if (!seconds.some(wattsOf)) return { typeAsRidden: Outcome.Pass, isCutShort };

  const joules = energyByTick(seconds, lastTick);
  // A rider may skip the warm-up, whose openers are no interval.
  const firstInterval = workoutCatalogue().workouts.get(meant.workoutId ?? 0)?.intervals[1]?.start ?? 0;
  const begin = Math.min(firstInterval, work.at(-1)!.start);
  const judged = [work, effortsOf(pieces, meant)]
    .map((each) => each.filter(({ start }) => start >= begin))
    .filter(({ length }) => length > 0);
  const shares = Array.from({ length: MOST_DELAY + 1 }, (_, delay) =>
    Math.min(...judged.map((each) => shareDone(each, joules, delay))),
  );
  const best = Math.max(...shares);
  const typeAsRidden = OUTCOMES.find(({ share }) => best >= share)?.outcome ?? Outcome.Fail;
  return { typeAsRidden, isCutShort, hasFaded: hasFaded(judged[0]!, seconds, lastTick, shares.indexOf(best)) };
}

/** By tick: the work done since the start, as if the rider had gone on in pauses of up to so many seconds. */
function energyByTick(seconds: Recording['seconds'], lastTick: number, longestPause = 0): number[] {
  const joules = Array<number>(lastTick + 1).fill(0);
  let before = 0;
  for (const second of seconds.filter(wattsOf)) {
    const [tick] = second;
    joules[tick] = wattsOf(second);
    if (tick - before <= longestPause) joules.fill(joules[before]!, before + 1, tick);
    before = tick;
  }
  for (let tick = 1; tick <= lastTick; tick++) joules[tick]! += joules[tick - 1]!;
  return joules;
}

/** An administrator can choose the verdict in the settings, to reach every survey without riding for it. */
function chosenByAdministrator(owner: Owner): Verdict | undefined {
  const chosen = settingsOf(owner).get('overrideClassification')?.value;
  const isAdministrator = owner.data.table<MemberModel>('Member').get(owner.memberId)?.Roles.includes('Admin');
  const outcome = typeof chosen === 'number' ? toClassificationType(chosen) : null;
  if (!isAdministrator || outcome === null) return undefined;
  const isCutShort = outcome === Outcome.CutShort;
  return { typeAsRidden: isCutShort ? Outcome.Pass : outcome, isCutShort };
}

/** A verdict that stays the same keeps its stamp. */
export function classifyRide(owner: Owner, id: string, recording: Recording, meant: Meant): Classification {
  const { typeAsRidden, isCutShort, hasFaded = false } = chosenByAdministrator(owner) ?? judge(recording, meant);
  const type = isCutShort && typeAsRidden !== Outcome.NotStarted ? Outcome.CutShort : typeAsRidden;
  const wasTooHard = hasFaded && meant.ftp > LEAST_SHARE_OF_FTP * (lastGivenFtp(owner)?.value ?? 0);
  const stored = classificationsOf(owner).get(id);
  if (stored?.type === type && stored.typeAsRidden === typeAsRidden && stored.wasTooHard === wasTooHard) return stored;
  return storeRow<Unstamped<Classification>>(classificationsOf(owner), {
    id,
    workoutRecordId: id,
    type,
    typeAsRidden,
    isCutShort,
    wasTooHard,
    modelName: 'PowerAgainstTarget',
    modelVersion: 1,
  });
}
