/*
 * Holds a settings row in memory, where value, updated and isSynchronized can change and be
 * observed.
 */
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import { makeObservable, observable, observableRef } from 'mobx';

/** One setting of one member. Observable. */
export class MemberSetting implements DbMemberSetting {
  readonly id: string;
  readonly memberId: number;
  value: unknown;
  updated: DbMemberSetting['updated'];
  /** The web service knows this value. */
  isSynchronized: boolean;

  constructor({ id, memberId, value, updated, isSynchronized }: DbMemberSetting) {
    this.id = id;
    this.memberId = memberId;
    this.value = value;
    this.updated = updated;
    this.isSynchronized = isSynchronized;
    // With observableRef only a replacement is noticed, so an object or array in value must be
    // replaced, not altered inside.
    makeObservable(this, { value: observableRef, updated: observableRef, isSynchronized: observable });
  }
}
