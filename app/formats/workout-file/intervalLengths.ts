interface Range {
  readonly from: number;
  readonly to: number;
}

/** Lengths of interval by which riders look for workouts, in seconds. */
export const intervalFilterOptions: ReadonlyMap<'burst' | 'short' | 'medium' | 'long', Range> = new Map([
  ['burst', { from: 0, to: 30 }],
  ['short', { from: 30, to: 300 }],
  ['medium', { from: 300, to: 600 }],
  ['long', { from: 600, to: Infinity }],
]);

export function isWithinInterval(duration: number, { from, to }: Range): boolean {
  return from <= duration && duration <= to;
}

/** Each interval counts for one length: the first that fits it and has no interval yet. */
export function getFilterIntervalData(intervals: readonly { readonly start: number; readonly end: number }[]) {
  const found = new Set<string>();
  for (const { start, end } of intervals) {
    const options = [...intervalFilterOptions];
    const first = options.find(([name, range]) => !found.has(name) && isWithinInterval(end - start, range));
    if (first) found.add(first[0]);
  }
  return {
    hasBurstInterval: found.has('burst'),
    hasShortInterval: found.has('short'),
    hasMediumInterval: found.has('medium'),
    hasLongInterval: found.has('long'),
  };
}
