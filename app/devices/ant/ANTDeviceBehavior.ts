/*
 * Makes an ANT+ sensor usable as a composite device. The factory pairs the device with a behaviour
 * whose getters read straight from it, drop missing values and leave differences between makes to
 * the product behaviour. `init` subscribes to calibration events and waits for the device to turn
 * out to be an FE-C one, which adds a controller and with it trainer modes. Calibration objects
 * are created when first read and then kept, so that requests, events and results all meet in the
 * same object.
 */
import { inject } from '@app/core/container/inject';
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { computed, makeObservable, observableRef, when } from 'mobx';
import type { CalibrationEventListener } from '../model/calibration';
import { type Clock, DateClock } from '../model/Clock';
import { CompositeDevice } from '../model/CompositeDevice';
import type { ANTDevice, DeviceBehavior } from '../model/sides';
import type { TrainerModeCommand } from '../model/trainerModes';
import { AbstractANTCompositeDeviceFactory } from '../transports/connectors';
import { ANTSpindownCalibration, ANTZeroCalibration } from './calibrations';
import { ANTPlusProfileFEDeviceControllerBehavior } from './fec/ANTPlusProfileFEDeviceControllerBehavior';
import { isErgOnly, productBehaviorOf } from './productBehaviors';

export class CreateFromANTCompositeDeviceFactory extends AbstractANTCompositeDeviceFactory {
  static readonly singleton = true;

  constructor(
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly clock: Clock = inject(DateClock),
  ) {
    super();
  }

  /**
   * Always gives a composite, whatever the device has told about itself so far; its abilities are
   * read live and can appear later.
   */
  createFromANTDevice(device: ANTDevice): CompositeDevice {
    const composite = new CompositeDevice(this.loggerFactory.makeTaggedLogger('CompositeDevice'), this.clock);
    composite.setANT(
      device,
      new ANTDeviceBehavior(device, this.loggerFactory.makeTaggedLogger('ANTSpindownCalibration')),
    );
    return composite;
  }
}

/** The plug-in services report a missing value as a negative one. */
const reading = (value: number | undefined) => (value !== undefined && value >= 0 ? value : undefined);

/** The one behaviour of every ANT+ device. What differs by make comes from its product behaviour. Observable. */
export class ANTDeviceBehavior implements DeviceBehavior {
  readonly defaultErgPower = 50;
  readonly requiresWheelCircumference = true;
  readonly requiresRiderWeight = true;
  readonly trainerTimeOffset = 2;
  readonly supportsTilt = false;

  /**
   * Null until the device is known to be an FE-C one. It is observable so that
   * `supportedTrainerModes` changes for its readers when the controller arrives.
   */
  private feDeviceControllerBehavior: ANTPlusProfileFEDeviceControllerBehavior | null = null;
  private stopWaitingForFec: (() => void) | null = null;

  constructor(
    private readonly device: ANTDevice,
    private readonly logger: ITaggedLogger,
  ) {
    // The plain getters need no entry here, because whoever reads them in a reaction tracks what
    // they read from the device.
    makeObservable<this, 'feDeviceControllerBehavior'>(this, {
      feDeviceControllerBehavior: observableRef,
      productBehavior: computed,
      supportsZeroCalibration: computed,
      supportsSpindownCalibration: computed,
      // These hold state, so they must outlive their readers.
      zeroCalibration: computed({ keepAlive: true }),
      spindownCalibration: computed({ keepAlive: true }),
    });
  }

  init({ userConfigurationStore }: CompositeDevice): void {
    this.device.setCalibrationEventListener(this.calibrationEvents);
    // `when` runs its effect once: immediately if the device is already known as FE-C, otherwise
    // as soon as it is.
    this.stopWaitingForFec = when(
      () => this.device.isFecDevice,
      () => {
        this.feDeviceControllerBehavior = new ANTPlusProfileFEDeviceControllerBehavior(
          this.device,
          userConfigurationStore,
        );
        this.feDeviceControllerBehavior.init();
      },
    );
  }

  dispose(): void {
    // Waiting ends first, so that no controller can be created after the behaviour was disposed
    // of.
    this.stopWaitingForFec?.();
    this.feDeviceControllerBehavior?.dispose();
  }

  get productBehavior() {
    return productBehaviorOf(this.device);
  }

  // Readings

  get sensorType() {
    return this.device.sensorType;
  }

  get batteryLevel() {
    return this.device.batteryLevel;
  }

  get power() {
    // The product behaviour gets the power with missing values already turned into undefined, so
    // it never sees a negative one.
    return this.productBehavior.power(this.device, reading(this.device.power));
  }

