/*
 * Holds the profile values while the rider edits them, together with the rules that they must
 * meet. The load method fills the fields from the stored member and can run again at any time, as
 * it leaves unsaved edits alone. The date of birth is kept as three separate parts, which are
 * joined into one date for its rule and for saving.
 */
import { BaseForm, type FormRules } from '@app/components/forms/BaseForm';
import { between, minLength, type Rule, when } from '@app/components/forms/rules';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { GenderId } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { type BirthDate, toBirthDate, fromBirthDate } from '@app/domain/member/biometricRules';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import type { Member } from '@app/domain/member/Member';
import { makeObservable, observable } from 'mobx';

/** A member need not have a date of birth. */
function DateOfBirthValidator(message: string): Rule<unknown, DateTime | null> {
  // No date passes. A date that is given must exist in the calendar and lie in the past.
  return { name: 'dateOfBirth', message, holds: (date) => !date || (date.isValid() && date.isBefore(utcNow())) };
}

/** The editable copy of the member's profile. Observable. */
export class AccountForm extends BaseForm {
  ftp = 0;
  /** In the member's unit. */
  weight = 0;
  firstName = '';
  lastName = '';
  genderId: GenderId | null = null;
  genderCustomText: string | null = null;
  /**
   * Separate parts let the form hold a half-picked date, such as a year and a month without a day.
   */
  birthYear: number | null = null;
  birthMonth: number | null = null;
  birthDay: number | null = null;
  isMetric = true;
  isPrivate = true;
  tzdbIdentifier = 'UTC';
  /** Shows the button to the cycle tracking settings. It is not stored. */
  isMCT = false;

  constructor() {
    super();
    makeObservable(this, {
      ftp: observable,
      weight: observable,
      firstName: observable,
      lastName: observable,
      genderId: observable,
      genderCustomText: observable,
      birthYear: observable,
      birthMonth: observable,
      birthDay: observable,
      isMetric: observable,
      isPrivate: observable,
      tzdbIdentifier: observable,
      isMCT: observable,
    });
  }

  /**
   * The range of the weight applies to the number as typed, so its upper end is 1000 kg for one
   * member and 1000 lbs for another. The text for the gender is required only while the custom
   * gender is selected. The dateOfBirth key belongs to the getter below, not to a field.
   */
  protected get rules(): FormRules<AccountForm> {
    return {
      ftp: [between(1, 1000, tStr('FTP must be between 1 - 1000'))],
      weight: [between(1, 1000, tStr('Weight must be between 1 - 1000'))],
      firstName: [minLength(1, tStr('Must enter a First Name'))],
      lastName: [minLength(1, tStr('Must enter a Last Name'))],
      genderCustomText: [
        when(
          (form: AccountForm) => form.genderId === GenderId.Custom,
          minLength(1, tStr('Gender Identity is required for your current Gender selection')),
        ),
      ],
      dateOfBirth: [DateOfBirthValidator(tStr('Date of Birth must be a valid date'))],
    };
  }

  get birthDate(): BirthDate {
    return { year: this.birthYear, month: this.birthMonth, day: this.birthDay };
  }

  /** Null until all three parts are picked. */
  get dateOfBirth(): DateTime | null {
    return fromBirthDate(this.birthDate);
  }

  /** Fields that the rider has edited and not saved yet keep their values. */
  load(member: Member, genderCustomText: string | null): void {
    // The view model calls this method from an autorun, so an observable that is read here makes
    // the form load again when it changes. That is how the weight appears in the other unit after
    // the units are switched.
    const { year, month, day } = toBirthDate(member.dateOfBirth);
    this.initializeValue('ftp', member.ftp);
    this.initializeValue('weight', fitnessMetricsOf(member).weight);
    this.initializeValue('firstName', member.firstName ?? '');
    this.initializeValue('lastName', member.lastName ?? '');
    this.initializeValue('genderId', member.genderId);
    // Comes from a member setting and not from the member, hence the separate parameter.
    this.initializeValue('genderCustomText', genderCustomText);
    this.initializeValue('birthYear', year);
    this.initializeValue('birthMonth', month);
    this.initializeValue('birthDay', day);
    this.initializeValue('isMetric', member.isMetric);
    this.initializeValue('isPrivate', member.isPrivate);
    this.initializeValue('tzdbIdentifier', member.tzdbIdentifier ?? '');
  }
}
