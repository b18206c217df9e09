/*
 * Describes the annotations on a member's calendar, each pointing to a type and a colour by id.
 * `data` may be a number, an object or null, so it passes through a converter that turns objects
 * into text for storage.
 */
import { nullableObjectToString } from '../converters/nullableObjectToString';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

export const annotationTable = defineTable('Annotation', {
  id: 'string',
  created: 'DateTime',
  updated: 'DateTime',
  date: 'DateTime',
  duration: 'Duration',
  memberId: 'number',
  plannedActivityGroupId: 'string | null',
  colorId: 'number',
  typeId: 'number',
  text: 'string | null',
  timeOfDay: 'Duration | null',
  title: 'string',
  data: ['number | {\n  id: any;\n  start: any;\n} | IStageEventModel | null', { converter: nullableObjectToString }],
});

export type DbAnnotation = RowOf<typeof annotationTable>;
