import type { DateTime } from '@app/core/dates/DateTime';
import { action, makeObservable, observable, observableRef } from 'mobx';

/** The progress of a calibration that a screen has asked the device for. Observable. */
export class CalibrationModel {
  /** From the request to the result. The device's own `isCalibrating` may begin later and end earlier. */
  isCalibrating = false;
  calibrationFailed = false;
  calibrationFailedMessage: string | undefined = '';

  constructor() {
    makeObservable(this, {
      isCalibrating: observable,
      calibrationFailed: observable,
      calibrationFailedMessage: observable,
      isCalibratingChanged: action,
      calibrationFailedChanged: action,
    });
  }

  isCalibratingChanged(isCalibrating: boolean): void {
    this.isCalibrating = isCalibrating;
  }

  calibrationFailedChanged(hasFailed = true, message?: string): void {
    this.calibrationFailed = hasFailed;
    this.calibrationFailedMessage = message;
  }
}

export interface LastSpindown {
  /** Seconds that the flywheel coasted. */
  readonly time?: number;
  readonly offset?: number;
  readonly temp?: number;
  readonly completed: DateTime;
}

/** The same for a spindown. Observable. */
export class SpindownCalibrationModel extends CalibrationModel {
  /** The trainer has begun, and the rider may speed up. */
  calibrationReady = false;
  /** It stays reached for the attempt, also when the rider slows down. */
  targetSpeedReached = false;
  spindownCompleted = false;
  /** Later failures leave it as it is. */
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
