/*
 * Supplies the texts and the plural rule of each language in one shape. The English texts are part
 * of the module itself, while every other entry is a function that starts its import only when
 * called. Rendering a message then uses the catalogue's plural rule to choose among the cases of a
 * text.
 */
import type { Catalog, PluralRule } from '@app/i18n/Catalog';
import { pluralRules } from '@app/i18n/pluralRules';
import english from '@app/i18n/texts/en-US.json';
import { Locale } from '../enumerations';

/** English texts are their own ids. The build fills the table with the messages that carry values. */
export const englishCatalog: Catalog = { messages: english, languageData: { plurals: pluralRules.english } };

/**
 * Takes an import that is already under way, which is why the callers below wrap it in arrow
 * functions. If the import fails, the returned promise rejects and the caller has to handle it.
 */
async function load(texts: Promise<{ default: object }>, plurals: PluralRule): Promise<Catalog> {
  // A JSON module has its content as the default export. The cast is unchecked, so a file of
  // another shape would show up only when a message is rendered.
  return { messages: (await texts).default as Catalog['messages'], languageData: { plurals } };
}

/** English is always there, for texts that a language lacks; the others are loaded when their language is chosen. */
export const languageCatalogs: Readonly<Record<Locale, () => Promise<Catalog>>> = {
  [Locale.Chinese]: () => load(import('@app/i18n/texts/zh-CN.json'), pluralRules.uncounted),
  [Locale.ChineseTraditional]: () => load(import('@app/i18n/texts/zh-TW.json'), pluralRules.uncounted),
  [Locale.Dutch]: () => load(import('@app/i18n/texts/nl.json'), pluralRules.dutchAndGerman),
  // Resolves to the catalogue above without loading anything; async only gives it the same
  // signature as the others.
  [Locale.English]: async () => englishCatalog,
  [Locale.French]: () => load(import('@app/i18n/texts/fr-FR.json'), pluralRules.french),
  [Locale.German]: () => load(import('@app/i18n/texts/de.json'), pluralRules.dutchAndGerman),
  [Locale.Italian]: () => load(import('@app/i18n/texts/it-IT.json'), pluralRules.italian),
  [Locale.Japanese]: () => load(import('@app/i18n/texts/ja-JP.json'), pluralRules.uncounted),
  [Locale.Korean]: () => load(import('@app/i18n/texts/ko.json'), pluralRules.uncounted),
  [Locale.PortugueseBr]: () => load(import('@app/i18n/texts/pt-BR.json'), pluralRules.portuguese),
  [Locale.PortuguesePt]: () => load(import('@app/i18n/texts/pt-PT.json'), pluralRules.portuguese),
  [Locale.Russian]: () => load(import('@app/i18n/texts/ru.json'), pluralRules.russian),
  // Both forms of Spanish share a plural rule but have texts of their own, as do both forms of
  // Portuguese.
  [Locale.SpanishLatinAmerica]: () => load(import('@app/i18n/texts/es-419.json'), pluralRules.spanish),
  [Locale.Spanish]: () => load(import('@app/i18n/texts/es-ES.json'), pluralRules.spanish),
};
