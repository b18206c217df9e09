import type { Catalog } from './Catalog';
import { pluralRules } from './pluralRules';
import messages from './texts/en-US.json';

/** English texts are their own ids. The build fills the table with the messages that carry values. */
export const englishCatalog: Catalog = { messages, languageData: { plurals: pluralRules.english } };
