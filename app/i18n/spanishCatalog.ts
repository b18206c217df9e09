/*
 * Joins the es-ES texts to the plural rule that both Spanish catalogs use.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/es-ES.json';

export const spanishCatalog: Catalog = { messages, languageData: { plurals: pluralRules.spanish } };
