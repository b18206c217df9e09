/*
 * Checks how a language and time zone become a date library name, and how language codes lead back
 * to a language.
 */
import { describe, expect, it } from 'vitest';
import { Locale } from '../enumerations';
import { findMatchingLanguage, toMomentLocale } from './locales';

describe('toMomentLocale', () => {
  // The time zone matters for English alone, and a missing one counts as American. Brazilian
  // Portuguese loses its region here, although the MomentLocale table keeps it.
  it.each([
    [Locale.English, 'Europe/London', 'en-gb'],
    [Locale.English, 'America/Denver', 'en'],
    [Locale.English, 'America/Indianapolis', 'en'],
    [Locale.English, 'America/Louisville', 'en'],
    [Locale.English, undefined, 'en'],
    [Locale.French, 'Europe/Paris', 'fr'],
    [Locale.ChineseTraditional, 'Asia/Taipei', 'zh-tw'],
    [Locale.PortugueseBr, 'America/Sao_Paulo', 'pt'],
    [Locale.SpanishLatinAmerica, undefined, 'es'],
  ])('%s in %s: %s', (locale, timeZone, expected) => expect(toMomentLocale(locale, timeZone)).toBe(expected));
});

describe('findMatchingLanguage', () => {
  // Unknown codes are skipped. Both forms of Spanish are named "es", so the one listed first wins;
  // "zh" matches neither "zh-cn" nor "zh-tw".
  it.each([
    [['fr', 'de'], Locale.French],
    [['xx', 'es'], Locale.SpanishLatinAmerica],
    [['pt'], Locale.PortuguesePt],
    [['zh'], undefined],
    [[], undefined],
  ])('%j: %s', (codes, expected) => expect(findMatchingLanguage(codes)).toBe(expected));
});
