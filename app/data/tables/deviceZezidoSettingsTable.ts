/*
 * Keeps a device's flywheel flag by member, with false as default.
 */
import { defineTable } from './defineTable';

export const deviceZezidoSettingsTable = defineTable('DeviceZezidoSettings', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  hasProFlywheel: ['boolean', { defaultValue: false }],
});
