/*
 * Turns a device's type and network into what a screen shows of it: a translated name, a short
 * description and the name of an icon.
 */
import type { GlyphName } from '@app/components/icons/unicodes';
import { SensorType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { Device } from '@app/devices/model/Device';

/**
 * The entries are functions so that the translation is looked up when a name is needed, not when
 * the module loads. Types without an entry have no name.
 */
const NAMES: Partial<Record<SensorType, () => string>> = {
  [SensorType.HeartRate]: () => tStr('Heart Rate Monitor'),
  [SensorType.Trainer]: () => tStr('Smart Trainer'),
  [SensorType.Power]: () => tStr('Power Meter'),
  [SensorType.Speed]: () => tStr('Speed Sensor'),
  [SensorType.Cadence]: () => tStr('Cadence Sensor'),
  [SensorType.SpeedCadence]: () => tStr('Speed Cadence Sensor'),
};

export function sensorTypeFriendlyName(sensorType: SensorType): string | undefined {
  return NAMES[sensorType]?.();
}

/** The sensor type, and for ANT+ the number that is printed on the device. */
export function describeKind({ sensorType, isAnt, id }: Pick<Device, 'sensorType' | 'isAnt' | 'id'>): string {
  // The id is compared with the text 'null', not with the value null. An ANT+ power meter with the
  // id 123 becomes "Power Meter #123", and without a known type the trim leaves "#123".
  const number = isAnt && id !== 'null' ? ` #${id}` : '';
  return `${sensorTypeFriendlyName(sensorType) ?? ''}${number}`.trim();
}

export function networkIcon({ isAnt }: Pick<Device, 'isAnt'>): GlyphName {
  return isAnt ? 'ant' : 'bluetooth';
}
