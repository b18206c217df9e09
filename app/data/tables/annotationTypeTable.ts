/*
 * Lists the kinds of annotation, with a name for each.
 */
import { defineTable } from './defineTable';

export const annotationTypeTable = defineTable('AnnotationType', {
  id: 'number',
  name: 'string',
  updated: 'DateTime',
});
