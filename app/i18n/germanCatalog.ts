/*
 * Joins the German texts to the plural rule shared with Dutch.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/de.json';

export const germanCatalog: Catalog = { messages, languageData: { plurals: pluralRules.dutchAndGerman } };
