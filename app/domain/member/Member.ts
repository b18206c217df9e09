import { Locale } from '@app/core/enumerations';
import { type DbMember, memberTable } from '@app/data/tables/memberTables';
import { computed, makeObservable } from 'mobx';
import { observableRow } from '../entities/observableRow';
import { Roles } from './Roles';

/** A rider's profile and preferences, as this device holds them. Observable. */
export class Member extends observableRow(memberTable) {
  constructor(row: DbMember) {
    super({ ...row, locale: toLocale(row.locale) });
    makeObservable(this, {
      isAdmin: computed,
    });
  }

  get isAdmin(): boolean {
    return this.hasRole(Roles.Admin);
  }

  hasRole(role: string): boolean {
    return this.roles.includes(role);
  }
}

function toLocale(locale: string | null | undefined): Locale | null {
  if (locale === null) return null;
  return Object.values(Locale).find((known) => known === locale) ?? Locale.English;
}
