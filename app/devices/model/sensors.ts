import { SensorType } from '@app/core/enumerations';
import type { DeviceState } from './deviceStates';

const BY_PRIORITY = [
  SensorType.Trainer,
  SensorType.Power,
  SensorType.SpeedCadence,
  SensorType.Speed,
  SensorType.Cadence,
  SensorType.HeartRate,
];
const UNRANKED = 99;

/** The place of a type in a ranking; a type that the ranking does not name comes last. */
export function rankOf(type: SensorType, ranking: readonly SensorType[] = BY_PRIORITY): number {
  return ranking.includes(type) ? ranking.indexOf(type) : UNRANKED;
}

interface Sortable {
  readonly state: DeviceState;
  readonly sensorType: SensorType;
}

export function deviceListSort(a: Sortable, b: Sortable): number {
  return Math.sign(a.state - b.state || rankOf(a.sensorType) - rankOf(b.sensorType));
}

/** One unit may broadcast as several kinds of sensor. This tells whether the candidate replaces the kind in use. */
export function newSensorTypeIsHigherPriority(present: SensorType, candidate: SensorType): boolean {
  if (present === SensorType.Power) return candidate === SensorType.Trainer;
  const measuresSpeed = present === SensorType.SpeedCadence || present === SensorType.Speed;
  return measuresSpeed && (candidate === SensorType.Power || candidate === SensorType.Trainer);
}

/** Kilometres per hour, from wheel revolutions per minute and a circumference in millimetres. */
export function calculateSpeed(wheelRpm: number, wheelCircumference: number): number {
  return (60 * wheelRpm * wheelCircumference) / 1000 / 1000;
}

/** One to five bars for a signal strength in dBm. */
export function toSignalBars(signalStrength: number | null): number | null {
  if (signalStrength === null) return null;
  return 1 + [-80, -70, -60, -50].filter((threshold) => signalStrength >= threshold).length;
}

const ICONS = {
  [SensorType.None]: null,
  [SensorType.Cadence]: 'cadence',
  [SensorType.HeartRate]: 'heart-rate',
  [SensorType.Power]: 'power-meter',
  [SensorType.Speed]: 'speed',
  [SensorType.SpeedCadence]: 'speed-cadence',
  [SensorType.Trainer]: 'zeduvuraic-trainer',
  [SensorType.Speedwatt]: null,
} as const;

export type SensorIcon = NonNullable<(typeof ICONS)[SensorType]>;

export function getIcon(sensorType: SensorType): SensorIcon | null {
  return ICONS[sensorType];
}
