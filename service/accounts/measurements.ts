import { BiometricType, FitnessThresholdSource as Source } from '@app/core/enumerations';
import { DAY, integer, number, record } from '../server/input';
import { memberTable, type Owner } from '../store/Store';
import { fixedRows, nextId, type Rows } from '../synchronisation/rows';
import type { MemberModel } from './MemberModel';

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

export const thresholdsOf = memberTable<FitnessThreshold>('FitnessThreshold');
export const biometricsOf = memberTable<Measurement & { readonly type: BiometricType }>('MemberBiometric');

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

export const isEntered = (source: Source): boolean => !TESTS.includes(source) && !DETECTIONS.includes(source);

const entriesOf = (owner: Owner): FitnessThreshold[] =>
  thresholdsOf(owner)
    .all()
    .toSorted((a, b) => a.updated.localeCompare(b.updated));

const isCorrectedBy = (next: FitnessThreshold | undefined, { updated }: FitnessThreshold) =>
  next !== undefined && Date.parse(next.updated) - Date.parse(updated) < DAY;

interface CountedThreshold extends FitnessThreshold {
  /** The time from which it counts. */
  readonly since: string;
}

/**
 * The FTPs that the rider has trained with, in the order of time. Each differs from the one before it. Of several that
 * follow each other within a day only the last counts: it corrects the others. What the rider has trained with meanwhile
 * is the one that held longest. After a larger change to that, the last counts from the time of the change, but one that
 * is larger itself is news, such as a test on the day after a small correction.
 */
export function ftpHistory(owner: Owner): CountedThreshold[] {
  const counted: CountedThreshold[] = [];
  let meanwhile: CountedThreshold | undefined;
  let longest = 0;
  for (const entry of entriesOf(owner)) {
    const before = counted.at(-1);
    const held = before ? Date.parse(entry.updated) - Date.parse(before.updated) : DAY;
    if (held >= DAY) [meanwhile, longest] = [undefined, 0];
    else {
      counted.pop();
      if (held >= longest) [meanwhile, longest] = [before, held];
    }
    const former = counted.at(-1)?.value ?? 0;
    const isSmaller = meanwhile && Math.abs(entry.value - meanwhile.value) < Math.abs(meanwhile.value - former);
    counted.push({ ...entry, since: isSmaller ? meanwhile!.since : entry.updated });
  }
  return counted.filter(({ value }, position) => value !== counted[position - 1]?.value);
}

/**
 * The entries that devices hold. Their calendars would show a typing mistake for good, so it is left out, and so is an
 * entry that only takes it back. What a test or a detection has found stays there.
 */
export function shownThresholds(owner: Owner): Rows<FitnessThreshold> {
  const entries = entriesOf(owner);
  const entered = entries.filter(({ source }) => isEntered(source));
  const mistakes = new Set(entered.filter((entry, position) => isCorrectedBy(entered[position + 1], entry)));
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
  if (after.Ftp > 0 && after.Ftp !== before?.Ftp) {
    const row = { ...measure(after.Ftp, 'FtpUpdated'), source: after.FtpSource ?? Source.NotTracked };
    // A device may have brought it back already.
    if (entriesOf(owner).at(-1)?.value !== row.value) thresholdsOf(owner).set(row.id, row);
  }
  if (after.WeightKg > 0 && after.WeightKg !== before?.WeightKg) {
    const row = { ...measure(after.WeightKg, 'WeightUpdated'), type: BiometricType.WeightChange };
    biometricsOf(owner).set(row.id, row);
  }
}
