import { defineTable } from './defineTable';

/** A member's current fitness level in each training zone; `id` is the zone's. */
export const cyclingRungmarkTable = defineTable(
  'CyclingRungmark',
  {
    id: 'number',
    memberId: 'number',
    rungmark: 'number',
    updated: 'DateTime',
    changed: 'DateTime | null',
    previousLevel: 'number | null',
    reason: 'CyclingRungmarkChangeReasonSimplified',
    workoutRecordId: 'string | null',
    plannedActivityId: 'string | null',
  },
  ['id', 'memberId'],
);
