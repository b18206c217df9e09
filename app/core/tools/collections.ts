/** Of items that share a key, the last one stays. */
export function mapify<T, K>(items: Iterable<T>, key: (item: T) => K): Map<K, T> {
  return mapifyValue(items, key, (item) => item);
}

/**
 * A repeated key keeps the place of its first item but takes the value of the last.
 */
export function mapifyValue<T, K, V>(items: Iterable<T>, key: (item: T) => K, value: (item: T) => V): Map<K, V> {
  const map = new Map<K, V>();
  for (const item of items) map.set(key(item), value(item));
  return map;
}

/**
 * Groups come in the order of their first items. The key function runs twice for the first item of
 * a group, so it must give the same key both times.
 */
export function groupify<T, K>(items: Iterable<T>, key: (item: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>();
  for (const item of items) {
    const group = groups.get(key(item));
    if (group) group.push(item);
    else groups.set(key(item), [item]);
  }
  return groups;
}

/**
 * Keys become property names: numbers turn into text, and integer-like keys are listed first, in
 * ascending order.
 */
export function groupBy<T, K extends PropertyKey>(items: Iterable<T>, key: (item: T) => K): Record<K, T[]> {
  return Object.fromEntries(groupify(items, key)) as Record<K, T[]>;
}

export function setify<T, K>(items: Iterable<T>, key: (item: T) => K): Set<K> {
  return new Set(Array.from(items, key));
}

/**
 * Removes one level of nesting; deeper arrays stay.
 */
export function flatten<T>(lists: readonly (readonly T[])[]): T[] {
  return lists.flat() as T[];
}

export function last<T>(items: readonly T[]): T | undefined {
  return items.at(-1);
}

/** The node itself, then each child with everything below it. */
export function* traverse<T>(node: T, childrenOf: (node: T) => Iterable<T>): Generator<T> {
  yield node;
  for (const child of childrenOf(node)) yield* traverse(child, childrenOf);
}

/**
 * The page size must be above zero, or the loop would not advance. Five items in pages of 2 give
 * 2, 2 and 1; an empty list gives no page.
 */
export function* paginate<T>(items: readonly T[], pageSize: number): Generator<T[]> {
  for (let start = 0; start < items.length; start += pageSize) yield items.slice(start, start + pageSize);
}

/** The named fields of the record, without those that it lacks. */
export function pick<Row extends object, Key extends keyof Row>(row: Row, keys: readonly Key[]): Pick<Row, Key> {
  return Object.fromEntries(keys.filter((key) => key in row).map((key) => [key, row[key]])) as Pick<Row, Key>;
}
