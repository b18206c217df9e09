/*
 * Joins the Korean texts to the rule that ignores the count.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/ko.json';

export const koreanCatalog: Catalog = { messages, languageData: { plurals: pluralRules.uncounted } };
