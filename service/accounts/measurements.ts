import { BiometricType, FitnessThresholdSource as Source } from '@app/core/enumerations';
import { DAY, integer, number, record } from '../server/input';
import { memberTable, type Owner } from '../store/Store';
import { nextId } from '../synchronisation/rows';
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

/** Of the FTPs of one day only the last counts: it corrects the others. */
const isCorrectedBy = (next: FitnessThreshold | undefined, { updated }: FitnessThreshold) =>
  next !== undefined && Date.parse(next.updated) - Date.parse(updated) < DAY;

/** The FTPs that the rider has trained with, in the order of time. Each differs from the one before it. */
export function ftpHistory(owner: Owner): FitnessThreshold[] {
  const entries = thresholdsOf(owner)
    .all()
    .toSorted((a, b) => a.updated.localeCompare(b.updated));
  const counted = entries.filter((entry, position) => !isCorrectedBy(entries[position + 1], entry));
  return counted.filter(({ value }, position) => value !== counted[position - 1]?.value);
}

/** Adds a changed FTP and a changed weight to the member's history. A new account has nothing `before`. */
export function recordMeasurements(owner: Owner, before: MemberModel | null, after: MemberModel): void {
  const measure = (value: number, dateField: 'FtpUpdated' | 'WeightUpdated'): Measurement => {
    const date = after[dateField] === before?.[dateField] ? null : after[dateField];
    return { id: nextId(owner.data), memberId: owner.memberId, value, updated: date ?? new Date().toISOString() };
  };
  if (after.Ftp > 0 && after.Ftp !== before?.Ftp) {
    const row = { ...measure(after.Ftp, 'FtpUpdated'), source: after.FtpSource ?? Source.NotTracked };
    const thresholds = thresholdsOf(owner);
    // The calendar would show a typing mistake for good. What a test or a detection has found stays there.
    for (const entry of thresholds.all()) {
      if (isEntered(entry.source) && isEntered(row.source) && isCorrectedBy(row, entry)) thresholds.delete(entry.id);
    }
    if (ftpHistory(owner).at(-1)?.value !== row.value) thresholds.set(row.id, row);
  }
  if (after.WeightKg > 0 && after.WeightKg !== before?.WeightKg) {
    const row = { ...measure(after.WeightKg, 'WeightUpdated'), type: BiometricType.WeightChange };
    biometricsOf(owner).set(row.id, row);
  }
}
