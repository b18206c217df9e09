/** From 0001-01-01 to 1970-01-01, in milliseconds. */
export const UNIX_TO_NET_TIMESTAMP = 62_135_596_800_000;
const TICKS_PER_MILLISECOND = 10_000n;

/** 100-nanosecond units since 0001-01-01 UTC: too large for a JavaScript number, so always a BigInt. */
export function ticksFromMilliseconds(milliseconds: number): bigint {
  return (BigInt(Math.trunc(milliseconds)) + BigInt(UNIX_TO_NET_TIMESTAMP)) * TICKS_PER_MILLISECOND;
}

export function millisecondsFromTicks(ticks: bigint | number): number {
  return Number(BigInt(ticks) / TICKS_PER_MILLISECOND - BigInt(UNIX_TO_NET_TIMESTAMP));
}
