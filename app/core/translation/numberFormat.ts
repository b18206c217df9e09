/*
 * Formats numbers per language, and writes those from 0 to below 1000 by hand. Anything else goes
 * to an Intl.NumberFormat that is created on first use. Formatters are cached by language and
 * decimals, so each combination creates that object at most once.
 */
import { Locale } from '../enumerations';
import { roundDecimal } from '../tools/numbers';

export type Decimals = Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;

/** The browser's own. */
const DECIMALS = 3;
const WITH_DECIMAL_POINT: readonly Locale[] = [
  Locale.Chinese,
  Locale.ChineseTraditional,
  Locale.English,
  Locale.Japanese,
  Locale.Korean,
  Locale.SpanishLatinAmerica,
];

/** Writes numbers as the language does. */
export class NumberFormat {
  private grouping: Intl.NumberFormat | undefined;

  constructor(
    private readonly locale: Locale,
    private readonly decimals: Decimals,
  ) {}

  /** The browser's format takes 30 ms to load, and the first screen needs none: its numbers have no thousands. */
  format(value: number): string {
    // The default maximum grows with the minimum, so asking for at least 4 decimals also allows 4.
    const { minimumFractionDigits: least = 0, maximumFractionDigits: most = Math.max(least, DECIMALS) } = this.decimals;
    const rounded = roundDecimal(value, most);
    // The limit applies to the rounded value, since 999.9996 may turn into 1000 and need a
    // separator. The negated condition also sends NaN to the browser's format.
    if (!(value >= 0 && rounded < 1000)) return this.formatGrouped(value);
    const text = String(rounded);
    const [, fraction = ''] = text.split('.');
    // Pads only when decimals are missing: with at least 2, 0.5 becomes "0.50", while 1.125 keeps
    // all three.
    const padded = fraction.length < least ? rounded.toFixed(least) : text;
    return WITH_DECIMAL_POINT.includes(this.locale) ? padded : padded.replace('.', ',');
  }

  private formatGrouped(value: number): string {
    this.grouping ??= new Intl.NumberFormat(this.locale, this.decimals);
    return this.grouping.format(value);
  }
}

const formats = new Map<string, NumberFormat>();

export function numberFormat(locale: Locale, decimals: Decimals = {}): NumberFormat {
  // Options left out enter the key as "undefined", so they share the entry of the defaults.
  const key = `${locale} ${decimals.minimumFractionDigits} ${decimals.maximumFractionDigits}`;
  const format = formats.get(key) ?? new NumberFormat(locale, decimals);
  formats.set(key, format);
  return format;
}
