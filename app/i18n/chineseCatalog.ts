/*
 * Joins the zh-CN texts to the rule that ignores the count.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/zh-CN.json';

export const chineseCatalog: Catalog = { messages, languageData: { plurals: pluralRules.uncounted } };
