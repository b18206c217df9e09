/*
 * Runs message ids through `tStr` and `renderMessage` and calls the plural rules of several
 * catalogues directly. `tStr` reads one shared active language, so a test switches it by loading a
 * language and then activating it, and a hook puts English back after each test. The
 * `renderMessage` tests pass in a language of their own and leave the active one alone.
 */
import { autorun } from 'mobx';
import moment from 'moment';
import { afterEach, describe, expect, it } from 'vitest';
import { compileMessage } from '../../../scripts/i18n/compileMessage';
import { Locale } from '../enumerations';
import { activateLanguage, activeLanguage, loadLanguage } from './activeLanguage';
import { languageCatalogs } from './languageCatalogs';
import { renderMessage } from './renderMessage';
import { tStr } from './tStr';

/**
 * The id is itself the English ICU text, so one string serves both as the key in a catalogue and
 * as the expected English wording.
 */
const SECONDS = '{powerSmoothingPeriod, plural, one {# Second} other {# Seconds}}';
const seconds = (powerSmoothingPeriod: number) => tStr({ id: SECONDS, values: { powerSmoothingPeriod } });
const use = async (locale: Locale) => activateLanguage(await loadLanguage(locale));

// The promise is returned so that the next test waits until English is active again.
afterEach(() => use(Locale.English));

describe('tStr', () => {
  // "constructor" guards the lookup: a catalogue read as a plain object would find the inherited
  // function there instead of falling back to the text.
  it.each([
    ['a text of no catalogue', 'Ride 3 of 7, don’t stop', 'Ride 3 of 7, don’t stop'],
    ['the name of an inherited member', 'constructor', 'constructor'],
    ['one of two meanings of a word', 'Schedule (noun)', 'Schedule'],
    ['one second', { id: SECONDS, values: { powerSmoothingPeriod: 1 } }, '1 Second'],
    ['three seconds', { id: SECONDS, values: { powerSmoothingPeriod: 3 } }, '3 Seconds'],
    ['a fraction of a per cent', { id: '{0,number}%', values: { 0: 12.5 } }, '12.5%'],
    ['a grouped number', { id: '{0,number}%', values: { 0: 1234 } }, '1,234%'],
    ['a value', { id: 'Search {0} Workouts', values: { 0: 12 } }, 'Search 12 Workouts'],
  ])('gives %s in English', (_case, message, text) => expect(tStr(message)).toBe(text));

  // Zero takes a different plural form by language: French counts it as singular, Spanish as
  // plural, and Russian uses its "many" form. The no-break spaces are written as escapes because
  // they look like ordinary blanks.
  it.each([
    [Locale.Spanish, 'Cancelar', '5\u00a0%', '0 segundos'],
    [Locale.French, 'Annuler', '5\u00a0%', '0\u00a0seconde'],
    [Locale.Russian, 'Отмена', '5%', '0\u00a0секунд'],
    [Locale.Japanese, 'キャンセル', '5%', '0 秒'],
  ])('speaks %s', async (locale, cancel, percentage, noSeconds) => {
    await use(locale);
    expect([tStr('Cancel'), tStr({ id: '{0,number}%', values: { 0: 5 } }), seconds(0)]).toEqual([
      cancel,
      percentage,
      noSeconds,
    ]);
    // Ids are case-sensitive, so this one is not found and comes back unchanged, although "Cancel"
    // has a translation.
    expect(tStr('cancel')).toBe('cancel');
  });

  it('tells observers of a new language once, with its texts, numbers and dates in place', async () => {
    const seen: string[] = [];
    const stop = autorun(() => seen.push(`${tStr('Calendar')} ${moment('2024-05-01').format('MMMM')}`));
    const language = await loadLanguage(Locale.German);
    // Loading alone must not move moment's global locale; that happens on activation.
    expect(moment('2024-05-01').format('MMMM')).toBe('May');
    activateLanguage(language);
    // The first entry comes from `autorun` running at once, the second from the activation. A
    // third, or a mixed "Kalender May", would mean that observers ran before everything was
    // switched.
    expect(seen).toEqual(['Calendar May', 'Kalender Mai']);
    stop();
  });
});

describe('renderMessage', async () => {
  const styled = compileMessage('{0,number,number0}');
  const messages = { level: styled, 'Got It!': 'Verstanden', 'Got it!': 'Alles klar' };
  // Only the messages are replaced; the plural rules and other data of the real catalogue stay.
  const german = { locale: Locale.German, catalog: { ...(await languageCatalogs[Locale.German]()), messages } };
  const oneDigit = { number0: { minimumFractionDigits: 1, maximumFractionDigits: 1 } };

  it('writes a number in the named style of its caller', () => {
    expect(renderMessage(german, 'level', { 0: 3 }, oneDigit)).toEqual(['3,0']);
  });

  it('tells ids apart by case, and fills in a text that the language lacks', () => {
    expect([renderMessage(german, 'Got It!'), renderMessage(german, 'Got it!')]).toEqual([
      ['Verstanden'],
      ['Alles klar'],
    ]);
    expect(renderMessage(german, 'Search {0} Workouts', { 0: 4 }).join('')).toBe('Search 4 Workouts');
  });
});

// The callback is async because the catalogues must be loaded before `it.each` can build its
// cases.
describe('plural rules', async () => {
  it.each([
    [
      'English',
      activeLanguage().catalog,
      { one: [1], other: [0, 2, 1.5] },
      { one: [1, 21, 101], two: [2, 22], few: [3, 23], other: [4, 11, 12, 13, 111, 112, 113] },
    ],
    ['Spanish', await languageCatalogs[Locale.Spanish](), { one: [1], other: [0, 2, 1.5, -1] }, { other: [1, 2, 3] }],
    [
      'French',
      await languageCatalogs[Locale.French](),
      { one: [0, 1, 1.5], other: [2, 30, -1] },
      { one: [1], other: [0, 2] },
    ],
    ['German', await languageCatalogs[Locale.German](), { one: [1, '1'], other: [0, '1.0', 1.5, -1] }, { other: [1] }],
    [
      'Russian',
      await languageCatalogs[Locale.Russian](),
      { one: [1, 21, 101], few: [2, 3, 4, 22], many: [0, 5, 11, 12, 14, 111], other: [1.5] },
      { other: [1, 2] },
    ],
    ['Japanese', await languageCatalogs[Locale.Japanese](), { other: [0, 1, 2] }, { other: [1] }],
  ])('of %s', (_name, { languageData: { plurals } }, counting, positions) => {
    for (const [expected, counts] of Object.entries(counting)) {
      // The count is compared along with the form so that a failure shows which count was wrong.
      for (const count of counts) expect([count, plurals(count)]).toEqual([count, expected]);
    }
    for (const [expected, counts] of Object.entries(positions)) {
      // With `true` the rules choose the ordinal form: in English 21 is "one" as in 21st, but 11
      // is "other" as in 11th.
      for (const count of counts) expect([count, plurals(count, true)]).toEqual([count, expected]);
    }
  });
});
