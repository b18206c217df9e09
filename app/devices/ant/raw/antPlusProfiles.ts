// The kinds of ANT+ sensor, and the numbers of their pages.

import { SensorType } from '@app/core/enumerations';

/**
 * An id here is not enough for a sensor to be picked up; it also needs an entry in PROFILES.
 * SarisResistanceUnit_0x18 has none, so it maps to SensorType.None and the connector ignores its
 * messages.
 */
export enum DeviceType {
  BicyclePower_0x0B = 0x0b,
  FitnessEquipment_0x11 = 0x11,
  SarisResistanceUnit_0x18 = 0x18,
  HeartRate_0x78 = 0x78,
  BicycleSpeedAndCadence_0x79 = 0x79,
  BicycleCadence_0x7A = 0x7a,
  BicycleSpeed_0x7B = 0x7b,
}

export enum CommonPageID {
  PAGE_0x02 = 0x02,
  REQUEST_PAGE_0x46 = 0x46,
  CommandStatus_0x47 = 0x47,
  ManufacturersData_0x50 = 0x50,
  ProductionInformation_0x51 = 0x51,
  BatteryStatus_0x52 = 0x52,
  TimeAndDate_0x53 = 0x53,
  MemoryLevel_0x55 = 0x55,
  OtherPairedDevices_0x56 = 0x56,
  ErrorDescription_0x57 = 0x57,
}

/**
 * These numbers mean something only together with the device type: 0x10 is a power page here, but
 * the general data page of a trainer.
 */
export enum PageIDForBicyclePower {
  StandardPowerOnly_0x10 = 0x10,
  StandardWheelTorqueOnly_0x11 = 0x11,
  StandardCrankTorque_0x12 = 0x12,
  CrankTorqueFrequency_0x20 = 0x20,
  PedalForceAngleRightFoot_0xE0 = 0xe0,
  PedalForceAngleLeftFoot_0xE1 = 0xe1,
  PedalPosition_0xE2 = 0xe2,
}

export enum SubpagesOfPage0x02ForBicyclePower {
  CrankParameters_0x01 = 0x01,
  AdvancedCapabilities_0xFD = 0xfd,
  AdvancedCapabilities2_0xFE = 0xfe,
}

export enum SpeedCadenceBackgroundDataPages {
  CumulativeOperatingTime_0x01 = 0x01,
  ManufacturerId_0x02 = 0x02,
  ProductId_0x03 = 0x03,
  BatteryStatus_0x04 = 0x04,
}

/**
 * Battery status is 0x07 here but 0x04 among the speed and cadence pages, so the two sets can't be
 * swapped.
 */
export enum HeartRateBackgroundDataPages {
  CumulativeOperatingTime_0x01 = 0x01,
  ManufacturerInformation_0x02 = 0x02,
  ProductInformation_0x03 = 0x03,
  Capabilities_0x06 = 0x06,
  BatteryStatus_0x07 = 0x07,
}

export enum RequestDataPageCommandType {
  RequestDataPage_0x01 = 0x01,
  RequestANTFSSession_0x02 = 0x02,
  RequestDataPageFromSlave_0x03 = 0x03,
  RequestDataPageSet_0x04 = 0x04,
}

export enum AntBatteryStatus {
  Reserved = 0,
  New = 1,
  Good = 2,
  Ok = 3,
  Low = 4,
  Critical = 5,
  ReservedForFutureUse = 6,
  Invalid = 7,
}

/** A sensor broadcasts once a period, which counts in 1/32768 s. */
const PROFILES = new Map<number | undefined, { sensorType: SensorType; period: number }>([
  [DeviceType.BicyclePower_0x0B, { sensorType: SensorType.Power, period: 8182 }],
  [DeviceType.FitnessEquipment_0x11, { sensorType: SensorType.Trainer, period: 8192 }],
  [DeviceType.HeartRate_0x78, { sensorType: SensorType.HeartRate, period: 8070 }],
  [DeviceType.BicycleSpeedAndCadence_0x79, { sensorType: SensorType.SpeedCadence, period: 8086 }],
  [DeviceType.BicycleCadence_0x7A, { sensorType: SensorType.Cadence, period: 8102 }],
  [DeviceType.BicycleSpeed_0x7B, { sensorType: SensorType.Speed, period: 8118 }],
]);

/**
 * Accepts undefined because a plain data message may come without the id of its sender. The lookup
 * then misses and gives SensorType.None, as for an unknown id.
 */
export function antDeviceTypeIdToSensorType(deviceTypeId: number | undefined): SensorType {
  return PROFILES.get(deviceTypeId)?.sensorType ?? SensorType.None;
}

/**
 * Throws for an id without a profile, as there is no period to fall back on. A trainer gives 8192,
 * which is 8192 / 32768 = 0.25 s, or four messages a second.
 */
export function periodForDeviceType(deviceTypeId: number): number {
  const profile = PROFILES.get(deviceTypeId);
  if (!profile) throw new Error(`Device type is not supported: ${deviceTypeId} (hex ${deviceTypeId.toString(16)})`);
  return profile.period;
}

const BATTERY_LEVELS = new Map<number | undefined, number>([
  [AntBatteryStatus.New, 1],
  [AntBatteryStatus.Good, 0.75],
  [AntBatteryStatus.Ok, 0.5],
  [AntBatteryStatus.Low, 0.25],
  [AntBatteryStatus.Critical, 0.05],
]);

/**
 * Good (2) gives 0.75. Reserved, ReservedForFutureUse, Invalid and a missing status give
 * undefined, so an unknown battery isn't mistaken for an empty one.
 */
export function antBatteryStatusToBatteryLevel(status: number | undefined): number | undefined {
  return BATTERY_LEVELS.get(status);
}
