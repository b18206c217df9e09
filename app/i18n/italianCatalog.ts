/*
 * Joins the it-IT texts to the Italian plural rule.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/it-IT.json';

export const italianCatalog: Catalog = { messages, languageData: { plurals: pluralRules.italian } };
