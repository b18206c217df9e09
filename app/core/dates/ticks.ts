const UNIX_EPOCH_MILLISECONDS = 62_135_596_800_000n;
const TICKS_PER_MILLISECOND = 10_000n;

/** 100-nanosecond units since 0001-01-01 UTC: too large for a JavaScript number, so always a BigInt. */
export function ticksFromMilliseconds(milliseconds: number): bigint {
  return (BigInt(Math.trunc(milliseconds)) + UNIX_EPOCH_MILLISECONDS) * TICKS_PER_MILLISECOND;
}

export function millisecondsFromTicks(ticks: bigint | number): number {
  return Number(BigInt(ticks) / TICKS_PER_MILLISECOND - UNIX_EPOCH_MILLISECONDS);
}
