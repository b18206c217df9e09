import { defineTable } from './defineTable';

/** The training zones along which workouts and fitness levels are measured. */
export const progressionTable = defineTable('Progression', {
  id: 'number',
  memberId: ['number', { property: 'creatorId' }],
  text: 'string',
  updated: 'DateTime',
});

export const progressionTranslationTable = defineTable(
  'Progression_Translation',
  {
    progressionId: ['number', { property: 'id' }],
    locale: 'Locale',
    text: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);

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

/** Every change of a fitness level. If `keepScore` is false, the level did not change after all. */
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

/** How hard a workout is in each training zone. */
export const ridegradeTable = defineTable('Ridegrade', {
  id: 'number',
  workoutId: 'number',
  progressionId: 'number',
  value: 'number',
  isPrimary: 'boolean',
  updated: 'DateTime',
});

/** Every FTP that a member has had; it took effect at `updated`. */
export const fitnessThresholdTable = defineTable('FitnessThreshold', {
  id: 'number',
  memberId: 'number',
  value: 'number',
  source: 'FitnessThresholdSource',
  updated: 'DateTime',
});
