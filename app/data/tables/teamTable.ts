import { objectToString } from '../converters/objectToString';
import { defineTable } from './defineTable';

export const teamTable = defineTable('Team', {
  id: 'number',
  description: 'string | null',
  isPrivate: 'boolean',
  name: 'string',
  updated: 'DateTime',
  workoutIds: ['number[]', { converter: objectToString }],
});
