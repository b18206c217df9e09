/*
 * Joins the fr-FR texts to the French plural rule.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/fr-FR.json';

export const frenchCatalog: Catalog = { messages, languageData: { plurals: pluralRules.french } };
