export type EntityKey = string | number;

/** A platform that shares entities between processes sends keys only: its listeners read the rows themselves. */
export type EntitiesSavedEvent =
  | { readonly type: 'mobile'; readonly entities: readonly object[]; readonly isPartialEntity: boolean }
  | { readonly type: 'desktop'; readonly ids: readonly EntityKey[] };

export type EntitiesSavedListener = (event: EntitiesSavedEvent) => unknown;
export type EntitiesDeletedListener = (ids: readonly EntityKey[]) => unknown;

/** Tells every in-memory cache of a table what was written to that table. */
export abstract class EntityChangeManager {
  protected readonly savedListeners = new Listeners<EntitiesSavedListener>();
  protected readonly deletedListeners = new Listeners<EntitiesDeletedListener>();

  /** Returns a function that removes the listener. */
  addEntitiesSavedListener(tableName: string, listener: EntitiesSavedListener): () => void {
    this.savedListeners.add(tableName, listener);
    return () => this.removeEntitiesSavedListener(tableName, listener);
  }

  addEntitiesDeletedListener(tableName: string, listener: EntitiesDeletedListener): () => void {
    this.deletedListeners.add(tableName, listener);
    return () => this.removeEntitiesDeletedListener(tableName, listener);
  }

  removeEntitiesSavedListener(tableName: string, listener: EntitiesSavedListener): void {
    this.savedListeners.remove(tableName, listener);
  }

  removeEntitiesDeletedListener(tableName: string, listener: EntitiesDeletedListener): void {
    this.deletedListeners.remove(tableName, listener);
  }

  abstract publishEntitiesSaved(
    tableName: string,
    entities: readonly object[],
    source?: string,
    isPartialEntity?: boolean,
  ): void;
  abstract publishEntitiesDeleted(tableName: string, ids: readonly EntityKey[], source?: string): void;
}

class Listeners<Listener> {
  private readonly byTable = new Map<string, readonly Listener[]>();

  of(tableName: string): readonly Listener[] {
    return this.byTable.get(tableName) ?? [];
  }

  // The list is replaced, not changed, because a listener may unsubscribe while an event is being delivered.

  add(tableName: string, listener: Listener): void {
    this.byTable.set(tableName, [...this.of(tableName), listener]);
  }

  remove(tableName: string, listener: Listener): void {
    const position = this.of(tableName).indexOf(listener);
    if (position >= 0) this.byTable.set(tableName, this.of(tableName).toSpliced(position, 1));
  }
}
