/*
 * Joins the pt-PT texts to the plural rule that both Portuguese catalogs use.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/pt-PT.json';

export const portuguesePtCatalog: Catalog = { messages, languageData: { plurals: pluralRules.portuguese } };
