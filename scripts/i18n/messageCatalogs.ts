import { readdirSync, readFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import type { CompiledMessage } from '../../app/i18n/Catalog';
import { collectMessages } from './collectMessages.ts';
import { compileMessage } from './compileMessage.ts';

const root = fileURLToPath(new URL('../..', import.meta.url)).replace(/\/$/, '');
const texts = `${root}/app/i18n/texts`;

export function readTexts(locale: string): Record<string, string> {
  return JSON.parse(readFileSync(`${texts}/${locale}.json`, 'utf8'));
}

export const locales = readdirSync(texts).map((file) => basename(file, '.json'));

/** The messages of one language as the application holds them. */
export function compileCatalog(locale: string): Record<string, CompiledMessage> {
  const translated = locale === 'en-US' ? englishMessages() : readTexts(locale);
  return Object.fromEntries(Object.entries(translated).map(([id, text]) => [id, compileMessage(text)]));
}

/** An English text is its own id: only those that carry values, or an apostrophe written as its code, need an entry. */
function englishMessages(): Record<string, string> {
  const ids = [...collectMessages(root).ids.keys(), ...locales.flatMap((locale) => Object.keys(readTexts(locale)))];
  const texts = ids.map((id) => [id, id.replaceAll('\\u2019', '’')] as const);
  return Object.fromEntries(texts.filter(([id, text]) => id !== text || typeof compileMessage(id) !== 'string'));
}

/** Compiles the texts under `app/i18n/texts` when the application is built, so that none is parsed while it runs. */
export function messageCatalogs(): Plugin {
  return {
    name: 'velantor:message-catalogs',
    enforce: 'pre',
    load(id) {
      const isCatalog = dirname(id) === texts && id.endsWith('.json');
      return isCatalog ? JSON.stringify(compileCatalog(basename(id, '.json'))) : undefined;
    },
  };
}
