import { defineTable } from './defineTable';

/** The catalogue of device models, matched against what a discovered device tells of itself. */
export const deviceDetailTable = defineTable('DeviceDetail', {
  id: 'number',
  advertisingData: 'string | null',
  antManufacturerId: 'number | null',
  antModelId: 'number | null',
  bestPracticesId: 'number | null',
  name: 'string | null',
  pairingHelpId: 'number | null',
  sensorType: 'SensorType',
  supportsAnt: 'boolean',
  supportsBluetooth: 'boolean',
  updated: 'DateTime',
});
