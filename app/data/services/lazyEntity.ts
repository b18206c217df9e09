import { logWarning } from '@app/core/logging/failures';
import type { EntityKey } from '../changes/EntityChangeManager';

interface EntitySource<Entity> {
  readonly entities: { get(id: EntityKey): Entity | undefined };
  get(id: EntityKey): Promise<Entity | null>;
}

/**
 * The keys that were requested and have not arrived. A failed key stays here, so that renders do not request it again
 * and again.
 */
const pending = new WeakMap<EntitySource<unknown>, Set<EntityKey>>();

/**
 * Returns the service's entity, or null while it loads. The cache is observable, so an observer that read null runs
 * again when the entity arrives.
 */
export function lazyEntity<Entity>(
  service: EntitySource<Entity> | null | undefined,
  id: EntityKey | null | undefined,
): Entity | null {
  if (!service || id === null || id === undefined) return null;
  const entity = service.entities.get(id);
  if (entity) return entity;
  const ids = pending.get(service) ?? new Set();
  pending.set(service, ids);
  if (!ids.has(id)) {
    ids.add(id);
    service.get(id).then(
      () => ids.delete(id),
      (reason: unknown) =>
        logWarning(
          `Unhandled Rejection in lazyEntity for service call to .get with id: ${id}. Reason given: ${String(reason)}.`,
        ),
    );
  }
  return null;
}
