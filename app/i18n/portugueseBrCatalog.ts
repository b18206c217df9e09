/*
 * Joins the pt-BR texts to the plural rule that both Portuguese catalogs use.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/pt-BR.json';

export const portugueseBrCatalog: Catalog = { messages, languageData: { plurals: pluralRules.portuguese } };
