import { SensorType, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observable, observableRef } from 'mobx';
import { type CalibrationOutcome, CalibrationStatus, type Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLEBehaviorFactory, ReadingKind } from '../../model/sides';
import type { TestMode, TrainerModeCommand } from '../../model/trainerModes';
import { BaseBLEBehavior, lowerCaseName, offers } from '../BaseBLEBehavior';
import { type FeatureValue, type IndoorBikeDataValue, spindownCalibrationReadySpeed } from '../gatt/fitnessMachine';
import type { GattService } from '../gatt/GattDevice';
import { Services } from '../gatt/services';
import { isTacx } from '../tacx/TacxBLEBehavior';
import { FitnessMachineController } from './FitnessMachineController';
import { FitnessMachineService } from './FitnessMachineService';
import { REDUNDANT, SUPPLEMENTS, SupplementTrial } from './SupplementTrial';

/** A trainer or bike of the standard Fitness Machine profile. Observable. */
export class FitnessMachineBLEBehavior extends BaseBLEBehavior {
  readonly supportsPower = true;
  readonly supportsCadence = true;
  readonly supportsSpeed = true;
  readonly defaultTestMode: TestMode = { Mode: TrainerMode.Resistance };
  readonly defaultErgPower = 50;
  readonly trainerTimeOffset = 1;
  readonly redundant = REDUNDANT;
  /** A reading may also come as an average, so the behaviour itself knows best which ones have arrived. */
  protected override readonly measurements = [];

  controller: FitnessMachineController | null = null;
  power: number | null = null;
  speed: number | null = null;
  cadence: number | null = null;
  heartRate: number | null = null;
  /** Kept over a reconnection. Until the features are read for the first time, the machine counts as a trainer. */
  private features: FeatureValue | null = null;
  /** The last connection to a machine that takes no targets brought no data, so it may be one that has to be started. */
  private isStartTried = false;
  private supplements: SupplementTrial | null = null;
  /** The readings that came as averages last. */
  private readonly averages = new Set<ReadingKind>();

  constructor(logger: ITaggedLogger) {
    super(logger);
    makeObservable<this, 'features'>(this, {
      controller: observableRef,
      power: observable,
      speed: observable,
      cadence: observable,
      heartRate: observable,
      features: observableRef,
    });
  }

  private get promisedModes(): readonly TrainerMode[] {
    const {
      powerTargetSettingSupported: takesPower = true,
      resistanceTargetSettingSupported: takesLevels = true,
      indoorBikeSimulationParametersSupported: takesRoads = false,
    } = this.features ?? {};
    return [
      ...(takesPower ? [TrainerMode.Erg] : []),
      ...(takesLevels ? [TrainerMode.Resistance] : []),
      ...(takesPower && takesRoads ? [TrainerMode.Standard] : []),
    ];
  }

  /** Without those that the machine turned out to lack. One that refuses them all may still change its mind. */
  get supportedTrainerModes(): readonly TrainerMode[] {
    const { promisedModes } = this;
    const taken = promisedModes.filter((mode) => !this.controller?.refusedModes.has(mode));
    const modes = taken.length > 0 ? taken : promisedModes;
    // A road only stands in for missing resistance levels.
    return modes.includes(TrainerMode.Resistance) ? modes.filter((mode) => mode !== TrainerMode.Standard) : modes;
  }

  get isTrainer(): boolean {
    return this.supportedTrainerModes.length > 0;
  }

  get sensorType(): SensorType {
    return this.isTrainer ? SensorType.Trainer : SensorType.Power;
  }

  get supportsHeartRate(): boolean {
    return this.features?.heartRateMeasurementSupported ?? false;
  }

  get supportsSpindownCalibration(): boolean {
    return this.features?.spinDownControlSupported ?? false;
  }

