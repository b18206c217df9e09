/*
 * Joins the Dutch texts to the plural rule shared with German.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/nl.json';

export const dutchCatalog: Catalog = { messages, languageData: { plurals: pluralRules.dutchAndGerman } };
