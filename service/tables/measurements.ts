import { BiometricType, FitnessThresholdSource as Source } from '@app/core/enumerations';
import type { MemberModel } from '../accounts/MemberModel';
import { DAY, integer, number, record } from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';
import { fixedRows, nextId, type Rows } from '../synchronisation/rows';
import { activitiesOf, isRide } from './Activity';

interface Measurement {
  readonly id: number;
  readonly memberId: number;
  readonly value: number;
  /** When the value took effect. The row never changes afterwards. */
  readonly updated: string;
}

export interface FitnessThreshold extends Measurement {
  readonly source: Source;
}

export const thresholdsOf = tablePerMember<FitnessThreshold>('FitnessThreshold');
export const biometricsOf = tablePerMember<Measurement & { readonly type: BiometricType }>('MemberBiometric');

const value = number(0, 2000);
export const readThreshold = record({ value, source: integer() });
export const readBiometric = record({ value, type: integer() });

export const TESTS = [Source.AcceptedRampTestResult, Source.Accepted8MinTestResult, Source.Accepted20MinTestResult];
const DETECTIONS = [
  Source.AcceptedAiDetection,
  Source.AcceptedAutoAiDetection,
  Source.AcceptedEarlyAiDetection,
  Source.OnboardingFtpDetection,
  Source.SpecialtyIncrease,
  Source.FailedWorkoutDecrease,
];

/** What an account is made with, and the rider's answer in the first form. Older accounts tell no source. */
const AT_SIGN_UP = [Source.NotTracked, Source.LegacyApi, Source.SystemOnboarding, Source.ManualOnboarding];
/** A detection that lowers a guess by less than this has found the FTP. */
const STILL_OFF = 0.05;
/** Whoever has trained for so long knows the FTP, whether or not anything has found it. */
const FIRST_WEEKS = 42 * DAY;
/** After each step towards the FTP, workouts have so long to show that it was wrong. */
const TIME_AFTER_STEP = 21 * DAY;
/** Only such a step is longer than this: an estimate moves the FTP by a tenth at most. */
const LONGEST_ESTIMATE = 0.12;

export const isEntered = (source: Source): boolean => !TESTS.includes(source) && !DETECTIONS.includes(source);

const entriesOf = (owner: Owner): FitnessThreshold[] =>
  thresholdsOf(owner)
    .all()
    .toSorted((a, b) => a.updated.localeCompare(b.updated));

const heldFor = ({ updated }: FitnessThreshold, next: FitnessThreshold | undefined) =>
  next ? Date.parse(next.updated) - Date.parse(updated) : Infinity;

const isCorrectedBy = (next: FitnessThreshold | undefined, entry: FitnessThreshold) => heldFor(entry, next) < DAY;

interface CountedThreshold extends FitnessThreshold {
  /** The time from which it counts. */
  readonly since: string;
  /** Those since then: the ones that it corrects, and itself. */
  readonly entries: readonly FitnessThreshold[];
}

/** The entries in the order of time. Of those that follow each other within a day, the last corrects the others. */
function chainsOf(owner: Owner): FitnessThreshold[][] {
  const chains: FitnessThreshold[][] = [];
  for (const entry of entriesOf(owner)) {
    const latest = chains.at(-1);
    if (latest && isCorrectedBy(entry, latest.at(-1)!)) latest.push(entry);
    else chains.push([entry]);
  }
  return chains;
}

/** The FTPs that the rider has trained with, in the order of time. Each differs from the one before it. */
export function ftpHistory(owner: Owner): CountedThreshold[] {
  return chainsOf(owner)
    .map((chain, position, chains) => {
      const last = chain.at(-1)!;
      const since = beginningOf(chain, last, chains[position - 1]?.at(-1)?.value ?? 0);
      return { ...last, since, entries: chain.filter(({ updated }) => updated >= since) };
    })
    .filter(({ value }, position, counted) => value !== counted[position - 1]?.value);
}

/**
 * The last entry of a chain counts from the time since which the FTP has been nearer to it than to the former one. An
 * entry that held for less than an hour does not interrupt that time.
 */
function beginningOf(chain: readonly FitnessThreshold[], last: FitnessThreshold, former: number): string {
  const isLikeFormer = (entry: FitnessThreshold, position: number) =>
    heldFor(entry, chain[position + 1]) >= DAY / 24 &&
    Math.abs(entry.value - last.value) >= Math.abs(entry.value - former);
  return (chain[chain.findLastIndex(isLikeFormer) + 1] ?? last).updated;
}

/** A new rider's FTP, which can be far off until something finds it or the first weeks of training are over. */
export interface Guess {
  /** Later than now while the FTP still is a guess, and an empty text where it never was one. */
  readonly until: string;
  /** When the FTP with which the guess ended was entered or found, or an empty text if that was the first one. */
  readonly lastEntry: string;
}

