import {
  CyclingRungmarkChangeReasonSimplified as Reason,
  FitnessThresholdSource as Source,
  type ProgressionId,
} from '@app/core/enumerations';
import { getTestIdPersonalRecordType } from '@app/core/training/workoutIds';
import { DAY } from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';
import { nextId, replaceRows, type Row, withIds } from '../synchronisation/rows';
import type { Activity } from '../tables/Activity';
import { type Guess, guessOf } from '../tables/ftpGuess';
import { type FitnessThreshold, ftpHistory, isEntered, TESTS } from '../tables/measurements';
import { doneWorkouts, ridesInOrder } from './doneWorkouts';
import { type ActivityProgression, type Cause, Ledger, type Level, type LevelEvent, type ScoredRide } from './Ledger';

export const levelsOf = tablePerMember<Level & Row>('CyclingRungmark');
export const levelHistoryOf = tablePerMember<LevelEvent & Row & { readonly id: number }>('CyclingRungmarksHistory');
export const progressionsOf = tablePerMember<ActivityProgression & Row & { readonly memberId: number }>(
  'ActivityProgression',
);

/** From when the member has levels, and until when they have decayed. */
const spansOf = tablePerMember<Span>('LevelSpan');

interface Beginning {
  readonly date: string;
  readonly levels: Readonly<Partial<Record<ProgressionId, number>>>;
}

/** What the rider's plans have assumed of zones in which no ride had shown the level. */
const beginningsOf = tablePerMember<Beginning>('LevelBeginning');

/**
 * Works the member's levels out afresh from all rides and FTP changes. So it does not matter in which order or how
 * often things arrive: a late, edited or deleted ride counts once, at its own time. Only what is marked as done counts
 * from the time at which the mark arrived, if that was on its own day.
 */
export function updateLevels(owner: Owner, decayUntil = ''): void {
  const { data, memberId } = owner;
  const { from, until } = spanOf(owner);
  const span = { from, until: decayUntil > until ? decayUntil : until, version: nextId(data) };
  spansOf(owner).set('span', span);
  const ledger = ledgerOf(owner);

  const history = levelHistoryOf(owner);
  const identityOf = (event: LevelEvent) => `${event.date} ${event.progressionId} ${event.workoutRecordId}`;
  replaceRows(history, withIds(data, ledger.history, history.all(), identityOf));
  replaceRows(levelsOf(owner), [...ledger.levels.values()]);
  replaceRows(
    progressionsOf(owner),
    ledger.progressions.flatMap(({ id, ...progression }) => (id ? { ...progression, id, memberId } : [])),
  );
}

export const ledgerOf = (owner: Owner): Ledger => replay(eventsOf(owner), spanOf(owner), guessOf(owner));

/** It grows each time that the member's levels are worked out. */
export const versionOfLevels = (owner: Owner): number => spansOf(owner).get('span')?.version ?? 0;

/** Levels that the rider has from now on in zones in which no ride has shown them. */
export function beginAt(owner: Owner, levels: Beginning['levels'], date = new Date().toISOString()): void {
  beginningsOf(owner).set(date, { date, levels });
  updateLevels(owner);
}

/** Tells what the levels would be now if the ride had gone like this. It need not be stored, and nothing is changed. */
export function projectorFor(owner: Owner, rideId: string): (ride: ScoredRide) => Ledger {
  const others = eventsOf(owner).filter(({ workoutRecordId }) => workoutRecordId !== rideId);
  const [span, guess] = [spanOf(owner), guessOf(owner)];
  return (ride) => replay([...others, scoring(ride)], span, guess);
}

interface Span {
  readonly from: string;
  readonly until: string;
  /** Data of earlier releases has none. */
  readonly version?: number;
}

interface Event {
  readonly date: string;
  /** Of a ride that is scored. */
  readonly workoutRecordId?: string | null;
  readonly tell: (ledger: Ledger) => void;
}

function spanOf(owner: Owner): Span {
  const stored = spansOf(owner).get('span');
  return stored ?? { from: ftpHistory(owner)[0]?.since ?? new Date().toISOString(), until: '' };
}

function eventsOf(owner: Owner): Event[] {
  const rides = ridesInOrder(owner);
  const scored = doneWorkouts(owner, rides);
  const changes = [...scored.map(scoring), ...ftpEvents(owner, rides)];
  // Until the first ride, a new FTP changes no level.
  const times = [guessOf(owner).until, ...changes.map(({ date }) => date)].filter(
    (date) => scored[0] && date >= scored[0].date,
  );
  const beginnings = beginningsOf(owner)
    .all()
    .map(({ date: made, levels }): Event => {
      const date = beforeFirstRide(made, times);
      return { date, tell: (ledger) => ledger.begin(levels, date) };
    });
  return [...beginnings, ...changes];
}

/**
 * Devices take every change of level within two minutes of a ride's start for the ride's, and riders may begin with a
 * plan as soon as it is made. So its levels are dated three minutes earlier, unless a ride, a new FTP or the end of a
 * guess has just changed those for which it was made.
 */
function beforeFirstRide(made: string, changes: readonly string[]): string {
  const minutesBefore = (minutes: number) => new Date(Date.parse(made) - minutes * 60_000).toISOString();
  const hasJustChanged = changes.some((date) => date > minutesBefore(5) && date <= made);
  return hasJustChanged ? made : minutesBefore(3);
}

const scoring = (ride: ScoredRide): Event => ({
  date: ride.date,
  workoutRecordId: ride.workoutRecordId,
  tell: (ledger) => ledger.score(ride),
});

function replay(events: readonly Event[], { from, until }: Span, guess: Guess): Ledger {
  const inOrder = events.toSorted((a, b) => a.date.localeCompare(b.date));
  // The first levels must precede the first ride, also one that is older than the account.
  const first = inOrder[0]?.date;
  const start = first && first <= from ? new Date(Date.parse(first) - DAY).toISOString() : from;
  const ledger = new Ledger(start, guess);
  for (const { tell } of inOrder) tell(ledger);
  if (until) ledger.decayUntil(until);
  return ledger;
}

function ftpEvents(owner: Owner, rides: readonly Activity[]): Event[] {
  const ftps = ftpHistory(owner);
  return ftps.slice(1).map(({ value, source, since: date, entries }, position) => {
    const test = rides.findLast((ride) => entries.some((entry) => isFoundBy(ride, entry)));
    const cause: Cause = { date, reason: reasonOf(source), workoutRecordId: test?.id ?? null, plannedActivityId: null };
    return { date, tell: (ledger) => ledger.changeFtp(ftps[position]!.value, value, cause) };
  });
}

/** Riders accept the result of a test within a day. */
const isFoundBy = ({ workoutId, dateTime }: Activity, { source, updated }: FitnessThreshold) =>
  getTestIdPersonalRecordType(workoutId) === source &&
  dateTime <= updated &&
  Date.parse(updated) - Date.parse(dateTime) < DAY;

function reasonOf(source: Source): Reason {
  if (isEntered(source)) return Reason.ManualFtpChange;
  return TESTS.includes(source) ? Reason.FitnessAssessment : Reason.KestrelDetection;
}
