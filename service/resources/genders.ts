/*
 * Serves the Gender table as a catalogue through the shared synchronised resource.
 */
import { synchronised } from '../synchronisation/synchronised';

export const genders = synchronised({ path: 'v1/genders', table: 'Gender', isCatalogue: true });
