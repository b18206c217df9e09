/*
 * Stores teams with their workout ids as one converted list in the row, and derives the row type
 * from the columns, so the two cannot drift apart.
 */
import { objectToString } from '../converters/objectToString';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

export const teamTable = defineTable('Team', {
  id: 'number',
  description: 'string | null',
  isPrivate: 'boolean',
  name: 'string',
  updated: 'DateTime',
  workoutIds: ['number[]', { converter: objectToString }],
});

export type DbTeam = RowOf<typeof teamTable>;
