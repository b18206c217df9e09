/*
 * Checks the application's catalogues against its source code, and then the tools that this rests
 * on. `collectMessages` reads the repository once, while the tests are being declared, and the
 * first group compares its findings with each locale in both directions: nothing missing and
 * nothing left over. An English text doubles as its id, so a translation can be compared with its
 * own key. The last groups feed small samples to `compileMessage` and `collectMessages`.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { fileURLToPath } from 'node:url';
import { describe, expect, it } from 'vitest';
import type { Locale } from '../../app/core/enumerations';
import { languageCatalogs } from '../../app/core/translation/languageCatalogs';
import type { Piece } from '../../app/i18n/Catalog';
import { collectMessages } from './collectMessages.ts';
import { compileMessage } from './compileMessage.ts';
import { FIXED_TEXTS } from './fixedTexts.ts';
import { compileCatalog, englishOf, locales, readEntries, readTexts } from './messageCatalogs.ts';
import { placeholdersOf } from './placeholdersOf.ts';

const root = fileURLToPath(new URL('../..', import.meta.url)).replace(/\/$/, '');
/**
 * Sorted, because a translation may need the tags in another order. Repeated tags stay, so a lost
 * one is noticed: `Sign <0>up</0>` gives `</0>` and `<0>`.
 */
const tagsOf = (text: string) => (text.match(/<\/?\d+>/g) ?? []).sort();

describe('the texts of the application', () => {
  const { ids, problems, bypassing } = collectMessages(root);

  it('can all be translated where they are asked for', () => {
    expect(problems).toEqual([]);
    expect(ids.size).toBeGreaterThan(0);
  });

  it('reach a rider through the translator, except those that are the same in every language', () => {
    expect([...bypassing].filter(([text]) => !FIXED_TEXTS.includes(text))).toEqual([]);
    // The reverse check: a fixed text that the code no longer shows must leave the list too.
    expect(FIXED_TEXTS.filter((text) => !bypassing.has(text))).toEqual([]);
  });

  it.each(locales)('take the same values in %s as in English', (locale) => {
    // The id supplies the wanted placeholders and tags, the translation the given ones.
    const differing = Object.entries(readTexts(locale)).filter(([id, text]) => {
      const [wanted, given] = [id, text].map((message) => [
        ...placeholdersOf(compileMessage(message)),
        ...tagsOf(message),
      ]);
      return JSON.stringify(wanted) !== JSON.stringify(given);
    });
    expect(differing).toEqual([]);
  });

  it.each(locales)('have every plural form that %s needs', async (locale) => {
    const { plurals } = (await languageCatalogs[locale as Locale]()).languageData;
    // The counts are 0 to 199 and a fraction. By the CLDR rules, Russian uses `other` for 1.5 but
    // for no whole number, so whole counts alone would miss that form.
    const needed = new Set([1.5, ...Array(200).keys()].map((count) => plurals(count)));
    const lacksForm = (piece: Piece) => {
      // A plural has its cases in third place, as in `['n', 'plural', { one: …, other: … }]`. A
      // number has the name of a format there, or nothing, and is passed over by the type check
      // below.
      const cases = typeof piece === 'string' ? undefined : piece[2];
      return typeof cases === 'object' && [...needed].some((form) => !cases[form]);
    };
    const incomplete = Object.entries(compileCatalog(locale)).filter(
      ([, message]) => typeof message !== 'string' && message.some(lacksForm),
    );
    expect(
      incomplete.map(([id]) => id),
      `Each plural needs the cases ${[...needed].join(', ')}`,
    ).toEqual([]);
  });

  const translations = locales.filter((locale) => locale !== 'en-US');

  it.each(translations)('each have an entry in %s', (locale) => {
    const entries = readEntries(locale);
    // An entry of null counts as present, since it states that the text is to stay English.
    const missing = [...ids].filter(([id]) => !Object.hasOwn(entries, id));
    expect(
      Object.fromEntries(missing),
      `Add these ids to app/i18n/texts/${locale}.json, each with its translation. "node scripts/i18n/untranslated.mjs ` +
        '--write" adds the English text to every language, for you to translate',
    ).toEqual({});
  });

  it.each(translations)('are translated in %s', (locale) => {
    // Null differs from the English text, so only an entry that repeats the English is reported.
    const untranslated = Object.entries(readEntries(locale)).filter(([id, text]) => text === englishOf(id));
    expect(
      untranslated.map(([id]) => id),
      `Translate these in app/i18n/texts/${locale}.json, or write null where the text is to stay English`,
    ).toEqual([]);
  });

  it.each(locales)('are all that the catalogue of %s holds', (locale) => {
    const unused = Object.keys(readTexts(locale)).filter((id) => !ids.has(id));
    expect(unused, `No screen asks for these: remove them from app/i18n/texts/${locale}.json`).toEqual([]);
  });

  it.each(locales)('never show the note that tells two meanings apart in %s', (locale) => {
    const texts = readTexts(locale);
    // The ids with an entry in en-US are those whose English differs from the id. A language that
    // gives back such an id unchanged would put its note on the screen.
    expect(Object.keys(readTexts('en-US')).filter((id) => texts[id] === id)).toEqual([]);
  });
});

