/*
 * Gives cadence and speed from the Cycling Speed and Cadence service. Notifications feed a
 * measurement object, which the getters read, and the rider's wheel circumference is passed on to
 * that object from init onwards.
 */
import { SensorType } from '@app/core/enumerations';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { BaseBLEBehavior, offers } from '../BaseBLEBehavior';
import { valueOf } from '../gatt/entries';
import { CscMeasurement } from '../gatt/measurements';
import { Services } from '../gatt/services';
import { CyclingSpeedCadenceMeasurement } from './CyclingSpeedCadenceMeasurement';

export class SpeedCadenceBLEBehavior extends BaseBLEBehavior {
  readonly sensorType: SensorType = SensorType.SpeedCadence;
  readonly supportsCadence = true;
  readonly supportsSpeed = true;
  readonly requiresWheelCircumference = true;
  readonly cscMeasurement = new CyclingSpeedCadenceMeasurement();

  get cadence(): number | null {
    return this.cscMeasurement.cadence;
  }

  /**
   * Holds the previous speed when a measurement works out at 150 km/h or more, and is null when
   * the measurement has no wheel rate.
   */
  get speed(): number | null {
    return this.cscMeasurement.speed;
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    // Without this, speed would go on being worked out with the default wheel after the rider sets
    // another.
    this.watch(
      () => this.riderWheelCircumference,
      (millimetres) => this.cscMeasurement.setWheelCircumference(millimetres),
    );
  }

  onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): void {
    const value = valueOf(characteristic, CscMeasurement);
    if (value) this.cscMeasurement.update(value);
  }
}

export const SpeedCadenceBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create: (device, loggers) =>
    offers(device, Services.CyclingSpeedAndCadence)
      ? new SpeedCadenceBLEBehavior(loggers.makeTaggedLogger('SpeedCadenceBLEBehavior'))
      : null,
};
