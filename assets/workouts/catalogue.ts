import { readCatalogue } from './readCatalogue';

const sources = import.meta.glob<string>('./catalogue/*.txt', { query: '?raw', import: 'default', eager: true });

/** Every workout that comes with the application. */
export const catalogue = readCatalogue(sources);
