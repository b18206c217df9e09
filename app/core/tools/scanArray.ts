export interface ScanOptions {
  readonly start?: number;
  readonly end?: number;
  /** Only this share of the range is looked at, from its start. */
  readonly ratio?: number;
  readonly dir?: 'fwd' | 'rev';
}

type Test<Item> = (predicate: (item: Item) => unknown, options?: ScanOptions) => boolean;

/** The first position that is looked at, and the one after the last. */
function rangeIn(length: number, { start = 0, end = length, ratio = 0 }: ScanOptions): [first: number, after: number] {
  const first = Math.max(0, Math.floor(start));
  const after = Math.min(length, Math.floor(end));
  const share = Math.min(1, ratio);
  return [first, share > 0 ? first + Math.round((after - first) * share) : after];
}

/** Tells whether an item in the range passes, and stops at the first that does. */
export function scanArray<Item>(items: readonly Item[]): Test<Item> {
  return (predicate, options = {}) => {
    const range = items.slice(...rangeIn(items.length, options));
    return options.dir === 'rev' ? range.findLastIndex(predicate) >= 0 : range.some((item) => predicate(item));
  };
}

/** Like `scanArray`, but tests items drawn at random from the range: as many draws as it has items. */
export function sampleArray<Item>(items: readonly Item[]): Test<Item> {
  return (predicate, options = {}) => {
    const range = items.slice(...rangeIn(items.length, options));
    return range.some(() => predicate(range[Math.floor(Math.random() * range.length)]!));
  };
}
