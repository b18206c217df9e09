/*
 * Checks in English and German that a displayed number has its thousands grouped, while one for
 * editing gets only the decimal mark of the language.
 */
import { afterEach, expect, it } from 'vitest';
import { Locale } from '../enumerations';
import { activateLanguage, loadLanguage } from './activeLanguage';
import { writeForEditing, writeNumber } from './writeNumber';

afterEach(async () => activateLanguage(await loadLanguage(Locale.English)));

it.each([
  [Locale.English, '1,072.5', '1072.5'],
  [Locale.German, '1.072,5', '1072,5'],
])('groups the thousands in %s only where the number is not edited', async (locale, shown, edited) => {
  activateLanguage(await loadLanguage(locale));
  expect([writeNumber(1072.5, 1), writeForEditing(1072.5)]).toEqual([shown, edited]);
});
