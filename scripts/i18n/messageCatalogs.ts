import { readdirSync, readFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import type { Plugin } from 'vite';
import type { CompiledMessage } from '../../app/i18n/Catalog';
import { root } from '../setup.mjs';
import { collectMessages } from './collectMessages.ts';
import { compileMessage } from './compileMessage.ts';

const texts = `${root}app/i18n/texts`;

export const pathOf = (locale: string): string => `${texts}/${locale}.json`;

/** Null stands for a text that stays English in this language, by intention. */
export const readEntries = (locale: string): Record<string, string | null> =>
  JSON.parse(readFileSync(pathOf(locale), 'utf8'));

export function readTexts(locale: string): Record<string, string> {
  return Object.fromEntries(Object.entries(readEntries(locale)).map(([id, text]) => [id, text ?? englishOf(id)]));
}

export const locales = readdirSync(texts).map((file) => basename(file, '.json'));

const reworded = readEntries('en-US');

/**
 * An id is its own English text, unless it writes an apostrophe as its code, or names one of two meanings of a word, as
 * "Schedule (noun)" does. The second kind has an entry in `en-US.json`.
 */
export const englishOf = (id: string): string => reworded[id] ?? id.replaceAll('\\u2019', '’');

/** The messages of one language as the application holds them: without those that a failed lookup yields anyway. */
export function compileCatalog(locale: string): Record<string, CompiledMessage> {
  const needed =
    locale === 'en-US'
      ? englishTexts()
      : Object.entries(readTexts(locale)).filter(([id, text]) => text !== englishOf(id));
  return Object.fromEntries(needed.map(([id, text]) => [id, compileMessage(text)]));
}

function englishTexts(): (readonly [string, string])[] {
  return [...collectMessages(root).ids.keys()]
    .map((id) => [id, englishOf(id)] as const)
    .filter(([id, text]) => id !== text || typeof compileMessage(id) !== 'string');
}

/** Compiles the texts under `app/i18n/texts` when the application is built, so that none is parsed while it runs. */
export function messageCatalogs(): Plugin {
  const isCatalog = (id: string) => dirname(id) === texts && id.endsWith('.json');
  return {
    name: 'velantor:message-catalogs',
    enforce: 'pre',
    // A catalogue depends on texts all over the application, so tests never take one that an earlier run has compiled.
    configureVitest: ({ experimental_defineCacheKeyGenerator: defineKey }) =>
      defineKey(({ id }) => (isCatalog(id) ? false : undefined)),
    load(id) {
      return isCatalog(id) ? JSON.stringify(compileCatalog(basename(id, '.json'))) : undefined;
    },
  };
}
