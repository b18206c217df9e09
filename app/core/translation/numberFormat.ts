export type Decimals = Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;

/** Building a number format is slow, and every card of a list needs some. */
const formats = new Map<string, Intl.NumberFormat>();

export function numberFormat(locale: string, decimals: Decimals = {}): Intl.NumberFormat {
  const key = `${locale} ${decimals.minimumFractionDigits} ${decimals.maximumFractionDigits}`;
  const format = formats.get(key) ?? new Intl.NumberFormat(locale, decimals);
  formats.set(key, format);
  return format;
}
