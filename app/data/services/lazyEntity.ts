import { logWarning } from '@app/core/logging/failures';
import { _isComputingDerivation, createAtom } from 'mobx';
import type { EntityKey } from '../changes/EntityChangeManager';

interface EntitySource<Entity> {
  readonly entities: { get(id: EntityKey): Entity | undefined };
  hasRead(id: EntityKey): boolean;
  get(id: EntityKey): Promise<Entity | null>;
}

/** In milliseconds. A key that could not be read is requested again after this pause, if it is still wanted. */
const RETRY_PAUSE = 10_000;

/** The keys that were requested and have not arrived. A failed key stays here for the pause. */
const pending = new WeakMap<EntitySource<unknown>, Set<EntityKey>>();
/** Runs the observers of missing entities again when a pause has ended. */
const pauseEnds = createAtom('lazyEntity');

/**
 * The answer of a getter whose value is still to be read. An observer runs again when the value arrives, but anybody
 * else would take null for "has none". In tests and under `npm run dev` that is an error.
 */
export function notReadYet(value: string): null {
  if (import.meta.env.DEV && !_isComputingDerivation()) {
    throw new Error(`${value} was read outside of a reaction, before it had loaded. Await what loads it instead.`);
  }
  return null;
}

/**
 * Returns the service's entity, or null while it loads. This is for screens: the cache is observable, so an observer
 * that read null runs again when the entity arrives. Everybody else awaits the service's `get`.
 */
export function lazyEntity<Entity>(
  service: EntitySource<Entity> | null | undefined,
  id: EntityKey | null | undefined,
): Entity | null {
  if (!service || id === null || id === undefined) return null;
  const entity = service.entities.get(id);
  if (entity) return entity;
  if (!service.hasRead(id)) notReadYet(`The entity ${id} of ${service.constructor.name}`);
  pauseEnds.reportObserved();
  const ids = pending.get(service) ?? new Set();
  pending.set(service, ids);
  if (!ids.has(id)) {
    ids.add(id);
    service.get(id).then(
      () => ids.delete(id),
      (reason: unknown) => {
        logWarning(
          `Unhandled Rejection in lazyEntity for service call to .get with id: ${id}. Reason given: ${String(reason)}.`,
        );
        setTimeout(() => {
          ids.delete(id);
          pauseEnds.reportChanged();
        }, RETRY_PAUSE);
      },
    );
  }
  return null;
}
