import { isDateTime, isDuration } from '../dates/DateTime';
import { pick } from './collections';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

/**
 * Compares lists and plain records by their contents, dates by instant, durations by length, and entities by identity.
 * Null and a missing value are the same.
 */
export function sameValues(a: unknown, b: unknown): boolean {
  if (isDateTime(a) && isDateTime(b)) return a.valueOf() === b.valueOf();
  if (isDuration(a) && isDuration(b)) return a.asMilliseconds() === b.asMilliseconds();
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => sameValues(item, b[index]));
  }
  if (isRecord(a) && isRecord(b)) return Object.keys({ ...a, ...b }).every((key) => sameValues(a[key], b[key]));
  return Object.is(a ?? null, b ?? null);
}

/** The values that differ from what they were before, in any of the given versions. */
export function changedValues<Values extends object>(values: Values, ...before: readonly Values[]): Partial<Values> {
  const names = Object.keys(values) as (keyof Values)[];
  const changed = names.filter((name) => before.some((version) => !sameValues(values[name], version[name])));
  return Object.fromEntries(changed.map((name) => [name, values[name]])) as Partial<Values>;
}

/** Completes the changes by the other values of each group that has changed, because one alone would not mean the same. */
export function withWholeGroups<Values extends object>(
  changes: Partial<Values>,
  values: Values,
  ...groups: readonly (readonly (keyof Values)[])[]
): Partial<Values> {
  const isChanged = (group: readonly (keyof Values)[]) => group.some((name) => name in changes);
  return { ...changes, ...pick(values, groups.filter(isChanged).flat()) };
}
