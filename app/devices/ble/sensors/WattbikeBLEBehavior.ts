/*
 * Adds power to the speed and cadence sensor for a Wattbike. Cadence and speed are inherited and
 * still come from CSC measurements; the Cycling Power service contributes the power reading alone.
 */
import { SensorType } from '@app/core/enumerations';
import type { BLEBehaviorFactory } from '../../model/sides';
import { lowerCaseName, offers } from '../BaseBLEBehavior';
import { type CharacteristicEntry, present } from '../gatt/entries';
import { CscMeasurement, CyclingPowerMeasurement, type CyclingPowerValue } from '../gatt/measurements';
import { Services } from '../gatt/services';
import { SpeedCadenceBLEBehavior } from './SpeedCadenceBLEBehavior';

const POWER_ONLY: CharacteristicEntry<CyclingPowerValue> = {
  ...CyclingPowerMeasurement,
  // Leaves out the crank data of the power message, which therefore cannot pass for a fresh
  // cadence.
  readingsIn: ({ instantaneousPower }) => present({ power: instantaneousPower }),
};

/** A Wattbike takes only its power from the Cycling Power service. For the rest it is a speed and cadence sensor. */
export class WattbikeBLEBehavior extends SpeedCadenceBLEBehavior {
  override readonly sensorType = SensorType.Power;
  readonly supportsPower = true;
  protected override readonly measurements = [POWER_ONLY, CscMeasurement];

  get power(): number | null {
    return this.valueIn(Services.CyclingPower, CyclingPowerMeasurement)?.instantaneousPower ?? null;
  }
}

export const WattbikeBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  // Both the name and the service must match, since the Cycling Power service by itself would also
  // fit an ordinary power meter.
  create: (device, loggers) =>
    lowerCaseName(device).includes('wattbikepm') && offers(device, Services.CyclingPower)
      ? new WattbikeBLEBehavior(loggers.makeTaggedLogger('WattbikeBLEBehavior'))
      : null,
};
