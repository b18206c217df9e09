/*
 * Narrows a domain service to the rows of one member. Reads get the member's id added to their
 * filter, and setEntity lets an entity into the cache only if isVisible accepts it. With nobody
 * signed in, reads give an empty list and no record is visible.
 */
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { Filter, QueryOptions } from '@app/data/query/Filter';
import type { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import { DomainService } from '@app/data/services/DomainService';
import { emptyAtSignOut } from '../session/MemberCache';

export interface MemberOwned {
  id: EntityKey;
  memberId: number;
}

/** The service of a table whose rows belong to riders. It reads and caches only those of the rider who is signed in. */
export abstract class MemberOwnedService<Entity extends MemberOwned, Row extends MemberOwned> extends DomainService<
  Entity,
  Row
> {
  static readonly singleton = true;

  constructor(repository: AsyncRepository<Row>) {
    super(repository);
    emptyAtSignOut(this);
  }

  override async fetch(options: QueryOptions<Row> = {}): Promise<Row[]> {
    const { memberId } = this;
    // The member's id is spread last, so it wins over one in the caller's filter: member 1 asking
    // for { memberId: 2 } still reads rows of member 1.
    return memberId === null ? [] : super.fetch({ ...options, filter: { ...options.filter, memberId } as Filter<Row> });
  }

  /** Plain rows, which are not cached. */
  getAll(filter?: Filter<Row>): Promise<Row[]> {
    return this.fetch({ filter });
  }

  override async reload(filter?: Filter<Row>, reset?: boolean): Promise<void> {
    // A fetch without a member gives no rows, so the credentials must be ready before the reload
    // starts.
    await this.credentialService.init();
    await super.reload(filter, reset);
  }

  override setEntity(entity: Entity): Entity {
    // A foreign entity is handed back as it came, uncached and without an error.
    return this.canAddOrUpdateEntity(entity) ? super.setEntity(entity) : entity;
  }

  override canAddOrUpdateEntity(entity: object): boolean {
    return this.isVisible(entity);
  }

  protected override isVisible(record: object): boolean {
    // Without the null check, a record whose memberId is null would match while nobody is signed
    // in.
    return 'memberId' in record && this.memberId !== null && record.memberId === this.memberId;
  }
}
