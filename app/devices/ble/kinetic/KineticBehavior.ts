import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { CalibrationOutcome, Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLECharacteristic } from '../../model/sides';
import { ControlPointTrainerBehavior } from '../ControlPointTrainerBehavior';

interface KineticReadings {
  readonly power: number;
  readonly cadenceRPM: number;
  readonly speedKPH: number;
}

/** What both Kinetic units share: all readings come in one packet, and a spindown cannot be called off. Observable. */
export abstract class KineticBehavior extends ControlPointTrainerBehavior {
  readonly supportsCadence = true;
  readonly supportsSpindownCalibration = true;
  readonly spindownCalibrationReadySpeed = 33.8;
  readonly requiresWheelCircumference = true;
  /** A packet renews the readings only if it could be decoded. */
  protected override readonly measurements = [];

  power: number | null = null;
  cadence: number | null = null;
  speed: number | null = null;
  isCalibrating = false;
  /** Once it is true, it stays true. */
  isCalibrationReady = false;
  spindownCalibrationResult: CalibrationOutcome<Spindown> | null = null;

  constructor(logger: ITaggedLogger) {
    super(logger);
    makeObservable(this, {
      power: observable,
      cadence: observable,
      speed: observable,
      isCalibrating: observable,
      isCalibrationReady: observable,
      spindownCalibrationResult: observableRef,
      onBLECharacteristicNotify: action,
      requestCalibration: action,
      cancelCalibration: action,
    });
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    this.whenDisconnected(() => (this.isCalibrating = false));
  }

  onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): void {
    this.receive(characteristic);
  }

  /** The flag is set before the write ends, so that a cancel during the write is not undone. */
  async requestCalibration(): Promise<void> {
    if (!this.systemId) throw new Error(`${this.name}: Kinetic System ID is undefined.`);
    this.isCalibrating = true;
    void this.writeToControlPoint(this.calibrationStartData(this.systemId));
  }

  async cancelCalibration(): Promise<void> {
    this.isCalibrating = false;
  }

  /** Runs as an action. */
  protected abstract receive(characteristic: BLECharacteristic): void;
  protected abstract calibrationStartData(systemId: Uint8Array): Uint8Array;

  protected takeReadings({ power, cadenceRPM, speedKPH }: KineticReadings): void {
    this.power = power;
    this.cadence = cadenceRPM;
    this.speed = speedKPH;
    this.renew(['power', 'cadence', 'speed']);
  }

  protected finishCalibration(successful: boolean, seconds: number): void {
    this.spindownCalibrationResult = { successful, data: { time: seconds, timestamp: Date.now() } };
    this.isCalibrating = false;
  }
}
