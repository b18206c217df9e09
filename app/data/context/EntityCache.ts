import type { DateTime } from '@app/core/dates/DateTime';
import { computed, makeObservable, observable, runInAction } from 'mobx';
import type { EntityKey } from '../changes/EntityChangeManager';
import { type Grouping, type KeyFunction, QueryMap } from './QueryMap';

/** The entities that one set has handed out in a scope, one for each row, with their live groupings. */
export class EntityCache<Entity extends { readonly id: EntityKey }> {
  private readonly entities = observable.map<EntityKey, Entity>({}, { deep: false });
  private readonly groupings = new Map<KeyFunction<Entity, any>, QueryMap<Entity, any>>();
  /** Counts how often the cache was emptied, so that the results of earlier queries can be kept out of it. */
  generation = 0;

  constructor() {
    makeObservable(this, { sortedByUpdated: computed });
  }

  get all(): Entity[] {
    return [...this.entities.values()];
  }

  /** Entities without an `updated` time come first. */
  get sortedByUpdated(): Entity[] {
    return this.all
      .map((entity) => ({ entity, at: Number((entity as { updated?: DateTime }).updated) }))
      .sort((one, other) => one.at - other.at)
      .map(({ entity }) => entity);
  }

  get(id: EntityKey): Entity | undefined {
    return this.entities.get(id);
  }

  getAll<Key>(keyOf: KeyFunction<Entity, Key>, key: Key): readonly Entity[] {
    const grouping = this.groupings.get(keyOf);
    return grouping ? (grouping.map.get(key) ?? []) : this.all.filter((entity) => keyOf(entity) === key);
  }

  /** Adds the entity, or regroups it if its values have changed. */
  put(entity: Entity): void {
    if (this.entities.get(entity.id) !== entity) this.entities.set(entity.id, entity);
    for (const grouping of this.groupings.values()) grouping.file(entity);
  }

  remove(id: EntityKey): void {
    const entity = this.entities.get(id);
    if (!entity) return;
    this.entities.delete(id);
    for (const grouping of this.groupings.values()) grouping.remove(entity);
  }

  /** Groupings are memoised by key function. A later call with the same function keeps the first call's filter. */
  groupBy<Key>(keyOf: KeyFunction<Entity, Key>, filter?: (entity: Entity) => boolean): Grouping<Entity, Key> {
    let grouping = this.groupings.get(keyOf);
    if (!grouping) {
      const made = new QueryMap(keyOf, filter);
      runInAction(() => this.entities.forEach((entity) => made.file(entity)));
      this.groupings.set(keyOf, (grouping = made));
    }
    return grouping.map;
  }

  clear(): void {
    this.generation++;
    runInAction(() => {
      this.entities.clear();
      for (const grouping of this.groupings.values()) grouping.clear();
    });
  }

  dispose(): void {
    this.clear();
    this.groupings.clear();
  }
}
