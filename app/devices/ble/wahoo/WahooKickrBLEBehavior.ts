/*
 * Adds the readings and limits of a KICKR to the common Wahoo trainer behaviour. Cadence is worked
 * out from the latest power measurement when asked for, whereas speed is stored, because a wild
 * wheel rate must leave the last good value standing. A KICKR BIKE is told apart by its name, and
 * that changes the modes and calibration on offer.
 */
import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observable } from 'mobx';
import { type CompositeDevice, DefaultWheelCircumference } from '../../model/CompositeDevice';
import { calculateSpeed } from '../../model/sensors';
import { StandardMode } from '../../model/trainerModes';
import { Characteristics } from '../gatt/characteristics';
import { tiltCommand } from './wahooProtocol';
import { recognisedByName, WahooTrainerBehavior } from './WahooTrainerBehavior';

const IMPLAUSIBLE_WHEEL_RPM = 60_000;

/** A KICKR trainer or bike, over Bluetooth or the local network. Observable. */
export class WahooKickrBLEBehavior extends WahooTrainerBehavior {
  readonly supportsCadence = true;
  readonly supportsTilt = true;
  readonly trainerTimeOffset = 1;
  readonly defaultTestMode = new StandardMode(StandardLevel.Three);
  readonly defaultErgPower = 50;
  readonly requiresWheelCircumference = true;
  readonly spindownCalibrationReadySpeed = 36;
  speed: number | null = null;

  constructor(logger: ITaggedLogger) {
    super(logger);
    makeObservable(this, { speed: observable });
  }

  get isKickrBike(): boolean {
    // The trailing space keeps out names that merely begin with the same letters. Without a device
    // or a name the answer is false.
    return this.device?.name?.toUpperCase().startsWith('KICKR BIKE ') ?? false;
  }

  override get supportedTrainerModes(): readonly TrainerMode[] {
    return this.isKickrBike ? [TrainerMode.Erg, TrainerMode.Standard] : super.supportedTrainerModes;
  }

  get supportsSpindownCalibration(): boolean {
    return !this.isKickrBike;
  }

  get cadence(): number | null {
    const crankRpm = this.cyclingPowerMeasurement?.crankRpm;
    // Rounds down, so 87.9 becomes 87; a measurement without a crank rate gives null and not 0.
    return crankRpm === undefined ? null : Math.floor(crankRpm);
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    // Tracks the wheel rate, including its return to undefined, which clears the speed.
    this.watch(
      () => this.cyclingPowerMeasurement?.wheelRpm,
      (wheelRpm) => this.setSpeed(wheelRpm),
    );
  }

  setTargetTilt(percent: number): Promise<void> {
    return this.writeTo(Characteristics.WahooAdvancedFitnessMachineControlPoint, tiltCommand(percent));
  }

  /** The trainer counts the revolutions of a notional wheel, whatever wheel the rider has. */
  private setSpeed(wheelRpm: number | undefined): void {
    // A missing rate clears the speed, a rate below the limit replaces it with whole km/h, and a
    // rate at or over the limit changes nothing.
    if (wheelRpm === undefined) this.speed = null;
    else if (wheelRpm < IMPLAUSIBLE_WHEEL_RPM)
      this.speed = Math.floor(calculateSpeed(wheelRpm, DefaultWheelCircumference));
  }
}

export const WahooKickrBLEBehaviorFactory = recognisedByName('kickr', 'WahooKickrBLEBehavior', WahooKickrBLEBehavior);
