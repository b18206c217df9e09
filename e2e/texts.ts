import { readTexts } from '../scripts/i18n/messageCatalogs.ts';

/** A language's texts by their ids, so that a journey goes on working when a translation is reworded. */
export const textsOf = async (locale: string): Promise<Record<string, string>> => readTexts(locale);
