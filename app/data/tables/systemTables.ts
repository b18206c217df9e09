import { dateTimeToIsoString } from '../converters/columnConverters';
import { defineTable } from './defineTable';

/** Settings of the device, shared by everybody who signs in on it. */
export const globalSettingTable = defineTable('GlobalSetting', {
  id: 'string',
  updated: 'DateTime',
  value: 'string',
});

/** The migrations that have run to completion. */
export const migrationTable = defineTable('Migration', {
  id: 'number',
  timestamp: 'number',
  name: 'string',
});

/** The updates ordered by the web service that have run here; without a member, for everybody on the device. */
export const massUpdateTable = defineTable(
  'MassUpdate',
  {
    id: 'string',
    memberId: 'number | null',
    isDone: 'boolean',
    ranOnAppVersion: 'string',
  },
  ['id', 'memberId'],
);

/** Help pages, shown in a web view. */
export const dynamicContentTable = defineTable('DynamicContent', {
  id: 'number',
  content: 'string',
  updated: 'DateTime',
});

export const dynamicContentTranslationTable = defineTable(
  'DynamicContent_Translation',
  {
    dynamicContentId: ['number', { property: 'id' }],
    locale: 'Locale',
    content: 'string',
    updated: ['DateTime', { converter: dateTimeToIsoString }],
  },
  ['id', 'locale'],
);
