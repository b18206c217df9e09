import { defineTable } from './defineTable';

/** Trainer models with the curve that estimates power: A + B·v + C·v² + D·v³ watts at v miles per hour. */
export const trainerTable = defineTable('Trainer', {
  id: 'number',
  coefficientA: 'number',
  coefficientB: 'number',
  coefficientC: 'number',
  coefficientD: 'number',
  description: 'string | null',
  name: 'string',
  parentId: 'number | null',
  sortOrder: 'number',
  type: 'number',
  updated: 'DateTime',
});
