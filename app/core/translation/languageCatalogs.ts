import type { Catalog } from '@app/i18n/Catalog';
import { englishCatalog } from '@app/i18n/englishCatalog';
import { Locale } from '../enumerations';

/** English is always there, for texts that a language lacks; the others are loaded when their language is chosen. */
export const languageCatalogs: Readonly<Record<Locale, () => Promise<Catalog>>> = {
  [Locale.Chinese]: async () => (await import('@app/i18n/chineseCatalog')).chineseCatalog,
  [Locale.ChineseTraditional]: async () =>
    (await import('@app/i18n/chineseTraditionalCatalog')).chineseTraditionalCatalog,
  [Locale.Dutch]: async () => (await import('@app/i18n/dutchCatalog')).dutchCatalog,
  [Locale.English]: async () => englishCatalog,
  [Locale.French]: async () => (await import('@app/i18n/frenchCatalog')).frenchCatalog,
  [Locale.German]: async () => (await import('@app/i18n/germanCatalog')).germanCatalog,
  [Locale.Italian]: async () => (await import('@app/i18n/italianCatalog')).italianCatalog,
  [Locale.Japanese]: async () => (await import('@app/i18n/japaneseCatalog')).japaneseCatalog,
  [Locale.Korean]: async () => (await import('@app/i18n/koreanCatalog')).koreanCatalog,
  [Locale.PortugueseBr]: async () => (await import('@app/i18n/portugueseBrCatalog')).portugueseBrCatalog,
  [Locale.PortuguesePt]: async () => (await import('@app/i18n/portuguesePtCatalog')).portuguesePtCatalog,
  [Locale.Russian]: async () => (await import('@app/i18n/russianCatalog')).russianCatalog,
  [Locale.SpanishLatinAmerica]: async () =>
    (await import('@app/i18n/spanishLatinAmericaCatalog')).spanishLatinAmericaCatalog,
  [Locale.Spanish]: async () => (await import('@app/i18n/spanishCatalog')).spanishCatalog,
};
