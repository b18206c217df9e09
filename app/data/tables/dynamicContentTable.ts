import { defineTable } from './defineTable';

/** Help pages, shown in a web view. */
export const dynamicContentTable = defineTable('DynamicContent', {
  id: 'number',
  content: 'string',
  updated: 'DateTime',
});