export function guessOf(owner: Owner): Guess {
  const entries = entriesOf(owner);
  const found = entries.findIndex((entry, position) => hasFound(entry, entries[position - 1], entries[position - 2]));
  if (found === 0) return { until: '', lastEntry: '' };
  const rides = activitiesOf(owner).all().filter(isRide);
  const firstRide = Math.min(Date.now(), ...rides.map(({ dateTime }) => Date.parse(dateTime)));
  let end = firstRide + FIRST_WEEKS;
  for (const [position, entry] of entries.entries()) {
    const time = Date.parse(entry.updated);
    if (time < end && isStep(entry, entries[position - 1])) end = Math.max(end, time + TIME_AFTER_STEP);
  }
  const until = [entries[found]?.updated ?? '9999', new Date(end).toISOString()].toSorted()[0]!;
  return { until, lastEntry: entries.slice(1).findLast(({ updated }) => updated <= until)?.updated ?? '' };
}

/** A detection that raises a guess may be far from the FTP still: easy workouts show little of how much is missing. */
function hasFound(entry: FitnessThreshold, before?: FitnessThreshold, beforeThat?: FitnessThreshold): boolean {
  const { source, value } = entry;
  if (!before) return !AT_SIGN_UP.includes(source);
  if (TESTS.includes(source)) return true;
  if (isEntered(source)) return source !== Source.ManualOnboarding && !isCorrectedBy(entry, before);
  const wasStepUp = !!beforeThat && DETECTIONS.includes(before.source) && before.value > beforeThat.value;
  return value < before.value && (wasStepUp || value / before.value > 1 - STILL_OFF);
}

const isStep = ({ source, value }: FitnessThreshold, before?: FitnessThreshold) =>
  !!before && DETECTIONS.includes(source) && Math.abs(value / before.value - 1) > LONGEST_ESTIMATE;

export const isFtpGuess = (owner: Owner): boolean => guessOf(owner).until > new Date().toISOString();

/**
 * By what factor the FTP of this time was corrected within a day afterwards. An FTP below the one that the rider had
 * before both counts as that former one, because a lower FTP changes no level.
 */
export function ftpCorrectionSince(owner: Owner, time: string): number {
  const chains = chainsOf(owner);
  const position = chains.findIndex((chain) => chain[0]!.updated <= time && chain.at(-1)!.updated > time);
  const former = chains[position - 1]?.at(-1);
  if (!former) return 1;
  const chain = chains[position]!;
  const known = chain.findLast(({ updated }) => updated <= time)!;
  return Math.max(chain.at(-1)!.value, former.value) / Math.max(known.value, former.value);
}

/**
 * The entries that devices hold. Their calendars would show a typing mistake for good, so it is left out, and so is an
 * entry that only takes it back. What a test or a detection has found stays there. What the account was made with is left
 * out too, however late the first form corrects it.
 */
export function shownThresholds(owner: Owner): Rows<FitnessThreshold> {
  const entries = entriesOf(owner);
  const entered = entries.filter(({ source }) => isEntered(source));
  const mistakes = new Set(entered.filter((entry, position) => isCorrectedBy(entered[position + 1], entry)));
  if (entries[1]?.source === Source.ManualOnboarding) mistakes.add(entries[0]!);
  const right = entries.filter((entry) => !mistakes.has(entry));
  return fixedRows(
    right.filter(({ source, value }, position) => !isEntered(source) || value !== right[position - 1]?.value),
  );
}

/** Adds a changed FTP and a changed weight to the member's history. A new account has nothing `before`. */
export function recordMeasurements(owner: Owner, before: MemberModel | null, after: MemberModel): void {
  const measure = (value: number, dateField: 'FtpUpdated' | 'WeightUpdated'): Measurement => {
    const date = after[dateField] === before?.[dateField] ? null : after[dateField];
    return { id: nextId(owner.data), memberId: owner.memberId, value, updated: date ?? new Date().toISOString() };
  };
  const source = after.FtpSource ?? Source.NotTracked;
  // A test that finds just what the rider has guessed ends the guess too.
  const endsGuess = TESTS.includes(source) && after.FtpUpdated !== before?.FtpUpdated && isFtpGuess(owner);
  if (after.Ftp > 0 && (after.Ftp !== before?.Ftp || endsGuess)) {
    const row = { ...measure(after.Ftp, 'FtpUpdated'), source };
    // A device may have brought it back already.
    if (endsGuess || entriesOf(owner).at(-1)?.value !== row.value) thresholdsOf(owner).set(row.id, row);
  }
  if (after.WeightKg > 0 && after.WeightKg !== before?.WeightKg) {
    const row = { ...measure(after.WeightKg, 'WeightUpdated'), type: BiometricType.WeightChange };
    biometricsOf(owner).set(row.id, row);
  }
}
