import type { DomainEntity, EntityRow } from './DomainEntity';
import type { KeyFunction } from './QueryMap';

const readers = new Map<string, KeyFunction<DomainEntity, unknown>>();

/** The same function for the same property, so that groupings by it are shared. */
export function propertyReader(property: string): KeyFunction<DomainEntity, unknown> {
  let read = readers.get(property);
  if (!read) readers.set(property, (read = (entity) => (entity as unknown as EntityRow)[property]));
  return read;
}
