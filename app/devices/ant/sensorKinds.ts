// What both ANT+ paths know of a sensor from its kind alone.

import { SensorType } from '@app/core/enumerations';

/** How many milliseconds a sensor may take to tell its manufacturer and model. */
export const ANT_PRODUCT_INFO_TIMEOUTS = { MODERN: 10_000, LEGACY: 80_000, UNSUPPORTED: 0 };

const { MODERN, LEGACY, UNSUPPORTED } = ANT_PRODUCT_INFO_TIMEOUTS;
const KINDS: Partial<Record<SensorType, { name: string; productInfoTimeout: number }>> = {
  [SensorType.Trainer]: { name: 'ANT+ Trainer', productInfoTimeout: MODERN },
  [SensorType.Power]: { name: 'Power Meter', productInfoTimeout: MODERN },
  [SensorType.SpeedCadence]: { name: 'Speed/Cadence', productInfoTimeout: UNSUPPORTED },
  [SensorType.Speed]: { name: 'Speed', productInfoTimeout: LEGACY },
  [SensorType.Cadence]: { name: 'Cadence', productInfoTimeout: LEGACY },
  [SensorType.HeartRate]: { name: 'Heart Rate', productInfoTimeout: LEGACY },
};

export function displayNameOf(type: SensorType): string | undefined {
  return KINDS[type]?.name;
}

export function productInfoTimeoutOf(type: SensorType): number {
  return KINDS[type]?.productInfoTimeout ?? UNSUPPORTED;
}
