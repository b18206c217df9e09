/*
 * Builds complete configs by laying a preset for the sensor type over blank defaults. One function
 * makes a new device, and the other turns an existing config into another type while keeping its
 * identity and switches. Both rely on the order of the spreads, where the later entry wins.
 */
import { SensorType, TrainerMode, WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import type { SimulatedDeviceConfig } from '@app/domain/settings/MemberSettings';

export const blankConfig: Omit<SimulatedDeviceConfig, 'id' | 'name'> = {
  sensorType: SensorType.Power,
  discovered: false,
  useErgFollow: false,
  classification: WorkoutRecordMlClassificationType.Pass,
  supportedTrainerModes: [],
  supportsPower: false,
  supportsHeartRate: false,
  supportsSpeed: false,
  supportsCadence: false,
  powerToReport: null,
  heartRateToReport: null,
  speedToReport: null,
  cadenceToReport: null,
  supportsZeroCalibration: false,
  zeroCalibrationReportSuccess: true,
};

const CADENCE = { supportsCadence: true, cadenceToReport: 65 };
const SPEED = { supportsSpeed: true, speedToReport: 30 };
/**
 * There is no power value here, so a new trainer reports null power until an ERG command or a
 * change of the config sets one.
 */
const TRAINER = {
  ...SPEED,
  ...CADENCE,
  sensorType: SensorType.Trainer,
  supportsPower: true,
  useErgFollow: true,
  supportedTrainerModes: [TrainerMode.Erg, TrainerMode.Resistance, TrainerMode.Standard],
};
const PRESETS: Partial<Record<SensorType, Partial<SimulatedDeviceConfig>>> = {
  [SensorType.Power]: { ...CADENCE, supportsPower: true, powerToReport: 200, supportsZeroCalibration: true },
  [SensorType.SpeedCadence]: { ...SPEED, ...CADENCE },
  [SensorType.HeartRate]: { supportsHeartRate: true, heartRateToReport: 85 },
};

/** A new device of the type, switched off. A type without a preset of its own gives a trainer. */
export function newConfig(type: SensorType = SensorType.None): SimulatedDeviceConfig {
  // Gives names such as "SimPower#07QK". The three random characters allow 36 * 36 * 36 = 46656
  // endings, so names can repeat, and the id is what tells devices apart.
  const name = `Sim${type ? `${SensorType[type]}#` : ' '}0${randomCharacters(3)}`;
  // The preset comes after `sensorType`, so the trainer preset can replace the requested type with
  // Trainer.
  return { ...blankConfig, id: crypto.randomUUID(), name, sensorType: type, ...presetOf(type) };
}

/** The device as another type, with the readings that this type usually has. */
export function withSensorType(config: SimulatedDeviceConfig, sensorType: SensorType): SimulatedDeviceConfig {
  const { id, name, discovered, useErgFollow, classification } = config;
  const trainer = sensorType === SensorType.Trainer && { powerToReport: 200, supportedTrainerModes: [TrainerMode.Erg] };
  // Speed and Cadence have no entry in `PRESETS`, and `presetOf` would give them the values of a
  // trainer.
  const preset =
    sensorType === SensorType.Speed ? SPEED : sensorType === SensorType.Cadence ? CADENCE : presetOf(sensorType);
  // Here `sensorType` comes last, so the requested type holds even over the trainer preset. The
  // kept `useErgFollow` likewise overrides the preset's.
  return { ...blankConfig, ...preset, ...trainer, id, name, discovered, useErgFollow, classification, sensorType };
}

function presetOf(type: SensorType): Partial<SimulatedDeviceConfig> {
  return PRESETS[type] ?? TRAINER;
}

function randomCharacters(length: number): string {
  // Each number from 0 to 35 becomes one base 36 digit, so 10 gives "A" and 35 gives "Z".
  return Array.from({ length }, () => Math.floor(Math.random() * 36).toString(36))
    .join('')
    .toUpperCase();
}
