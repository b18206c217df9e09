/*
 * Records the calibrations of a device by member. In code the column `durationInSeconds` is
 * `duration`, converted to and from seconds, and `createdTime` is `created`.
 */
import { nullableDurationToSeconds } from '../converters/nullableDurationToSeconds';
import { defineTable } from './defineTable';

export const deviceCalibrationTable = defineTable('DeviceCalibration', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  autoZeroStatus: 'AutoZeroStatus',
  offset: 'number | null',
  temperature: 'number | null',
  durationInSeconds: ['Duration | null', { property: 'duration', converter: nullableDurationToSeconds }],
  createdTime: ['DateTime', { property: 'created' }],
});