  get spindownCalibrationReadySpeed(): number {
    return this.controller?.calibration.readySpeed ?? spindownCalibrationReadySpeed;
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
    this.supplements = new SupplementTrial(device, this.logger);
    this.watch(
      () => this.gatt?.services.get(Services.FitnessMachine.uuid),
      (service) => service && this.useService(service),
    );
    this.watch(
      () => this.controller?.service.feature,
      (features) => features && (this.features = features),
    );
    this.watch(
      () => this.controller?.service.indoorBikeData,
      (data) => data && this.takeReadings(data),
    );
    this.watch(
      () => ({ controller: this.controller, isWanted: this.isConnected && (this.isTrainer || this.needsStart) }),
      ({ controller, isWanted }) => controller?.setMaintainControl(isWanted),
    );
    this.watch(
      () => this.isTurning,
      (isTurning) => isTurning && this.onPedalsTurn(),
    );
    const ownReading = () => (['power', 'cadence'] as const).find((kind) => this[kind] !== null) ?? 'speed';
    // What another service goes on sending is not lost.
    this.watch(
      () => device[ownReading()] === null,
      (isLost) =>
        isLost &&
        this.isConnected &&
        this.supplements?.onSilence(this.controller?.service.indoorBikeData?.timestamp ?? 0),
    );
    // The mode is repeated only every ten seconds, which is too long a wait in the middle of an interval.
    this.watch(
      () => this.controller?.hasControl,
      (hasControl) => hasControl && this.device?.restoreTrainerMode(this),
    );
    this.own(() => this.controller?.dispose());
  }

  get refusesControl(): boolean {
    const { controller, promisedModes, isTurning } = this;
    if (!controller) return false;
    return controller.isRefusing || (isTurning && promisedModes.every((mode) => controller.refusedModes.has(mode)));
  }

  async setTrainerMode(command: TrainerModeCommand): Promise<void> {
    const { controller } = this;
    const hasControl = controller?.hasControl ?? false;
    this.logger.log(`Setting trainer mode. haveControl: ${hasControl}, trainerMode: ${JSON.stringify(command)}`);
    if (!controller || !hasControl) return;
    if (command.mode === TrainerMode.Resistance) await controller.setResistance(command.scale);
    if (command.mode === TrainerMode.Standard) await controller.setRoad(command.level);
    if (command.mode === TrainerMode.Erg) await controller.setTargetPower(command.targetWatts);
  }

  async requestCalibration(): Promise<void> {
    await this.controller?.calibration.start();
  }

  async cancelCalibration(): Promise<void> {
    await this.controller?.calibration.cancel();
  }

  /** Some bikes that take no targets stop sending data once they are asked for control, and others begin only then. */
  private get needsStart(): boolean {
    return this.isStartTried && !this.controller?.service.indoorBikeData;
  }

  private useService(service: GattService): void {
    if (this.controller && !this.controller.service.indoorBikeData) this.isStartTried = !this.isStartTried;
    this.controller?.dispose();
    const { device } = this;
    this.controller = new FitnessMachineController(
      new FitnessMachineService(service),
      this.logger,
      () => device?.isCalibrating ?? false,
      !!device?.ble && isTacx(device.ble),
    );
    this.supplements?.onNewLink();
  }

  private get isTurning(): boolean {
    return (this.cadence ?? this.speed ?? 0) > 0;
  }

  private onPedalsTurn(): void {
    // Some machines refuse every target while they stand.
    this.controller?.refusedModes.clear();
    this.device?.restoreTrainerMode(this);
  }

  /** A trainer may split its data over several notifications, so a missing field leaves its reading as it is. */
  private takeReadings(data: IndoorBikeDataValue): void {
    this.take('power', data.instantaneousPower, data.averagePower);
    this.take('speed', data.instantaneousSpeed, data.averageSpeed, 100);
    this.take('cadence', data.instantaneousCadence, data.averageCadence, 2);
    this.take('heartRate', data.heartRate);
    // Beside the behaviour of a trainer's maker, nothing was left out.
    const isEnough = this.device?.bleBehavior !== this || (this.power !== null && this.cadence !== null);
    const hasSupplements = SUPPLEMENTS.some((uuid) => this.gatt?.getCharacteristic(uuid));
    if (hasSupplements) this.supplements?.onData(data.timestamp, this.isTurning, isEnough);
  }

  /** Some bikes send nothing but averages. One is taken only while nothing better comes. */
  private take(kind: ReadingKind, value: number | undefined, average?: number, unit = 1): void {
    const hasBetter = this.isFresh(kind) && !this.averages.has(kind);
    const taken = value ?? (hasBetter ? undefined : average);
    if (taken === undefined) return;
    if (value === undefined) this.averages.add(kind);
    else this.averages.delete(kind);
    this[kind] = taken / unit;
    this.renew([kind]);
  }
}

export const FitnessMachineBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  // A Hammer is driven through its maker's own service, if it has that.
  create: (device, loggers) =>
    offers(device, Services.FitnessMachine) &&
    !(lowerCaseName(device).includes('hammer') && offers(device, Services.PowerBeam))
      ? new FitnessMachineBLEBehavior(loggers.makeTaggedLogger('FitnessMachineBLEBehavior'))
      : null,
};
