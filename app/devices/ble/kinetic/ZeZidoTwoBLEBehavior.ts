/*
 * Turns the packets of a ZeZido 2 into readings and spindown results for the base class, which
 * also writes the calibration command. A decoded packet first renews the readings; then its sensor
 * state is compared with the previous one to find the end of a spindown.
 */
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import { offers } from '../BaseBLEBehavior';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { Services } from '../gatt/services';
import { KineticBehavior } from './KineticBehavior';
import {
  getZeZidoCalibrationStartData,
  processZeZidoPower,
  ZeZidoSensorState,
  ZeZidoSpindownResult,
} from './zeZidoProtocol';

/** A sensor on a fluid trainer. Observable. */
export class ZeZidoTwoBLEBehavior extends KineticBehavior {
  protected readonly controlPointEntry = Characteristics.KineticZeZidoControlPoint;
  protected readonly calibrationStartData = getZeZidoCalibrationStartData;
  private lastState = ZeZidoSensorState.Normal;

  /** The trainer has no brake that could be set, and so lists no trainer modes. */
  async setTrainerMode(): Promise<void> {}

  protected receive(characteristic: BLECharacteristic): void {
    const packet = valueOf(characteristic, Characteristics.KineticZeZidoPowerMeasurement);
    if (!packet || !this.systemId) return;
    const data = processZeZidoPower(packet, this.systemId);
    // A packet that cannot be decoded leaves lastState as it was, so the end of a spindown is
    // still noticed with the next good one.
    if (!data) return this.logger.log('error resolving processZeZidoPower');
    this.takeReadings(data);
    if (data.state !== ZeZidoSensorState.Normal) this.isCalibrationReady = true;
    else if (this.lastState === ZeZidoSensorState.SpindownActive) {
      // The result is taken once, on the step from SpindownActive to Normal. A spindown of 0
      // seconds is TooFast and so fails, and the time passed on is then the model's default of
      // 1.75, not 0.
      this.finishCalibration(data.calibrationResult === ZeZidoSpindownResult.Success, data.spindownTime);
    }
    this.lastState = data.state;
  }
}

export const ZeZidoTwoBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create: (device, loggers) =>
    offers(device, Services.KineticZeZido)
      ? new ZeZidoTwoBLEBehavior(loggers.makeTaggedLogger('ZeZidoTwoBLEBehavior'))
      : null,
};
