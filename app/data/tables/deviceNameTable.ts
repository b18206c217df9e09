/*
 * Holds a device's names for a member; the column `deviceNamePriority` is `priority` in code.
 */
import { defineTable } from './defineTable';

export const deviceNameTable = defineTable('DeviceName', {
  id: 'number',
  memberId: 'number',
  deviceId: 'string',
  name: 'string',
  userSpecifiedName: 'string | null',
  deviceName: 'string',
  deviceNamePriority: ['DeviceNamePriority', { property: 'priority' }],
});
