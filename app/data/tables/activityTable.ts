import { defineTable } from './defineTable';

/** What every sport shares. Rides come by triggers, which leave what they don't know null. */
export const activityTable = defineTable('Activity', {
  id: 'string',
  clientSupportLevel: 'ClientSupportLevel',
  dateTime: 'DateTime',
  duration: 'Duration',
  externalName: 'string | null',
  externalSource: 'IntegrationTokenType | null',
  imagesLastGenerated: 'DateTime | null',
  isDeleted: 'boolean',
  isExternal: 'boolean | null',
  isManualMatch: 'boolean',
  isStable: 'boolean',
  isSynchronized: 'boolean',
  memberId: 'number',
  notes: 'string | null',
  type: 'ActivityType',
  updated: 'DateTime',
  weight: 'number | null',
});
