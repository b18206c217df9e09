import { objectToString } from '../converters/objectToString';
import { defineTable } from './defineTable';

/** One row for each day on which the menstrual cycle was tracked. The table names no member. */
export const symptomTrackingTable = defineTable('SymptomTracking', {
  id: 'number',
  trackingDate: ['DateTime', { property: 'date' }],
  periodFlowId: 'number | null',
  symptomsJson: ['Symptom[]', { property: 'symptoms', converter: objectToString }],
  updated: 'DateTime',
});