describe('translations', () => {
  // Texts that equal their id are left out, so that English kept in a catalogue is not held to
  // another language's punctuation.
  const translated = (locale: string) => Object.entries(readTexts(locale)).filter(([id, text]) => id !== text);

  it.each([
    [/…/, ['it-IT', 'ja-JP', 'ko', 'pt-BR', 'pt-PT', 'zh-CN', 'zh-TW']],
    [/\.\.\./, ['de', 'fr-FR', 'ru']],
    [/'/, ['de', 'fr-FR', 'it-IT']],
    [/[‘’“”]/, ['ko', 'nl', 'pt-BR', 'pt-PT']],
    // A line must not begin with these marks, as it can after an ordinary space.
    [/ [!:?»]|« /, ['fr-FR']],
    // A particle in both of its forms, as in "을(를)".
    [/\([가는로를와으]\)/, ['ko']],
  ])('never use %s in %s', (mark, languages) => {
    // None of the patterns has the `g` flag, with which `test` would carry its position over from
    // one text to the next.
    const wrong = languages.flatMap(translated).filter(([, text]) => mark.test(text));
    expect(wrong, 'Write what the other texts of this language have').toEqual([]);
  });
});

describe('compileMessage', () => {
  // A `#` becomes a piece of its own only inside a plural, where it stands for the count. The last
  // text has no placeholder, so it stays a plain string, `#` included.
  it.each([
    ["I didn't attempt {0}", ["I didn't attempt ", ['0']]],
    ['{0,number}%', [['0', 'number'], '%']],
    ['{0,number,number0}', [['0', 'number', 'number0']]],
    [
      '{n, plural, one {# Second} other {every {n} # Seconds}}',
      [['n', 'plural', { one: ['#', ' Second'], other: ['every ', ['n'], ' ', '#', ' Seconds'] }]],
    ],
    ['100 % # plain', '100 % # plain'],
  ])('breaks %j into its pieces', (text, pieces) => {
    expect(compileMessage(text)).toEqual(pieces);
  });

  // Besides unbalanced braces and bad names, this covers a plural without `other`, a form with an
  // unknown name (`uno`) and an unknown format (`date`).
  it.each([
    '{0',
    '0}',
    '{}',
    '{a b}',
    '{n, plural, one {x}}',
    '{n, plural, uno {x} other {y}}',
    '{d, date}',
    '{n, plural, other {x}',
  ])('refuses %j', (text) => expect(() => compileMessage(text)).toThrow(SyntaxError));
});

describe('collectMessages', () => {
  it('finds the texts in the code, and what would leave one in the wrong language', () => {
    const folder = mkdtempSync(`${tmpdir()}/messages-`);
    mkdirSync(`${folder}/app/views`, { recursive: true });
    writeFileSync(
      `${folder}/app/views/Screen.tsx`,
      `const title = tStr('Title');
       const Plain = () => <p>{tStr({ id: isOn ? 'On' : 'Off' })}</p>;
       const Aware = observer(() => <p>{tStr({ id: '{n} left', values: { n } })}<Trans id="Sign <0>up</0>" /></p>);
       const label = () => translator.tStr({ id: text, values });
       const broken = () => tStr('{n');
       const table = [messageId('Later')];
       const Raw = () => <b aria-label={\`Week \${n}\`}>Hello</b>;`,
    );
    const { ids, problems, bypassing } = collectMessages(folder);
    rmSync(folder, { recursive: true });
    // Both branches of the condition in `Plain` count. `{n` is absent, because a text that does
    // not compile is reported instead.
    expect([...ids.keys()]).toEqual(['Title', 'On', 'Off', '{n} left', 'Sign <0>up</0>', 'Later']);
    expect([...bypassing.keys()]).toEqual(['Week {}', 'Hello']);
    // `Title` is collected and also reported, since it is translated while the module loads.
    // `Later` stands at the same level without a report, because `messageId` is not judged by its
    // place. `Aware` passes because `observer` wraps it.
    expect(problems.map((problem) => problem.slice(0, 37))).toEqual([
      'app/views/Screen.tsx:1: a text transl',
      'app/views/Screen.tsx:2: Plain keeps i',
      'app/views/Screen.tsx:4: the text of a',
      'app/views/Screen.tsx:5: "{n" has no "',
    ]);
  });
});
