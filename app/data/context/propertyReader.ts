import type { EntityRow } from '../tables/DatabaseTable';
import type { KeyFunction } from './QueryMap';

const readers = new Map<string, KeyFunction<object, unknown>>();

/** The same function for the same property, so that groupings by it are shared. */
export function propertyReader(property: string): KeyFunction<object, unknown> {
  let read = readers.get(property);
  if (!read) readers.set(property, (read = (entity) => (entity as EntityRow)[property]));
  return read;
}
