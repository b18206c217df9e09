import { defineTable } from './defineTable';

/** The web service's verdicts on rides. */
export const classificationTable = defineTable('Classification', {
  id: 'string',
  isCutShort: 'boolean',
  isSynchronized: 'boolean',
  memberId: 'number',
  modelName: 'string',
  modelVersion: 'number',
  type: 'WorkoutRecordMlClassificationType',
  updated: 'DateTime',
  workoutRecordId: 'string',
});
