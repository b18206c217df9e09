/*
 * Defines the tables for sensors and trainers, which fall into two groups. Pairings, names,
 * calibrations and settings carry both `deviceId` and `memberId`, so two members can keep
 * different settings for one device. The cached devices and the catalogues of models, trainers and
 * manufacturers have no member and are shared. In the first group the key is a separate numeric
 * `id`, so a lookup for a device has to filter by both of the other columns.
 */
import { WattlinkMode } from '@app/core/enumerations';
import { nullableDurationToSeconds } from '../converters/columnConverters';
import { defineTable } from './defineTable';

/** The information that ANT+ devices have sent about themselves, kept across connections. */
export const cachedDeviceTable = defineTable('CachedDevice', {
  id: 'string',
  sensorType: 'SensorType',
  antManufacturerId: 'number | null',
  antModelId: 'number | null',
});

/**
 * `lastConnected` may be null, so sorting or comparing by it has to allow for a pairing without a
 * recorded connection.
 */
export const devicePairingTable = defineTable('DevicePairing', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  autoconnect: 'boolean',
  lastConnected: 'DateTime | null',
});

/**
 * `name` and `deviceName` are required, while `userSpecifiedName` is null when there is none.
 */
export const deviceNameTable = defineTable('DeviceName', {
  id: 'number',
  memberId: 'number',
  deviceId: 'string',
  name: 'string',
  userSpecifiedName: 'string | null',
  deviceName: 'string',
  deviceNamePriority: ['DeviceNamePriority', { property: 'priority' }],
});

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

/**
 * The property `duration` holds a `Duration`, but the column holds seconds, so raw SQL must
 * compare with a number. `offset`, `temperature` and `duration` may each be null, so a row does
 * not promise a measured result.
 */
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

/**
 * The mode and its two values may each be null independently, so a row can exist without a chosen
 * mode.
 */
export const deviceTrainerModeTable = defineTable('DeviceTrainerMode', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  trainerMode: 'TrainerMode | null',
  resistanceScale: 'number | null',
  standardLevel: 'StandardLevel | null',
});

/**
 * The flag decides, not the presence of a row, since a row may also hold false.
 */
export const deviceUseCadenceOnlyTable = defineTable('DeviceUseCadenceOnly', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  useCadenceOnly: 'boolean',
});

/**
 * Separate from the cadence flag, so nothing in these definitions makes the two exclude each
 * other.
 */
export const deviceUseHeartRateOnlyTable = defineTable('DeviceUseHeartRateOnly', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  useHeartRateOnly: 'boolean',
});

/** How a trainer's power is matched to a power meter; the offset and the responsiveness each serve one mode only. */
export const deviceWattlinkTable = defineTable('DeviceWattlink', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  wattlinkMode: ['WattlinkMode', { property: 'mode', defaultValue: WattlinkMode.AutoV2 }],
  wattlinkManualOffset: ['number | null', { property: 'manualOffset' }],
  wattlinkAutoV2Responsiveness: ['number', { property: 'autoV2Responsiveness', defaultValue: 0.5 }],
});

/**
 * `defineTable` only copies `defaultValue` into the column's description. The row type still has
 * `hasProFlywheel` as a plain boolean.
 */
export const deviceZezidoSettingsTable = defineTable('DeviceZezidoSettings', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  hasProFlywheel: ['boolean', { defaultValue: false }],
});

/** Trainer models with the curve that estimates power: A + B·v + C·v² + D·v³ watts at v miles per hour. */
export const trainerTable = defineTable('Trainer', {
  id: 'number',
  coefficientA: 'number',
  coefficientB: 'number',
  coefficientC: 'number',
  coefficientD: 'number',
  description: 'string | null',
  name: 'string',
  parentId: 'number | null',
  sortOrder: 'number',
  type: 'number',
  updated: 'DateTime',
});

/**
 * Its `id` has the same type as the `antManufacturerId` columns above, but those may be null, so a
 * device can lack a manufacturer.
 */
export const antManufacturerTable = defineTable('AntManufacturer', {
  id: 'number',
  name: 'string',
});
