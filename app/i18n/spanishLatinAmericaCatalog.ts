/*
 * Joins the es-419 texts to the plural rule that both Spanish catalogs use.
 */
import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/es-419.json';

export const spanishLatinAmericaCatalog: Catalog = { messages, languageData: { plurals: pluralRules.spanish } };
