import { defineTable } from './defineTable';

/** Settings of the device, shared by everybody who signs in on it. */
export const globalSettingTable = defineTable('GlobalSetting', {
  id: 'string',
  updated: 'DateTime',
  value: 'string',
});
