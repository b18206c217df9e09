/*
 * Joins the ja-JP texts to the rule that ignores the count.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/ja-JP.json';

export const japaneseCatalog: Catalog = { messages, languageData: { plurals: pluralRules.uncounted } };
