import { groupify } from '@app/core/tools/collections';
import { fieldOf } from '../query/Condition';
import type { DatabaseTable, EntityRow } from '../tables/DatabaseTable';
import type { DbSet } from './DbSet';
import type { DomainEntity } from './DomainEntity';
import { propertyReader } from './propertyReader';

/** How an entity reaches related rows: those whose `pk` property equals the entity's `fk`; each is `id` if not given. */
export interface Navigation {
  readonly table: DatabaseTable<any>;
  /** How a query joins the related table. Without it, the navigation gives a list. */
  readonly type?: 'LEFT' | 'INNER';
  readonly fk?: string;
  readonly pk?: string;
}

export type NavigationConfig = Readonly<Record<string, Navigation>>;
type Path = readonly string[];

/** Finds and loads the related rows of one set's entities. */
export class Navigations {
  /** The names of the navigations whose related rows stay loaded while the scope is open. */
  private readonly followed = new Set<string>();

  constructor(private readonly set: DbSet<any>) {}

  /** What an entity's navigation shows in a scope: the related rows that the scope has loaded. */
  relatedTo(entity: DomainEntity, name: string): unknown {
    const { type, pk, key, target } = this.at(name);
    const value = key(entity);
    if (!this.set.context.keepsEntities || value === null) return null;
    if (pk === 'id') return target.getFromCache(value) ?? null;
    const found = target.getAllFromCache(propertyReader(pk), value);
    return type ? (found[0] ?? null) : found;
  }

  /** Keeps the rows along a path of navigations loaded from now on. */
  follow([name, ...rest]: Path): void {
    if (!name) return;
    const { target, pk } = this.at(name);
    target.subscribeToSyncMessages();
    target.navigations.follow(rest);
    if (!this.set.context.keepsEntities) return;
    if (pk !== 'id') target.addQueryMap(propertyReader(pk));
    this.followed.add(name);
  }

  /** Loads the related rows that the entities refer to along followed navigations and that are not cached yet. */
  async loadMissing(entities: readonly DomainEntity[]): Promise<void> {
    const loads = Array.from(this.followed, (name) => {
      const { target, pk, key } = this.at(name);
      return target.loadPointedAt(pk, entities.map(key));
    });
    await Promise.all(loads);
  }

  /** To-many navigations are read by a query of their own, because a join would repeat the parent rows. */
  async loadLists(entities: readonly DomainEntity[], [name, ...rest]: Path): Promise<void> {
    if (!name) return;
    const { type, target, pk, key } = this.at(name);
    if (type) {
      if (rest.length === 0) return;
      const joined = entities.map(propertyReader(name)).filter((entity) => !!entity);
      return target.navigations.loadLists(joined as DomainEntity[], rest);
    }
    const keys = entities.map(key);
    if (this.set.context.keepsEntities) return target.loadPointedAt(pk, keys);
    const related = await target.where(fieldOf(pk).isIn(keys)).toArrayAsync();
    const lists = groupify(related, propertyReader(pk));
    entities.forEach((entity, index) => Object.assign(entity, { [name]: lists.get(keys[index]) ?? [] }));
  }

  dispose(): void {
    this.followed.clear();
  }

  private at(name: string) {
    const navigation = this.set.navigationConfig[name];
    if (!navigation) throw new Error(`${this.set.table.tableName} has no navigation "${name}"`);
    const { table, type, fk = 'id', pk = 'id' } = navigation;
    const target = this.set.context.set(table);
    if (!target) throw new Error(`unable to find dbset for nav property: '${name}' table: '${table.tableName}'`);
    const key = (entity: DomainEntity): any => (entity as unknown as EntityRow)[fk] ?? null;
    return { type, pk, key, target };
  }
}
