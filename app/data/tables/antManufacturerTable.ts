/*
 * Gives the names that belong to numeric ANT+ manufacturer ids.
 */
import { defineTable } from './defineTable';

export const antManufacturerTable = defineTable('AntManufacturer', {
  id: 'number',
  name: 'string',
});
