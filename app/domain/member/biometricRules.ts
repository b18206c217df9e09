import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { MINIMUM_AGE, WEIGHT_RANGE_KG } from '@app/core/training/ftpDetection';
import { tStr } from '@app/core/translation/tStr';
import moment from 'moment';

// What FTP detection needs of a member's figures. Each rule gives its message, or nothing when the value passes.

const WEIGHT_RANGE_LBS = { min: 50, max: 500 };

export function ftpError(ftp: number): string | undefined {
  return ftp >= 1 && ftp <= 1000 ? undefined : tStr('FTP must be between 1 - 1000');
}

/** The weight is in kilograms or in pounds, as the member enters it. */
export function weightError(weight: number, isMetric: boolean): string | undefined {
  const { min, max } = isMetric ? WEIGHT_RANGE_KG : WEIGHT_RANGE_LBS;
  if (weight >= min && weight <= max) return undefined;
  const unitsLabel = isMetric ? tStr('kg') : tStr('lbs');
  return tStr({ id: 'Weight must be between {min} and {max} {unitsLabel}', values: { min, max, unitsLabel } });
}

/** A part is null until it is picked. January is month 0. */
export type BirthDate = Readonly<Record<'year' | 'month' | 'day', number | null>>;

export function toBirthDate(dateOfBirth: DateTime | null): BirthDate {
  const born = dateOfBirth?.clone().utc();
  return { year: born?.year() ?? null, month: born?.month() ?? null, day: born?.date() ?? null };
}

export function fromBirthDate({ year, month, day }: BirthDate): DateTime | null {
  return year === null || month === null || day === null ? null : moment.utc({ year, month, day });
}

/** A date that is not fully picked yet is no error. */
export function birthDateError(birthDate: BirthDate): string | undefined {
  const born = fromBirthDate(birthDate);
  if (born && !born.isValid()) return tStr('This month has no such day');
  const isTooYoung = born?.isAfter(utcNow().subtract(MINIMUM_AGE, 'years'));
  return isTooYoung ? tStr('You must be at least 13 years old to use Kestrel') : undefined;
}
