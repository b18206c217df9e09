import { readFile } from 'node:fs/promises';

/** A language's texts by their ids, so that a journey goes on working when a translation is reworded. */
export async function textsOf(locale: string): Promise<Record<string, string>> {
  const file = await readFile(new URL(`../app/i18n/texts/${locale}.json`, import.meta.url), 'utf8');
  // Null stands for a text that stays English.
  return JSON.parse(file, (id, text) => text ?? id);
}
