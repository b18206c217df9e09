/** Whole watts that fit 16 unsigned bits. A negative target would wrap to tens of thousands of watts, so it becomes 0. */
export function toTargetWatts(watts: number, round = Math.round): number {
  if (watts > 65535) throw new Error("Can't set target watts above 65535");
  return watts > 0 ? round(watts) : 0;
}

export function checkResistanceScale(scale: number): void {
  if (!(scale >= 0 && scale <= 1)) throw new Error('Resistance scale must be in the range [0, 1]');
}
