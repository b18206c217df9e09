import { defineTable } from './defineTable';

/** The colours offered for each type of annotation. */
export const annotationColorTable = defineTable('AnnotationColor', {
  id: 'number',
  annotationTypeId: 'number',
  darkHex: 'string',
  lightHex: 'string',
  display: 'string',
  updated: 'DateTime',
});
