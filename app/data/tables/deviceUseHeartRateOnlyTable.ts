/*
 * Keeps, by device and member, whether only heart rate is used.
 */
import { defineTable } from './defineTable';

export const deviceUseHeartRateOnlyTable = defineTable('DeviceUseHeartRateOnly', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  useHeartRateOnly: 'boolean',
});
