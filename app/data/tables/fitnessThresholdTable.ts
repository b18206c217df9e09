import { defineTable } from './defineTable';

/** Every FTP that a member has had; it took effect at `updated`. */
export const fitnessThresholdTable = defineTable('FitnessThreshold', {
  id: 'number',
  memberId: 'number',
  value: 'number',
  source: 'FitnessThresholdSource',
  updated: 'DateTime',
});
