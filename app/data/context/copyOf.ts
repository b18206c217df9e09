import { isDateTime, isDuration } from '@app/core/dates/DateTime';

/** Dates and durations change in place: whoever takes one, and whoever gives one, keeps its own. */
export function copyOf<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value;
  return isDateTime(value) || isDuration(value) ? (value.clone() as Value) : value;
}
