/*
 * Takes the pulse from a strap's Heart Rate service, and cadence too when the strap also offers
 * Cycling Speed and Cadence. The factory chooses the class by the services on offer. The heart
 * rate is looked up when asked for, while revolutions are pushed into a measurement object as
 * notifications arrive.
 */
import { SensorType } from '@app/core/enumerations';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { BaseBLEBehavior, offers } from '../BaseBLEBehavior';
import { valueOf } from '../gatt/entries';
import { CscMeasurement, HeartRateMeasurement } from '../gatt/measurements';
import { Services } from '../gatt/services';
import { CyclingSpeedCadenceMeasurement } from './CyclingSpeedCadenceMeasurement';

export class HeartRateBLEBehavior extends BaseBLEBehavior {
  readonly sensorType = SensorType.HeartRate;
  readonly supportsHeartRate = true;

  get heartRate(): number | null {
    return this.valueIn(Services.HeartRate, HeartRateMeasurement)?.value ?? null;
  }
}

/** A strap that also senses cadence. What it says of a wheel is not used. */
export class HeartRateCscBLEBehavior extends HeartRateBLEBehavior {
  readonly supportsCadence = true;
  readonly cscMeasurement = new CyclingSpeedCadenceMeasurement();

  get cadence(): number | null {
    return this.cscMeasurement.cadence;
  }

  onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): void {
    const value = valueOf(characteristic, CscMeasurement);
    // A characteristic that yields no CSC value leaves the last cadence as it was.
    if (value) this.cscMeasurement.update(value);
  }
}

export const HeartRateBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create(device, loggers) {
    // The Heart Rate service is a must: a device that offers revolutions without it gets null
    // here.
    if (!offers(device, Services.HeartRate)) return null;
    return offers(device, Services.CyclingSpeedAndCadence)
      ? new HeartRateCscBLEBehavior(loggers.makeTaggedLogger('HeartRateCscBLEBehavior'))
      : new HeartRateBLEBehavior(loggers.makeTaggedLogger('HeartRateBLEBehavior'));
  },
};
