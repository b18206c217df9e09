/*
 * Checks that every translated list keeps the ids and order of the English answers.
 */
import { Locale } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { surveyOptionsIn } from './optionTranslations';
import { surveyOptions } from './surveyOptions';

it('has a text of its own for every answer in every language but English', () => {
  for (const locale of Object.values(Locale).filter((each) => each !== Locale.English)) {
    const rows = surveyOptionsIn(locale).all();
    expect(rows.map(({ id }) => id)).toEqual(surveyOptions.all().map(({ id }) => id));
    // 17 is the number of kinds in `ORDER`, so two answers with the same text in one language
    // fail, and the message names the locale.
    expect(new Set(rows.map(({ text }) => text)).size, locale).toBe(17);
  }
});
