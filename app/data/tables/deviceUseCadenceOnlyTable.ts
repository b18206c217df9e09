/*
 * Keeps, by device and member, whether only cadence is used.
 */
import { defineTable } from './defineTable';

export const deviceUseCadenceOnlyTable = defineTable('DeviceUseCadenceOnly', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  useCadenceOnly: 'boolean',
});
