/*
 * Translates between a member and the texts of the account form. valuesOf fills the form,
 * withUnits converts the weight when the unit changes, validateAccount checks the texts, and
 * toMemberChanges turns them into the columns to store. The functions change none of their
 * arguments, and weights are stored in kilograms whatever the form shows.
 */
import type { FormErrors } from '@app/components/forms/useForm';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource } from '@app/core/enumerations';
import { isInUnitedStates } from '@app/core/translation/locales';
import { tStr } from '@app/core/translation/tStr';
import { writeForEditing } from '@app/core/translation/writeNumber';
import { kgToLbs, lbsToKg, roundUnits } from '@app/core/units/conversions';
import type { DbMember } from '@app/data/tables/memberTables';
import {
  type BirthDate,
  fromBirthDate,
  toBirthDate,
  birthDateError,
  ftpError,
  weightError,
} from '@app/domain/member/biometricRules';
import { Member } from '@app/domain/member/Member';
import moment from 'moment-timezone';

export interface AccountValues {
  /** The FTP and the weight are kept as the rider types them. */
  readonly ftp: string;
  readonly weight: string;
  readonly isMetric: boolean;
  readonly dateOfBirth: BirthDate;
}

/**
 * Accepts a decimal comma: "68,5" becomes 68.5. An empty text becomes 0, and other text NaN.
 */
const toNumber = (text: string) => Number(text.replace(',', '.'));
const weightText = (kilograms: number, isMetric: boolean) =>
  kilograms > 0 ? writeForEditing(roundUnits(isMetric ? kilograms : kgToLbs(kilograms), 1)) : '';
const kilogramsOf = ({ weight, isMetric }: AccountValues) => (isMetric ? toNumber(weight) : lbsToKg(toNumber(weight)));

export function valuesOf(member: Member, deviceZone: string): AccountValues {
  // Metric needs both: a member set to metric, and a device outside the United States.
  const isMetric = member.isMetric && !isInUnitedStates(deviceZone);
  // A beginner would take what the account was made with for good advice.
  const isEntered = (updated: DateTime | null) => !updated?.isSame(member.signupDate);
  // A missing update date counts as entered, so the figure itself must also be above zero to be
  // shown.
  return {
    ftp: member.ftp && isEntered(member.ftpUpdated) ? String(member.ftp) : '',
    weight: isEntered(member.weightUpdated) ? weightText(member.weightKg ?? 0, isMetric) : '',
    isMetric,
    dateOfBirth: toBirthDate(member.dateOfBirth),
  };
}

/**
 * Pressing the current unit returns the same object and so avoids another rounding. Otherwise 68
 * kg becomes "149.9", and a weight that is empty or no number becomes empty.
 */
export function withUnits(values: AccountValues, isMetric: boolean): AccountValues {
  return isMetric === values.isMetric
    ? values
    : { ...values, isMetric, weight: weightText(kilogramsOf(values), isMetric) };
}

export function validateAccount(values: AccountValues): FormErrors<AccountValues> {
  return {
    ftp: ftpError(toNumber(values.ftp)),
    weight: weightError(toNumber(values.weight), values.isMetric),
    dateOfBirth: fromBirthDate(values.dateOfBirth)
      ? birthDateError(values.dateOfBirth)
      : tStr('Please choose your date of birth'),
  };
}

/**
 * Expects values that have passed validateAccount, since nothing is checked here. The weight is
 * not rounded: 149.9 lbs are stored as about 67.99 kg.
 */
export function toMemberChanges(values: AccountValues, deviceZone: string): Partial<DbMember> {
  const now = utcNow();
  return {
    ftp: Math.round(toNumber(values.ftp)),
    ftpUpdated: now,
    ftpSource: FitnessThresholdSource.ManualOnboarding,
    weightKg: kilogramsOf(values),
    weightUpdated: now,
    isMetric: values.isMetric,
    dateOfBirth: fromBirthDate(values.dateOfBirth),
    dobAssertion: now,
    isOnboardingComplete: true,
    // A browser that cannot tell its zone says "Etc/Unknown".
    ...(moment.tz.zone(deviceZone) && { tzdbIdentifier: deviceZone }),
  };
}
