import { BiometricType, FitnessThresholdSource as Source } from '@app/core/enumerations';
import { DAY, integer, number, record } from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';
import { fixedRows, type Rows } from '../synchronisation/rows';

export interface Measurement {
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
export const DETECTIONS = [
  Source.AcceptedAiDetection,
  Source.AcceptedAutoAiDetection,
  Source.AcceptedEarlyAiDetection,
  Source.OnboardingFtpDetection,
  Source.SpecialtyIncrease,
  Source.FailedWorkoutDecrease,
];

export const isEntered = (source: Source): boolean => !TESTS.includes(source) && !DETECTIONS.includes(source);

export const entriesOf = (owner: Owner): FitnessThreshold[] =>
  thresholdsOf(owner)
    .all()
    .toSorted((a, b) => a.updated.localeCompare(b.updated));

/** The FTP that the rider last entered or tested. */
export const lastGivenFtp = (owner: Owner): FitnessThreshold | undefined =>
  entriesOf(owner).findLast(({ source }) => !DETECTIONS.includes(source));

const heldFor = ({ updated }: FitnessThreshold, next: FitnessThreshold | undefined) =>
  next ? Date.parse(next.updated) - Date.parse(updated) : Infinity;

export const isCorrectedBy = (next: FitnessThreshold | undefined, entry: FitnessThreshold) =>
  heldFor(entry, next) < DAY;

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
