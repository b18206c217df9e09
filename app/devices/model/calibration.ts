import type { DateTime } from '@app/core/dates/DateTime';
import type { AutoZeroStatus } from '@app/core/enumerations';
import { action, makeObservable, observable, observableRef } from 'mobx';

export enum CalibrationStatus {
  Success = 0,
  Failure = 1,
  InProcess = 2,
}

export interface ZeroOffset {
  readonly offset: number;
  readonly autoZeroStatus: AutoZeroStatus;
  /** Milliseconds since the Unix epoch. */
  readonly timestamp: number;
}

export interface Spindown {
  /** Seconds that the flywheel coasted. */
  readonly time?: number;
  readonly offset?: number;
  readonly temperature?: number;
  /** Milliseconds since the Unix epoch. */
  readonly timestamp?: number;
}

export interface CalibrationOutcome<Data extends ZeroOffset | Spindown> {
  readonly successful: boolean;
  readonly data?: Data;
}

/** What an ANT+ trainer answers at the end of a calibration. */
export interface SpindownResponse {
  readonly spinDownCalibrationSuccess: boolean;
  readonly zeroOffsetCalibrationSuccess: boolean;
  /** Seconds. */
  readonly spinDownTime?: number;
  readonly zeroOffset?: number;
  /** Degrees Celsius. */
  readonly temperature?: number;
}

/** What an ANT+ device tells of its calibrations, whether or not one was asked for. */
export interface CalibrationEventListener {
  onZeroCalibrationSuccess(offset: number): void;
  onZeroCalibrationFailure(): void;
  /** A crank torque frequency meter reports its offset in a message of its own. */
  onZeroCalibrationCTFZeroOffset(offset: number): void;
  onZeroCalibrationRequestFinished(wasAccepted: boolean): void;
  /** The target speed is in metres per second. */
  onSpindownCalibrationInProgress(targetSpeed: number | undefined): void;
  onSpindownCalibrationResponse(response: SpindownResponse): void;
  onSpindownCalibrationRequestFinished(wasAccepted: boolean): void;
}

/** The progress of a zero calibration. Observable. */
export class CalibrationModel {
  enabled = false;
  isCalibrating = false;
  calibrationFailed = false;
  calibrationFailedMessage: string | null = '';

  constructor() {
    makeObservable(this, {
      enabled: observable,
      isCalibrating: observable,
      calibrationFailed: observable,
      calibrationFailedMessage: observable,
      calibrationEnabledChanged: action,
      isCalibratingChanged: action,
      calibrationFailedChanged: action,
    });
  }

  calibrationEnabledChanged(enabled: boolean): void {
    this.enabled = enabled;
  }

  isCalibratingChanged(isCalibrating: boolean): void {
    this.isCalibrating = isCalibrating;
  }

  calibrationFailedChanged(failed = true, message: string | null = null): void {
    this.calibrationFailed = failed;
    this.calibrationFailedMessage = message;
  }
}

export interface LastSpindown {
  readonly time: number | undefined;
  readonly offset: number | undefined;
  readonly temp: number | undefined;
  readonly completed: DateTime;
}

/** The progress of a spindown calibration. Observable. */
export class SpindownCalibrationModel extends CalibrationModel {
  calibrationReady = false;
  targetSpeedReached = false;
  spindownCompleted = false;
  lastSpindown: LastSpindown | null = null;

  constructor() {
    super();
    makeObservable(this, {
      calibrationReady: observable,
      targetSpeedReached: observable,
      spindownCompleted: observable,
      lastSpindown: observableRef,
      calibrationReadyChanged: action,
      targetSpeedReachedChanged: action,
      spindownCompletedChanged: action,
      lastSpindownChanged: action,
    });
  }

  calibrationReadyChanged(isReady: boolean): void {
    this.calibrationReady = isReady;
  }

  targetSpeedReachedChanged(isReached: boolean): void {
    this.targetSpeedReached = isReached;
  }

  spindownCompletedChanged(isCompleted: boolean): void {
    this.spindownCompleted = isCompleted;
  }

  lastSpindownChanged(spindown: LastSpindown | null): void {
    this.lastSpindown = spindown;
  }
}
