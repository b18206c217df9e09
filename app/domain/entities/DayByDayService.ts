import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { observable, runInAction } from 'mobx';
import { type MemberOwned, MemberOwnedService } from './MemberOwnedService';

/** A member-owned service that also lists its cached entities under the calendar days ("2024-06-07") they fall on. */
export abstract class DayByDayService<Entity extends MemberOwned, Row extends MemberOwned> extends MemberOwnedService<
  Entity,
  Row
> {
  private readonly lists = observable.map<string, readonly Entity[]>({}, { deep: false });
  /** Where each entity is listed, since its values may name other days by now. */
  private readonly listedUnder = new Map<Entity, readonly string[]>();

  protected abstract dayIdsOf(entity: Entity): readonly string[];

  protected get dayMap(): ReadonlyMap<string, readonly Entity[]> {
    return this.lists;
  }

  override setEntity(entity: Entity): Entity {
    return runInAction(() => {
      const cached = super.setEntity(entity);
      this.relist(cached);
      return cached;
    });
  }

  override updateFromSync(target: Entity, source: object): void {
    runInAction(() => {
      super.updateFromSync(target, source);
      this.relist(target);
    });
  }

  override unsetEntity(id: EntityKey): Entity | null {
    return runInAction(() => {
      const removed = super.unsetEntity(id);
      if (removed) this.relist(removed);
      return removed;
    });
  }

  override unloadService(): void {
    runInAction(() => {
      super.unloadService();
      this.lists.clear();
      this.listedUnder.clear();
    });
  }

  protected entitiesOn(dayId: string): readonly Entity[] {
    return this.lists.get(dayId) ?? [];
  }

  /** Moves the entity to the days that it names now, or off all days if it is not cached. Call it inside an action. */
  protected relist(entity: Entity): void {
    const isCached = this.entities.get(entity.id) === entity;
    const before = new Set(this.listedUnder.get(entity));
    const now = isCached ? this.dayIdsOf(entity) : [];
    for (const day of now) {
      if (!before.delete(day)) this.lists.set(day, [...this.entitiesOn(day), entity]);
    }
    for (const day of before) {
      this.lists.set(
        day,
        this.entitiesOn(day).filter((listed) => listed !== entity),
      );
    }
    if (isCached) this.listedUnder.set(entity, now);
    else this.listedUnder.delete(entity);
  }
}
