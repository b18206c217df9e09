import type { AutoZeroStatus } from '@app/core/enumerations';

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
