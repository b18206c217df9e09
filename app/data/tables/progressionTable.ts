import { defineTable } from './defineTable';

/** The training zones along which workouts and fitness levels are measured. */
export const progressionTable = defineTable('Progression', {
  id: 'number',
  memberId: ['number', { property: 'creatorId' }],
  text: 'string',
  updated: 'DateTime',
});
