import { observable } from 'mobx';

export type KeyFunction<Entity, Key> = (entity: Entity) => Key;
export type Grouping<Entity, Key> = ReadonlyMap<Key, readonly Entity[]>;

/** Entities grouped by a key. The groups stay correct as the entities change. */
export class QueryMap<Entity, Key> {
  readonly map = observable.map<Key, Entity[]>({}, { deep: false });
  /** The key under which each entity was filed, since its values may yield another key by now. */
  private readonly filed = new Map<Entity, Key>();

  constructor(
    private readonly keyOf: KeyFunction<Entity, Key>,
    private readonly filter?: (entity: Entity) => boolean,
  ) {}

  file(entity: Entity): void {
    if (this.filter && !this.filter(entity)) return this.remove(entity);
    const key = this.keyOf(entity);
    if (this.filed.has(entity) && this.filed.get(entity) === key) return;
    this.remove(entity);
    this.filed.set(entity, key);
    const group = this.map.get(key);
    if (group) group.push(entity);
    else this.map.set(key, observable.array([entity], { deep: false }));
  }

  remove(entity: Entity): void {
    if (!this.filed.has(entity)) return;
    const key = this.filed.get(entity)!;
    this.filed.delete(entity);
    const group = this.map.get(key)!;
    group.splice(group.indexOf(entity), 1);
    if (group.length === 0) this.map.delete(key);
  }

  clear(): void {
    this.filed.clear();
    this.map.clear();
  }
}
