import { defineTable } from './defineTable';

/** Every change of a fitness level. Where `keepScore` is false, the level before it stands. */
export const cyclingRungmarksHistoryTable = defineTable('CyclingRungmarksHistory', {
  id: 'number',
  progressionId: 'number',
  memberId: 'number',
  workoutRecordId: 'string | null',
  rungmark: 'number',
  keepScore: 'boolean',
  date: 'DateTime',
  updated: 'DateTime',
});
