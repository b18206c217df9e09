/*
 * Maps each locale to a function that delivers its catalog. The dynamic imports let a bundler keep
 * a language's texts in a chunk of their own, and a module that has been loaded once is not
 * evaluated again on a later call. The `Record` type makes the compiler demand an entry for every
 * `Locale`, so a new language must be added here too.
 */
import type { Catalog } from './Catalog';
import { Locale } from '../core/enumerations';
import { englishCatalog } from './englishCatalog';

/** English is always there, for texts that a language lacks; the others are loaded when their language is chosen. */
export const languageCatalogs: Readonly<Record<Locale, () => Promise<Catalog>>> = {
  [Locale.Chinese]: async () => (await import('./chineseCatalog')).chineseCatalog,
  [Locale.ChineseTraditional]: async () => (await import('./chineseTraditionalCatalog')).chineseTraditionalCatalog,
  [Locale.Dutch]: async () => (await import('./dutchCatalog')).dutchCatalog,
  // Comes from the static import above; it is async only so that callers can treat all languages
  // alike.
  [Locale.English]: async () => englishCatalog,
  [Locale.French]: async () => (await import('./frenchCatalog')).frenchCatalog,
  [Locale.German]: async () => (await import('./germanCatalog')).germanCatalog,
  [Locale.Italian]: async () => (await import('./italianCatalog')).italianCatalog,
  [Locale.Japanese]: async () => (await import('./japaneseCatalog')).japaneseCatalog,
  [Locale.Korean]: async () => (await import('./koreanCatalog')).koreanCatalog,
  [Locale.PortugueseBr]: async () => (await import('./portugueseBrCatalog')).portugueseBrCatalog,
  [Locale.PortuguesePt]: async () => (await import('./portuguesePtCatalog')).portuguesePtCatalog,
  [Locale.Russian]: async () => (await import('./russianCatalog')).russianCatalog,
  [Locale.SpanishLatinAmerica]: async () => (await import('./spanishLatinAmericaCatalog')).spanishLatinAmericaCatalog,
  [Locale.Spanish]: async () => (await import('./spanishCatalog')).spanishCatalog,
};
