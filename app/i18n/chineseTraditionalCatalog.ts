/*
 * Joins the zh-TW texts to the rule that ignores the count.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/zh-TW.json';

export const chineseTraditionalCatalog: Catalog = { messages, languageData: { plurals: pluralRules.uncounted } };
