import { BiometricType, FitnessThresholdSource as Source } from '@app/core/enumerations';
import type { MemberModel } from '../accounts/MemberModel';
import type { Owner } from '../store/Store';
import { nextId } from '../synchronisation/rows';
import { arrivalsOf } from './arrivals';
import { isFtpGuess } from './ftpGuess';
import { biometricsOf, entriesOf, type Measurement, TESTS, thresholdsOf } from './measurements';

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
    if (endsGuess || entriesOf(owner).at(-1)?.value !== row.value) {
      thresholdsOf(owner).set(row.id, row);
      arrivalsOf(owner).set(row.id, new Date().toISOString());
    }
  }
  if (after.WeightKg > 0 && after.WeightKg !== before?.WeightKg) {
    const row = { ...measure(after.WeightKg, 'WeightUpdated'), type: BiometricType.WeightChange };
    biometricsOf(owner).set(row.id, row);
  }
}
