/*
 * Joins the Russian texts to the Russian plural rule.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/ru.json';

export const russianCatalog: Catalog = { messages, languageData: { plurals: pluralRules.russian } };
