import { BiometricType, FitnessThresholdSource } from '@app/core/enumerations';
import { integer, number, record } from '../server/input';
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
  readonly source: FitnessThresholdSource;
}

export const thresholdsOf = memberTable<FitnessThreshold>('FitnessThreshold');
export const biometricsOf = memberTable<Measurement & { readonly type: BiometricType }>('MemberBiometric');

const value = number(0, 2000);
export const readThreshold = record({ value, source: integer() });
export const readBiometric = record({ value, type: integer() });

/** Adds a changed FTP and a changed weight to the member's history. A new account has nothing `before`. */
export function recordMeasurements(owner: Owner, before: MemberModel | null, after: MemberModel): void {
  const measure = (value: number, dateField: 'FtpUpdated' | 'WeightUpdated'): Measurement => {
    const date = after[dateField] === before?.[dateField] ? null : after[dateField];
    return { id: nextId(owner.data), memberId: owner.memberId, value, updated: date ?? new Date().toISOString() };
  };
  if (after.Ftp > 0 && after.Ftp !== before?.Ftp) {
    const row = { ...measure(after.Ftp, 'FtpUpdated'), source: after.FtpSource ?? FitnessThresholdSource.NotTracked };
    thresholdsOf(owner).set(row.id, row);
  }
  if (after.WeightKg > 0 && after.WeightKg !== before?.WeightKg) {
    const row = { ...measure(after.WeightKg, 'WeightUpdated'), type: BiometricType.WeightChange };
    biometricsOf(owner).set(row.id, row);
  }
}
