/*
 * Compares the formatter with Intl.NumberFormat for every language, so that its shortcut for small
 * numbers cannot drift from the browser's output.
 */
import { expect, it } from 'vitest';
import { Locale } from '../enumerations';
import { numberFormat } from './numberFormat';

/**
 * The values surround the limits of the shortcut: 999.9996 becomes 1000 at three decimals, and
 * negative numbers and NaN must bypass it.
 */
const VALUES = [0, 0.5, 1.005, 2.675, 3.6, 72, 245, 999.4, 999.9996, 1000, 12_345.678, -0.4, -12.5, NaN, Infinity];
const DECIMALS = [
  {},
  { maximumFractionDigits: 0 },
  { maximumFractionDigits: 1 },
  { minimumFractionDigits: 1, maximumFractionDigits: 2 },
  { minimumFractionDigits: 2 },
];

it.each(Object.values(Locale))('writes the numbers of %s as the browser does', (locale) => {
  for (const decimals of DECIMALS) {
    const browser = new Intl.NumberFormat(locale, decimals);
    expect(VALUES.map((value) => numberFormat(locale, decimals).format(value))).toEqual(VALUES.map(browser.format));
  }
});
