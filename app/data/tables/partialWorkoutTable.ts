import { defineTable } from './defineTable';

/** The table "Workout" as lists and cards use it. */
export const partialWorkoutTable = defineTable('Workout', {
  id: 'number',
  memberId: ['number', { property: 'creatorId' }],
  averageFtpPercent: 'number',
  clientSupportLevel: 'ClientSupportLevel',
  coursePoints: 'string',
  duration: 'Duration',
  externalProviderType: 'IntegrationTokenType | null',
  externalWorkoutId: 'string | null',
  ftpMultiplier: 'number | null',
  hasBurstInterval: 'boolean',
  hasShortInterval: 'boolean',
  hasMediumInterval: 'boolean',
  hasLongInterval: 'boolean',
  hasText: 'boolean',
  intensityFactor: 'number',
  isActive: 'boolean',
  name: 'string',
  outsideEquivalentId: 'number | null',
  profileId: 'number | null',
  progressionId: 'number | null',
  rungmark: 'number | null',
  tss: 'number',
  type: 'number',
});
