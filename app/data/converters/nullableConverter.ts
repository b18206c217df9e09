/*
 * Wraps a converter so that null and undefined become null in both directions and never reach the
 * wrapped functions.
 */
import type { ColumnConverter } from '../tables/DatabaseTable';

export function nullableConverter<Value>(converter: ColumnConverter<Value>): ColumnConverter<Value | null> {
  return {
    to: (stored) => (stored === null || stored === undefined ? null : converter.to(stored)),
    from: (value) => (value === null || value === undefined ? null : converter.from(value)),
  };
}
