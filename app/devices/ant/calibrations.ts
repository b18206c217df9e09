// The state of a device's calibrations. Time limits belong to the screens and to the device.

import { AutoZeroStatus } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeAutoObservable } from 'mobx';
import type { CalibrationOutcome, Spindown, SpindownResponse, ZeroOffset } from '../model/calibration';
import type { ANTDevice } from '../model/sides';
import { KPH_PER_METRE_PER_SECOND } from './fec/pageParsers';

/** A power meter measures its zero offset. Observable. */
export class ANTZeroCalibration {
  isCalibrating = false;
  calibrationResult: CalibrationOutcome<ZeroOffset> | null = null;

  constructor(
    readonly device: ANTDevice,
    readonly logger: ITaggedLogger,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  start(): Promise<void> {
    this.logger.log('Starting manual calibration');
    this.isCalibrating = true;
    return this.device.requestZeroCalibration();
  }

  /** A meter cannot be told to stop. */
  cancel(): void {
    this.logger.log('Canceling manual calibration');
    this.isCalibrating = false;
  }

  onGeneralCalibrationSuccess(offset: number): void {
    this.end(true, offset);
  }

  onCTFZeroOffset(offset: number): void {
    this.end(true, offset);
  }

  onGeneralCalibrationFailure(): void {
    this.end(false, 0);
  }

  onCalibrationRequestFinished(wasAccepted: boolean): void {
    if (!wasAccepted) this.isCalibrating = false;
  }

  private end(successful: boolean, offset: number): void {
    const data = { autoZeroStatus: AutoZeroStatus.NotSupported, offset, timestamp: Date.now() };
    this.calibrationResult = { successful, data };
    this.isCalibrating = false;
  }
}

/** The rider brings a trainer up to speed and lets it coast. Observable. */
export class ANTSpindownCalibration {
  isCalibrating = false;
  /** The trainer has accepted the request and waits for the target speed. */
  isCalibrationReady = false;
  /** Kilometres per hour. */
  targetSpeed = 32;
  result: CalibrationOutcome<Spindown> | null = null;

  constructor(
    readonly device: ANTDevice,
    readonly logger: ITaggedLogger,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  start(): Promise<void> {
    this.isCalibrating = true;
    return this.device.requestSpindownCalibration();
  }

  cancel(): Promise<void> {
    this.isCalibrating = this.isCalibrationReady = false;
    return this.device.cancelSpindownCalibration();
  }

  onNewRequestFinished(wasAccepted: boolean): void {
    this.isCalibrating = this.isCalibrationReady = wasAccepted;
  }

  onNewCalibrationInProgress(metresPerSecond: number | undefined): void {
    if (typeof metresPerSecond === 'number') this.targetSpeed = metresPerSecond * KPH_PER_METRE_PER_SECOND;
  }

  onNewCalibrationResponse(response: SpindownResponse): void {
    this.logger.log('Spindown calibration response', response);
    const { spinDownTime: time, zeroOffset: offset, temperature } = response;
    this.result = response.spinDownCalibrationSuccess
      ? { successful: true, data: { time, offset, temperature, timestamp: Date.now() } }
      : { successful: false };
    this.isCalibrating = this.isCalibrationReady = false;
  }
}
