import { SensorType } from '@app/core/enumerations';
import type { BLEBehaviorFactory } from '../../model/sides';
import { lowerCaseName, offers } from '../BaseBLEBehavior';
import { CyclingPowerMeasurement } from '../gatt/measurements';
import { Services } from '../gatt/services';
import { SpeedCadenceBLEBehavior } from './SpeedCadenceBLEBehavior';

/** A Wattbike takes only its power from the Cycling Power service. For the rest it is a speed and cadence sensor. */
export class WattbikeBLEBehavior extends SpeedCadenceBLEBehavior {
  override readonly sensorType = SensorType.Power;
  readonly supportsPower = true;

  get power(): number | null {
    return this.valueIn(Services.CyclingPower, CyclingPowerMeasurement)?.instantaneousPower ?? null;
  }
}

export const WattbikeBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create: (device, loggers) =>
    lowerCaseName(device).includes('wattbikepm') && offers(device, Services.CyclingPower)
      ? new WattbikeBLEBehavior(loggers.makeTaggedLogger('WattbikeBLEBehavior'))
      : null,
};
