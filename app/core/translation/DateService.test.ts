/*
 * Checks the choices of the date picker with German on screen.
 */
import moment from 'moment';
import { expect, test } from 'vitest';
import { Locale } from '../enumerations';
import { showLanguage } from './activeLanguage';
import { DateService } from './DateService';

test('lists months, days and years in the language on screen', async () => {
  // The language switches only once its files are loaded, so the month names below depend on this
  // await.
  await showLanguage(Locale.German);
  const dates = new DateService();
  expect([dates.getMonths()[2], dates.getMonths(true)[0]]).toEqual(['März', 'Jan.']);
  expect([dates.getDays('Februar', 2024).length, dates.getDays('Februar', 2023).length]).toEqual([29, 28]);
  // Year 0 falls back to the current year; March has 31 days in any year, so the result does not
  // depend on today.
  expect(dates.getDays('März', 0).at(-1)).toBe(31);
  expect(dates.getDays('')).toEqual([]);
  expect([dates.getYears().length, dates.getYears().at(-1)]).toEqual([101, moment().year()]);
});
