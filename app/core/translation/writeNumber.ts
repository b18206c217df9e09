import { roundDecimal } from '../tools/numbers';
import { activeLanguage } from './activeLanguage';

/** Building a number format is slow, and every card of a list needs some. */
const formats = new Map<string, Intl.NumberFormat>();

/** The number with exactly this many decimals, as the active language writes it. */
export function writeNumber(value: number, decimals = 0): string {
  const { locale } = activeLanguage();
  const key = `${locale} ${decimals}`;
  const format = formats.get(key) ?? new Intl.NumberFormat(locale, { minimumFractionDigits: decimals });
  formats.set(key, format);
  // Adding 0 turns minus zero, which would keep its sign, into zero.
  return format.format(roundDecimal(value, decimals) + 0);
}
