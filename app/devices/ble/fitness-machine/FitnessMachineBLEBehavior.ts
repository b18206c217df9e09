import { SensorType, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observable, observableRef } from 'mobx';
import { type CalibrationOutcome, CalibrationStatus, type Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLEBehaviorFactory, BLECharacteristic, ReadingKind } from '../../model/sides';
import type { TestMode, TrainerModeCommand } from '../../model/trainerModes';
import { BaseBLEBehavior, lowerCaseName, offers } from '../BaseBLEBehavior';
import { Characteristics } from '../gatt/characteristics';
import { type FeatureValue, type IndoorBikeDataValue, spindownCalibrationReadySpeed } from '../gatt/fitnessMachine';
import type { GattService } from '../gatt/GattDevice';
import { Services } from '../gatt/services';
import { isTacx } from '../tacx/TacxBLEBehavior';
import { FitnessMachineController } from './FitnessMachineController';
import { FitnessMachineService } from './FitnessMachineService';

/**
 * Some bikes send nothing once anything outside the fitness machine service is subscribed to, so what it supplies is not
 * taken twice. The makers' own control points and a strap that the machine passes on are not among these.
 */
const REDUNDANT = [
  Characteristics.CyclingPowerMeasurement,
  Characteristics.CyclingPowerControlPoint,
  Characteristics.CscMeasurement,
  Characteristics.ScControlPoint,
  Characteristics.BatteryLevel,
  Characteristics.BatteryLevelState,
  Characteristics.TemperatureMeasurement,
  Characteristics.ServiceChanged,
].map(({ uuid }) => uuid);
/** Where a machine may send the power or the cadence that its own data lacks. */
const SUPPLEMENTS: readonly string[] = [
  Characteristics.CyclingPowerMeasurement.uuid,
  Characteristics.CscMeasurement.uuid,
];
/** Some data comes in turns. After this many milliseconds of riding, all of it has been there. */
const ROUND = 5000;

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
  private turningSince: number | null = null;
  private hasLookedForSupplements = false;
  /** It is not known yet whether the machine's own data goes on beside the supplements. */
  private areSupplementsOnTrial = false;
  /** Since when that data has come over the present link. */
  private dataSince: number | null = null;
  private hasSecondTrial = true;
  /** When the present trial brought the first value of a supplement. */
  private supplementAt = Infinity;
  /** How many more trials may end in silence and still pass for a rest. */
  private restsGranted = 3;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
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
    // The mode is repeated only every ten seconds, which is too long a wait in the middle of an interval.
    this.watch(
      () => this.controller?.hasControl,
      (hasControl) => hasControl && this.device?.restoreTrainerMode(this),
    );
    this.own(() => this.controller?.dispose());
    this.own(() => clearTimeout(this.silenceTimer));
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
    this.judgeSupplements(null);
  }

  private get isTurning(): boolean {
    return (this.cadence ?? this.speed ?? 0) > 0;
  }

  private onPedalsTurn(): void {
    // Some machines refuse every target while they stand.
    this.controller?.refusedModes.clear();
    this.device?.restoreTrainerMode(this);
  }

  /**
   * Subscribes to what was left out if the machine's own data is not enough, unless that data ends with it. At rest,
   * silence would tell nothing. Some machines send nothing then, so this is called only when data has come.
   */
  private lookForSupplements(now: number): void {
    this.turningSince = this.isTurning ? (this.turningSince ?? now) : null;
    if (this.hasLookedForSupplements || this.turningSince === null || now - this.turningSince < ROUND) return;
    this.hasLookedForSupplements = true;
    // Beside the behaviour of a trainer's maker, nothing was left out.
    if (this.device?.bleBehavior !== this || (this.power !== null && this.cadence !== null)) return;
    this.logger.log('The machine sends no power or no cadence, so its other services are tried.');
    this.gatt?.leaveOut?.(REDUNDANT.filter((uuid) => !SUPPLEMENTS.includes(uuid)));
    this.areSupplementsOnTrial = true;
    this.supplementAt = Infinity;
    this.judgeSupplements(null);
  }

  /**
   * After a supplement and then its own data, a machine that falls silent most likely rests. A supplement alone shows
   * nothing, because a little of it may come before all data ends.
   */
  onBLECharacteristicNotify(_serviceUuid: string, { uuid }: BLECharacteristic): void {
    if (SUPPLEMENTS.includes(uuid)) this.supplementAt = Math.min(this.supplementAt, this.device!.clock.now());
  }

  /**
   * Called for each new link, and with its data. A little of that still comes before the subscriptions are up, so it has
   * to go on for a while.
   */
  private judgeSupplements(data: IndoorBikeDataValue | null): void {
    if (data || this.areSupplementsOnTrial) clearTimeout(this.silenceTimer);
    if (!this.areSupplementsOnTrial) return;
    this.dataSince = data && (this.dataSince ?? data.timestamp);
    if (data && data.timestamp - this.dataSince! >= ROUND) {
      this.areSupplementsOnTrial = false;
      return;
    }
    this.silenceTimer = setTimeout(() => {
      // While the machine is off the air, its silence means nothing.
      if (!this.isConnected) return;
      this.areSupplementsOnTrial = false;
      // Some machines send nothing while their pedals rest. They are tried again when those turn.
      const lastData = this.controller?.service.indoorBikeData?.timestamp ?? 0;
      const seemsToRest = lastData > this.supplementAt && this.restsGranted-- > 0;
      this.hasLookedForSupplements = this.isTurning && !seemsToRest;
      this.gatt?.leaveOut?.(REDUNDANT);
      // A machine that stays silent without them has most likely rested, so it gets a second trial, but no third.
      this.silenceTimer = setTimeout(() => {
        if (this.hasSecondTrial) this.hasLookedForSupplements = false;
        this.hasSecondTrial = false;
      }, 3 * ROUND);
    }, 2 * ROUND);
  }

  /** A trainer may split its data over several notifications, so a missing field leaves its reading as it is. */
  private takeReadings(data: IndoorBikeDataValue): void {
    this.judgeSupplements(data);
    this.take('power', data.instantaneousPower, data.averagePower);
    this.take('speed', data.instantaneousSpeed, data.averageSpeed, 100);
    this.take('cadence', data.instantaneousCadence, data.averageCadence, 2);
    this.take('heartRate', data.heartRate);
    this.lookForSupplements(data.timestamp);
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
