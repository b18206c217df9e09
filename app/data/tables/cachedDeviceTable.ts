import { defineTable } from './defineTable';

/** What ANT+ devices have told of themselves so far, kept across connections. */
export const cachedDeviceTable = defineTable('CachedDevice', {
  id: 'string',
  sensorType: 'SensorType',
  antManufacturerId: 'number | null',
  antModelId: 'number | null',
});