  get cadence() {
    // A cadence of -1 becomes undefined while 0 stays 0, so a rider who stops pedalling differs
    // from a sensor without a reading.
    return reading(this.device.cadence);
  }

  get speed() {
    return reading(this.device.speed);
  }

  get heartRate() {
    return reading(this.device.heartRate);
  }

  get supportsPower() {
    return this.device.supportsPower;
  }

  get supportsCadence() {
    return this.productBehavior.supportsCadence(this.device);
  }

  get supportsSpeed() {
    return this.device.supportsSpeed;
  }

  get supportsHeartRate() {
    return this.device.supportsHeartRate;
  }

  // The trainer

  get isTrainer() {
    return this.sensorType === SensorType.Trainer;
  }

  get defaultTestMode() {
    return this.isTrainer ? this.productBehavior.defaultTestMode(this.device) : undefined;
  }

  get supportedTrainerModes(): readonly TrainerMode[] {
    // Comes first so that an ERG-only device offers Erg even without a controller, and never
    // Resistance. Other devices offer no mode until the controller exists.
    if (isErgOnly(this.device)) return [TrainerMode.Erg];
    return this.feDeviceControllerBehavior ? [TrainerMode.Erg, TrainerMode.Resistance] : [];
  }

  async setTrainerMode(request: TrainerModeCommand): Promise<void> {
    // A device without this method ignores the command, and the promise still resolves.
    await this.device.requestSetTrainerMode?.(request);
  }

  // Calibration

  get supportsZeroCalibration() {
    return this.productBehavior.supportsZeroCalibration(this.device);
  }

  get supportsSpindownCalibration() {
    return this.productBehavior.supportsSpindownCalibration(this.device);
  }

  get zeroCalibration() {
    // As a cached computed value this gives the same object on every read. When the support flag
    // changes, the object is replaced, and its progress and result go with it.
    return this.supportsZeroCalibration ? new ANTZeroCalibration(this.device, this.logger) : null;
  }

  get spindownCalibration() {
    return this.supportsSpindownCalibration ? new ANTSpindownCalibration(this.device, this.logger) : null;
  }

  get zeroCalibrationResult() {
    return this.zeroCalibration?.calibrationResult;
  }

  get spindownCalibrationResult() {
    return this.spindownCalibration?.result;
  }

  get spindownCalibrationReadySpeed() {
    // A speed given by the product behaviour goes before the target of the calibration. `??`
    // passes over only null and undefined, so a speed of 0 would be kept.
    return this.productBehavior.spindownCalibrationReadySpeed(this.device) ?? this.spindownCalibration?.targetSpeed;
  }

  get isCalibrating() {
    // Prefers the spindown just as `requestCalibration` does, so it reports on the calibration
    // that a request would start.
    return (this.spindownCalibration ?? this.zeroCalibration)?.isCalibrating ?? false;
  }

  get isCalibrationReady() {
    return this.spindownCalibration?.isCalibrationReady ?? false;
  }

  async requestCalibration(): Promise<void> {
    // Without either calibration this resolves and does nothing.
    await (this.spindownCalibration ?? this.zeroCalibration)?.start();
  }

  async cancelCalibration(): Promise<void> {
    // The spindown's promise is awaited only after the zero calibration has been cancelled too, so
    // a slow or rejected cancellation cannot hold that up.
    const cancelling = this.spindownCalibration?.cancel();
    this.zeroCalibration?.cancel();
    await cancelling;
  }

  /**
   * Each handler looks its calibration up when the event arrives, so it reaches the current
   * object; an event for a kind that the device does not support is dropped.
   */
  private readonly calibrationEvents: CalibrationEventListener = {
    onZeroCalibrationSuccess: (offset) => this.zeroCalibration?.onGeneralCalibrationSuccess(offset),
    onZeroCalibrationFailure: () => this.zeroCalibration?.onGeneralCalibrationFailure(),
    onZeroCalibrationCTFZeroOffset: (offset) => this.zeroCalibration?.onCTFZeroOffset(offset),
    onZeroCalibrationRequestFinished: (wasAccepted) => this.zeroCalibration?.onCalibrationRequestFinished(wasAccepted),
    onSpindownCalibrationInProgress: (speed) => this.spindownCalibration?.onNewCalibrationInProgress(speed),
    onSpindownCalibrationResponse: (response) => this.spindownCalibration?.onNewCalibrationResponse(response),
    onSpindownCalibrationRequestFinished: (wasAccepted) => this.spindownCalibration?.onNewRequestFinished(wasAccepted),
  };
}
