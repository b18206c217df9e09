/*
 * Lists the genders by numeric id, with their base names.
 */
import { defineTable } from './defineTable';

export const genderTable = defineTable('Gender', {
  id: 'number',
  updated: 'DateTime',
  name: 'string',
});
