import { roundDecimal } from '../tools/numbers';
import { activeLanguage } from './activeLanguage';
import { numberFormat } from './numberFormat';

/** The number as a field shows it for editing: with the active language's decimal mark, and no other. */
export function writeForEditing(value: number | string): string {
  const [, decimalMark = '.'] = numberFormat(activeLanguage().locale).format(0.5);
  return String(value).replace('.', decimalMark);
}

/** The number with exactly this many decimals, as the active language writes it. */
export function writeNumber(value: number, decimals = 0): string {
  const format = numberFormat(activeLanguage().locale, { minimumFractionDigits: decimals });
  // Adding 0 turns minus zero, which would keep its sign, into zero.
  return format.format(roundDecimal(value, decimals) + 0);
}
