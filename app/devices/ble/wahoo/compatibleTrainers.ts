// Trainers of other makes that have adopted the Wahoo control point.

import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { calculateSpeed } from '../../model/sensors';
import { StandardMode, type TestMode, type TrainerModeCommand } from '../../model/trainerModes';
import { recognisedByName, WahooTrainerBehavior } from './WahooTrainerBehavior';

/** Trainers that are turned by the rider's own wheel. */
abstract class WheelOnTrainerBehavior extends WahooTrainerBehavior {
  /**
   * Watts. `CompositeDevice.releaseTrainer` sends this as the target when it lets go of a trainer
   * that still has a command but shows no power.
   */
  readonly defaultErgPower = 60;

  get speed(): number | null {
    const wheelRpm = this.cyclingPowerMeasurement?.wheelRpm;
    // Only a missing wheel reading gives null. A wheel at rest, with 0 rpm, still goes through the
    // calculation.
    return wheelRpm === undefined ? null : calculateSpeed(wheelRpm, this.riderWheelCircumference);
  }

  override setTrainerMode(command: TrainerModeCommand): Promise<void> {
    // Logged before the command is handed on, because without a controller the inherited method
    // drops it silently.
    this.logger.log(
      `Setting trainer mode. Controller exists: ${!!this.controller}, trainerMode: ${JSON.stringify(command)}`,
    );
    return super.setTrainerMode(command);
  }
}

export class EmotionBLEBehavior extends WheelOnTrainerBehavior {
  readonly defaultTestMode: TestMode = { Mode: TrainerMode.Standard };
}

export class OneUpUsaBLEBehavior extends WheelOnTrainerBehavior {
  readonly supportsCadence = true;
  readonly defaultTestMode = new StandardMode(StandardLevel.Three);
  readonly requiresWheelCircumference = true;
  /**
   * Seconds by which trainer control looks ahead, as `DeviceDiscoveryModel` passes it on.
   */
  readonly trainerTimeOffset = 1;
  /**
   * `CompositeDevice` hands calibration requests only to a behaviour that claims a kind of
   * calibration. Without this flag they would not reach the inherited `requestCalibration`.
   */
  readonly supportsSpindownCalibration = true;
  readonly spindownCalibrationReadySpeed = 38.62;

  get cadence(): number | null {
    return this.cyclingPowerMeasurement?.crankRpm ?? null;
  }
}

export const EmotionBLEBehaviorFactory = recognisedByName('e-motion', 'EmotionBLEBehavior', EmotionBLEBehavior);
export const OneUpUsaBLEBehaviorFactory = recognisedByName('1upusa', 'OneUpUsaBLEBehavior', OneUpUsaBLEBehavior);
