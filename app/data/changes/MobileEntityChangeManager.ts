import { EntityChangeManager, type EntityKey } from './EntityChangeManager';

/**
 * Calls the listeners synchronously. They also hear of their own writes, because the event does not name its source.
 */
export class MobileEntityChangeManager extends EntityChangeManager {
  publishEntitiesSaved(
    tableName: string,
    entities: readonly object[],
    _source?: string,
    isPartialEntity = false,
  ): void {
    if (entities.length === 0) return;
    for (const listener of this.savedListeners.of(tableName)) listener({ type: 'mobile', entities, isPartialEntity });
  }

  publishEntitiesDeleted(tableName: string, ids: readonly EntityKey[], _source?: string): void {
    if (ids.length === 0) return;
    for (const listener of this.deletedListeners.of(tableName)) listener(ids);
  }
}
