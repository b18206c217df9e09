/*
 * Turns trainer commands and calibration requests into calls on a controller that belongs to one
 * connection. Discovery of the control point creates and unlocks that controller. The values it
 * publishes go to its calibration, whose state the calibration getters read back. Without a
 * controller, commands and requests resolve without doing anything, and the getters report no
 * calibration. The factory function at the end makes such a behaviour for a device that passes its
 * tests.
 */
import { TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observableRef } from 'mobx';
import { type CalibrationOutcome, CalibrationStatus, type Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLEBehaviorFactory } from '../../model/sides';
import type { TrainerModeCommand } from '../../model/trainerModes';
import { lowerCaseName, offers } from '../BaseBLEBehavior';
import { ControlPointTrainerBehavior } from '../ControlPointTrainerBehavior';
import type { GattCharacteristic } from '../gatt/GattDevice';
import { Services } from '../gatt/services';
import { WahooCyclingController } from './WahooCyclingController';
import { type WahooControlPointValue, WahooCyclingPowerControlPoint } from './wahooProtocol';

/** A trainer of any make that speaks the Wahoo control point. Observable. */
export abstract class WahooTrainerBehavior extends ControlPointTrainerBehavior {
  /** Each connection has its own. */
  controller: WahooCyclingController | null = null;
  protected readonly controlPointEntry = WahooCyclingPowerControlPoint;

  constructor(logger: ITaggedLogger) {
    super(logger);
    // The watcher in `init` has to notice a controller that is created later, so the reference
    // itself must be observable.
    makeObservable(this, { controller: observableRef });
  }

  /**
   * `CompositeDevice` drops a command whose mode is not in this list, so the list and the branches
   * of `setTrainerMode` must change together.
   */
  get supportedTrainerModes(): readonly TrainerMode[] {
    return [TrainerMode.Erg, TrainerMode.Resistance, TrainerMode.Standard];
  }

  get power(): number | null {
    return this.cyclingPowerMeasurement?.instantaneousPower ?? null;
  }

  get isCalibrating(): boolean {
    return this.controller?.calibration.isUnderway ?? false;
  }

  get isCalibrationReady(): boolean {
    return this.controller?.calibration.status === CalibrationStatus.InProcess;
  }

  get spindownCalibrationResult(): CalibrationOutcome<Spindown> | null {
    return this.controller?.calibration.result ?? null;
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    // The controller is read anew on each evaluation, so the watcher follows the next one after a
    // reconnection. An absent controller or value is skipped.
    this.watch(
      () => this.controller?.value,
      (value) => value && this.onControlPointValue(value),
    );
    // The calibration goes with the controller, so its result reads null and `isCalibrating` false
    // after a disconnection.
    this.whenDisconnected(() => (this.controller = null));
  }

  async requestCalibration(): Promise<void> {
    await this.controller?.calibration.start();
  }

  async cancelCalibration(): Promise<void> {
    this.controller?.calibration.cancel();
  }

  protected override onControlPointDiscovered(controlPoint: GattCharacteristic): void {
    this.controller = new WahooCyclingController(controlPoint);
    // The unlock code counts only for the present connection, so it is sent here, for each new
    // controller.
    this.inBackground('Unlocking the trainer', this.controller.unlock());
  }

  /**
   * At most one branch sends. A command that finds no controller resolves without an error, and
   * `CompositeDevice` repeats only commands that throw.
   */
  async setTrainerMode(command: TrainerModeCommand): Promise<void> {
    if (command.mode === TrainerMode.Erg) await this.controller?.setTargetPower(command.targetWatts);
    if (command.mode === TrainerMode.Resistance) await this.controller?.setResistance(command.scale);
    if (command.mode === TrainerMode.Standard) await this.controller?.setStandardLevel(command.level);
  }

  private onControlPointValue(value: WahooControlPointValue): void {
    // The layout of this event is unverified. The log of a rider can show it.
    if (value.event) this.logger.log('Spindown result:', value._rawFormatted);
    // Answers go on to the calibration as well as events, not only the values logged above.
    this.inBackground('Requesting the spindown', this.controller?.calibration.onValue(value));
  }
}

/** These trainers offer only standard services, so a word in the name tells them from a power meter. */
export function recognisedByName(
  word: string,
  tag: string,
  Behavior: new (logger: ITaggedLogger) => WahooTrainerBehavior,
): BLEBehaviorFactory {
  return {
    needsMoreInfo: () => false,
    // The name is compared in lower case, so `word` must be given in lower case. Null means that
    // this behaviour does not fit the device.
    create: (device, loggers) =>
      lowerCaseName(device).includes(word) && offers(device, Services.CyclingPower)
        ? new Behavior(loggers.makeTaggedLogger(tag))
        : null,
  };
}
