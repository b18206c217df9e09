const TOLERANCE = 1e-6;

/** Rounds as the number is written: 1.005 to two places is 1.01, and -2.5 to none is -3. */
export function roundDecimal(value: number, places: number): number {
  const shifted = Number(shiftPoint(Math.abs(value), places));
  return Math.sign(value) * Number(shiftPoint(Math.round(shifted), -places)) + 0;
}

/** Rounds a computed value. A result that arithmetic left just short of a half still goes away from zero. */
export function preciseRound(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  const nudge = value >= 0 ? 0.0001 : -0.0001;
  return Number((Math.round(value * scale + nudge) / scale).toFixed(decimals));
}

export function isFloatEqual(first: number, second: number): boolean {
  return Math.abs(first - second) < TOLERANCE;
}

export function clamp(value: number, minimum: number, maximum: number): number {
  return Math.min(Math.max(value, minimum), maximum);
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

export function sumBy<Item>(items: readonly Item[], valueOf: (item: Item) => number): number {
  return items.reduce((total, item) => total + valueOf(item), 0);
}

/** The mean of no values is 0. */
export function mean(values: readonly number[]): number {
  return sum(values) / (values.length || 1);
}

/** Moves the decimal point in the written number, where multiplying would bring in binary fractions. */
function shiftPoint(value: number, places: number): string {
  const [digits, exponent = '0'] = String(value).split('e');
  return `${digits}e${Number(exponent) + places}`;
}
