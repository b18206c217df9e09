/*
 * Wraps a stored member row in an observable object and derives values from its fields. The
 * constructor replaces the row's locale with a known one before the base class receives it, then
 * registers the getters with MobX. The getters read the member's own fields; the age check also
 * reads the present time.
 */
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { type ExternalWorkoutProviderType, Locale } from '@app/core/enumerations';
import { type DbMember, memberTable } from '@app/data/tables/memberTables';
import { computed, makeObservable } from 'mobx';
import { observableRow } from '../entities/observableRow';
import { toExternalWorkoutProviderTypes } from './externalWorkoutProviders';
import { Roles } from './Roles';

const GROUP_WORKOUT_AGE = 13;

/** A rider's profile and preferences, as this device holds them. Observable. */
export class Member extends observableRow(memberTable) {
  constructor(row: DbMember) {
    super({ ...row, locale: toLocale(row.locale) });
    makeObservable(this, {
      ftpPerKgUpdated: computed,
      isAdmin: computed,
      isOfMinimumAgeForGroupWorkout: computed,
      canDoGroupWorkout: computed,
      connectedPushProviders: computed,
    });
  }

  get ftpPerKgUpdated(): DateTime | null {
    const { ftpUpdated, weightUpdated } = this;
    // With only one of the two times, that one is the answer; with neither, null.
    if (!ftpUpdated || !weightUpdated) return ftpUpdated ?? weightUpdated ?? null;
    return ftpUpdated.isAfter(weightUpdated) ? ftpUpdated : weightUpdated;
  }

  get isAdmin(): boolean {
    return this.hasRole(Roles.Admin);
  }

  /** A member is excluded only by a date of birth that they have confirmed. */
  get isOfMinimumAgeForGroupWorkout(): boolean {
    const { dobAssertion, dateOfBirth } = this;
    // On 10 March 2024 the limit falls on 10 March 2011, so a confirmed birth date of 11 March
    // 2011 excludes the rider.
    return !dobAssertion || !dateOfBirth || !dateOfBirth.isAfter(utcNow().subtract(GROUP_WORKOUT_AGE, 'years'));
  }

  get canDoGroupWorkout(): boolean {
    return this.isOfMinimumAgeForGroupWorkout;
  }

  get connectedPushProviders(): ExternalWorkoutProviderType[] {
    return toExternalWorkoutProviderTypes(this.connectedProviders);
  }

  hasRole(role: string): boolean {
    return this.roles.includes(role);
  }
}

function toLocale(locale: string | null | undefined): Locale | null {
  // Null stays null, while undefined or an unknown text becomes English.
  if (locale === null) return null;
  return Object.values(Locale).find((known) => known === locale) ?? Locale.English;
}
