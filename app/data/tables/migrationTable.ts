import { defineTable } from './defineTable';

/** The migrations that have run to completion. */
export const migrationTable = defineTable('Migration', {
  id: 'number',
  timestamp: 'number',
  name: 'string',
});
