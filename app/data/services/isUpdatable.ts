/*
 * Narrows an object by its `updated`, which may be inherited.
 */
import { type DateTime, isDateTime } from '@app/core/dates/DateTime';

export function isUpdatable(value: object): value is { updated: DateTime } {
  return 'updated' in value && isDateTime(value.updated);
}
