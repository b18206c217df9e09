import { readFile } from 'node:fs/promises';

/** A language's texts by their ids, so that a journey goes on working when a translation is reworded. */
export const textsOf = async (locale: string): Promise<Record<string, string>> =>
  JSON.parse(await readFile(new URL(`../app/i18n/texts/${locale}.json`, import.meta.url), 'utf8'));
