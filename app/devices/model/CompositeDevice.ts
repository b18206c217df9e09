import { SensorType, TrainerMode } from '@app/core/enumerations';
import { logWarning } from '@app/core/logging/failures';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { roundDecimal } from '@app/core/tools/numbers';
import { action, makeObservable, observable, observableRef, reaction } from 'mobx';
import type { CalibrationOutcome, Spindown, ZeroOffset } from './calibration';
import { type Clock, DateClock } from './Clock';
import { LowLevelDeviceState, NetworkType, UserFriendlyNetworkType } from './deviceStates';
import { toSignalBars } from './sensors';
import type {
  ANTDevice,
  BLEBehavior,
  BLECharacteristic,
  BLEDevice,
  DeviceBehavior,
  ReadingKind,
  UserConfiguration,
} from './sides';
import { ResistanceMode, type TestMode, type TrainerModeCommand } from './trainerModes';

export const DefaultWheelCircumference = 2096;
export const DefaultRiderWeight = 75;
const DEFAULT_TEST_MODE = new ResistanceMode(0.3);
/**
 * Sensors notify about once a second. After this many milliseconds without a notification, the last readings are
 * dropped.
 */
export const SILENCE_LIMIT = 5000;
/** A failed command is repeated this often, each time after so many milliseconds. Soon after that the mode is sent anew. */
const REPEATS = { count: 2, delay: 2000 };

/**
 * One sensor or trainer, whatever carries it: a Bluetooth side with its behaviours, or an ANT+ side with its behaviour.
 * All values come from one behaviour, the first of the Bluetooth side if there is one. Only a reading that it lacks comes
 * from the next one: a trainer may pass on a heart-rate strap. Observable.
 */
export class CompositeDevice {
  readonly isSimulated: boolean = false;
  ant: ANTDevice | null = null;
  antBehavior: DeviceBehavior | null = null;
  ble: BLEDevice | null = null;
  bleBehaviors: readonly BLEBehavior[] = [];
  readonly userConfigurationStore: UserConfiguration = observable({
    wheelCircumference: DefaultWheelCircumference,
    userWeight: DefaultRiderWeight,
  });

  private _id: string | null = null;
  private latestCommand: TrainerModeCommand | null = null;
  private hasFallenSilent = false;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  private stopANTReports: (() => void) | null = null;
  private stopNotifications: (() => void) | null = null;

  constructor(
    readonly logger: ITaggedLogger,
    readonly clock: Clock = new DateClock(),
  ) {
    makeObservable<this, 'hasFallenSilent'>(this, {
      ant: observableRef,
      antBehavior: observableRef,
      ble: observableRef,
      bleBehaviors: observableRef,
      hasFallenSilent: observable,
      setANT: action,
      unsetANT: action,
      setBle: action,
      addBleBehavior: action,
      unsetBLE: action,
      setWheelCircumference: action,
      setCalibrationOffset: action,
    });
  }

  // Sides

  setANT(device: ANTDevice, behavior: DeviceBehavior): void {
    if (this.ant) throw new Error('ANT device is already set');
    device.setUserConfigurationStore(this.userConfigurationStore);
    this.ant = device;
    this.antBehavior = behavior;
    this._id ??= String(device.deviceNumber);
    this.stopANTReports = reaction(
      () => device.reportCount,
      () => this.noteReport(),
    );
    behavior.init(this);
  }

  unsetANT(): void {
    this.stopANTReports?.();
    this.ant = null;
    this.antBehavior?.dispose();
    this.antBehavior = null;
  }

  setBle(device: BLEDevice): void {
    if (this.ble) return;
    this.ble = device;
    this._id ??= device.deviceIdentifier;
    this.stopNotifications = reaction(
      () => device.characteristicNotification,
      (notification) => {
        const characteristic = notification?.characteristic;
        if (!characteristic) return;
        this.noteReport();
        this.start('notification', () => this.onBLECharacteristicNotify(characteristic.serviceUuid, characteristic));
      },
    );
  }

  addBleBehavior(behavior: BLEBehavior): void {
    this.bleBehaviors = [...this.bleBehaviors, behavior];
    if (behavior === this.bleBehavior) this.ble?.leaveOut?.(behavior.redundant ?? []);
    behavior.init(this);
    this.logger.log(`Initialized BLE behavior [${behavior.name ?? ''}] for device ${this.name}`);
  }

  unsetBLE(): void {
    this.stopNotifications?.();
    clearTimeout(this.silenceTimer);
    this.hasFallenSilent = false;
    this.ble = null;
    for (const behavior of this.bleBehaviors) behavior.dispose();
    this.bleBehaviors = [];
  }

  get bleBehavior(): BLEBehavior | null {
    return this.bleBehaviors[0] ?? null;
  }

  private get behavior(): DeviceBehavior | null {
    return this.bleBehavior ?? this.antBehavior;
  }

  private get behaviors(): readonly DeviceBehavior[] {
    return this.bleBehavior || !this.antBehavior ? this.bleBehaviors : [this.antBehavior];
  }

  // Identity

  /** The id of the first side. It never changes. */
  get id(): string {
    if (this._id === null) throw new Error("Can't access id before BLE or ANT is set");
    return this._id;
  }

  /** Any radio nearby chooses its own name, which ends up in log lines and ride files, so control characters go. */
  get name(): string | null {
    const name = this.ble ? this.ble.advertisingName || this.ble.deviceIdentifier : this.ant?.displayName;
    return name?.replace(/\p{Cc}/gu, ' ') ?? null;
  }

  get bluetoothAdvertisingName(): string | null {
    return this.ble?.advertisingName ?? null;
  }

  get sensorType(): SensorType {
    return this.behavior?.sensorType ?? SensorType.None;
  }

  get isAnt(): boolean {
    return this.ant !== null;
  }

  get antHardwareVersion(): number | null {
    return this.ant?.hardwareVersion ?? null;
  }

  get antSoftwareVersion(): number | null {
    return this.ant?.softwareVersion ?? null;
  }

  get antManufacturerId(): number | null {
    return this.ant?.manufacturerId ?? null;
  }

  get antModelNumber(): number | null {
    return this.ant?.modelNumber ?? null;
  }

  get antProductIdentificationTimeoutInSeconds(): number {
    return (this.ant?.productInfoTimeout ?? 0) / 1000;
  }

  // The link

  get networkType(): UserFriendlyNetworkType {
    return this.bleBehavior ? UserFriendlyNetworkType.Bluetooth : UserFriendlyNetworkType.Ant;
  }

  get actualNetworkType(): NetworkType {
    return this.bleBehavior ? NetworkType.Btle : NetworkType.Ant;
  }

  get state(): LowLevelDeviceState {
    return (this.ble ?? this.ant)?.connectionState ?? LowLevelDeviceState.Disconnected;
  }

  get isConnected(): boolean {
    return this.state === LowLevelDeviceState.Connected;
  }

  get isLost(): boolean {
    return (this.ble ?? this.ant)?.isLost ?? false;
  }

  get signalStrength(): number | null {
    return (this.ble ?? this.ant)?.rssi ?? null;
  }

  get signalStrengthAsBars(): number | null {
    return toSignalBars(this.signalStrength);
  }

  get batteryLevel(): number | null {
    return this.behavior?.batteryLevel ?? null;
  }

  async connect(): Promise<void> {
    await (this.ble ? this.ble.connectAndObserve() : this.ant?.connect());
  }

  async disconnect(): Promise<void> {
    await (this.ble ?? this.ant)?.disconnect();
  }

  async onBLECharacteristicNotify(serviceUuid: string, characteristic: BLECharacteristic): Promise<void> {
    if (characteristic.value === null) return;
    const notified = this.bleBehavior?.redundant ? this.bleBehaviors : this.bleBehaviors.slice(0, 1);
    for (const behavior of notified) await behavior.onBLECharacteristicNotify?.(serviceUuid, characteristic);
  }

  /** A write that was under way when the Bluetooth side went has nowhere to go, and is dropped. */
  async hardwareWriteBLEWithResponse(serviceUuid: string, uuid: string, base64: string): Promise<void> {
    await this.ble?.writeCharacteristicWithResponse(serviceUuid, uuid, base64);
  }

  async hardwareWriteBLEWithoutResponse(serviceUuid: string, uuid: string, base64: string): Promise<void> {
    await this.ble?.writeCharacteristicWithoutResponse(serviceUuid, uuid, base64);
  }

  // Readings

  /** Advances with every report of the device, also when its readings stay the same. */
  get reportCount(): number {
    return this.ble?.characteristicNotification?.count ?? this.ant?.reportCount ?? 0;
  }

  get supportsPower(): boolean {
    return this.behavior?.supportsPower ?? false;
  }

  get supportsCadence(): boolean {
    return this.behavior?.supportsCadence ?? false;
  }

  get supportsSpeed(): boolean {
    return this.behavior?.supportsSpeed ?? false;
  }

  get supportsHeartRate(): boolean {
    return this.behaviors.some((behavior) => behavior.supportsHeartRate);
  }

  get supportsCadenceOnlyOption(): boolean {
    return this.supportsCadence && this.supportsPower && !this.isTrainer;
  }

  get supportsHeartRateOnlyOption(): boolean {
    return this.supportsHeartRate && this.supportsCadence;
  }

  get power(): number | null {
    return this.plausible('power', 2500);
  }

  get cadence(): number | null {
    return this.plausible('cadence', 255);
  }

  get speed(): number | null {
    return this.plausible('speed', 255, 2);
  }

  /** Straps off the chest, and trainers that no strap is linked to, send a rate of 0. */
  get heartRate(): number | null {
    return this.plausible('heartRate', 254, 0, 1);
  }

  /** A value below the least or beyond its limit is a fault of the sensor, so it counts as missing rather than as the limit. */
  private plausible(kind: ReadingKind, limit: number, decimals = 0, least = 0): number | null {
    if (this.hasFallenSilent) return null;
    for (const behavior of this.behaviors) {
      const value = behavior.isFresh?.(kind) === false ? null : behavior[kind];
      if (typeof value === 'number' && value >= least && value <= limit) return roundDecimal(value, decimals);
    }
    return null;
  }

  private noteReport(): void {
    this.hasFallenSilent = false;
    clearTimeout(this.silenceTimer);
    this.silenceTimer = setTimeout(
      action(() => (this.hasFallenSilent = true)),
      SILENCE_LIMIT,
    );
  }

  // The trainer

  get isTrainer(): boolean {
    return this.behavior?.isTrainer ?? false;
  }

  get supportedTrainerModes(): readonly TrainerMode[] {
    if (!this.bleBehavior) return this.antBehavior?.supportedTrainerModes ?? [];
    return [...new Set(this.bleBehaviors.flatMap((behavior) => behavior.supportedTrainerModes ?? []))];
  }

  /** A trainer may take commands through its maker's service while it refuses them through the standard one. */
  get refusesControl(): boolean {
    const drivers = this.behaviors.filter(({ supportedTrainerModes }) => supportedTrainerModes?.length);
    return drivers.length > 0 && drivers.every((behavior) => behavior.refusesControl);
  }

  get trainerTimeOffset(): number {
    return this.behavior?.trainerTimeOffset ?? 0;
  }

  get defaultErgPower(): number {
    return this.behavior?.defaultErgPower ?? 0;
  }

  get defaultTestMode(): TestMode {
    return this.bleBehavior?.defaultTestMode ?? this.antBehavior?.defaultTestMode ?? DEFAULT_TEST_MODE;
  }

  get supportsTilt(): boolean {
    return this.behavior?.supportsTilt ?? false;
  }

  get requiresRiderWeight(): boolean {
    return this.behavior?.requiresRiderWeight ?? false;
  }

  get requiresWheelCircumference(): boolean {
    return this.behavior?.requiresWheelCircumference ?? false;
  }

  setTrainerMode(command: TrainerModeCommand): void {
    const { supportedTrainerModes: modes } = this;
    if (!modes.includes(command.mode)) {
      logWarning(`Unable to find trainer mode (${command.mode}) in supported modes (${JSON.stringify(modes)}).`);
      return;
    }
    this.latestCommand = command;
    const capable = this.bleBehaviors.filter((behavior) => behavior.supportedTrainerModes?.includes(command.mode));
    for (const behavior of [...capable, this.antBehavior]) {
      if (behavior) this.drive(behavior, command);
    }
  }

  /**
   * From now on another trainer is driven, or the same one over another connection. One that nobody rides has only stood
   * in for it, and must not keep its load. Returns whether that was so.
   */
  releaseTrainer(): boolean {
    const keepsLoad = this.latestCommand !== null && !this.power;
    if (keepsLoad) this.setTrainerMode({ mode: TrainerMode.Erg, targetWatts: this.defaultErgPower });
    this.latestCommand = null;
    return keepsLoad;
  }

  /**
   * For a behaviour that has just become able to drive the trainer. Another one may have driven it until now, so only
   * the device knows the latest command. During a calibration nothing is sent, because any command would make the
   * trainer give the calibration up.
   */
  restoreTrainerMode(behavior: DeviceBehavior, repeats = REPEATS.count): void {
    const { latestCommand: command, isCalibrating } = this;
    if (!command || isCalibrating || !behavior.supportedTrainerModes?.includes(command.mode)) return;
    this.drive(behavior, command, repeats);
  }

  /** A busy trainer may fail a command, or miss it. It is repeated, unless a newer one has come. */
  private drive(behavior: DeviceBehavior, command: TrainerModeCommand, repeats = REPEATS.count): void {
    this.start('setTrainerMode', async () => {
      try {
        await behavior.setTrainerMode?.(command);
      } catch (failure) {
        const repeat = () => command === this.latestCommand && this.restoreTrainerMode(behavior, repeats - 1);
        if (repeats > 0) setTimeout(repeat, REPEATS.delay);
        throw failure;
      }
    });
  }

  setTargetTilt(percent: number): void {
    for (const behavior of this.bleBehaviors) this.start('setTargetTilt', () => behavior.setTargetTilt?.(percent));
  }

  setWheelCircumference(millimetres: number): void {
    this.userConfigurationStore.wheelCircumference = millimetres;
  }

  // Calibration

  get supportsZeroCalibration(): boolean {
    return this.behavior?.supportsZeroCalibration ?? false;
  }

  get supportsSpindownCalibration(): boolean {
    return this.behavior?.supportsSpindownCalibration ?? false;
  }

  get spindownCalibrationReadySpeed(): number | null {
    return this.behavior?.spindownCalibrationReadySpeed ?? null;
  }

  get isCalibrating(): boolean {
    return this.behavior?.isCalibrating ?? false;
  }

  get isCalibrationReady(): boolean {
    return this.behavior?.isCalibrationReady ?? false;
  }

  get zeroCalibrationResult(): CalibrationOutcome<ZeroOffset> | null {
    return this.behavior?.zeroCalibrationResult ?? null;
  }

  get spindownCalibrationResult(): CalibrationOutcome<Spindown> | null {
    return this.behavior?.spindownCalibrationResult ?? null;
  }

  setCalibrationOffset(offset: number): void {
    if (this.ant) this.ant.offset = offset;
  }

  async requestCalibration(): Promise<void> {
    await this.calibratorWith('requestCalibration')?.requestCalibration?.();
  }

  async cancelCalibration(): Promise<void> {
    await this.calibratorWith('cancelCalibration')?.cancelCalibration?.();
  }

  private calibratorWith(operation: 'requestCalibration' | 'cancelCalibration'): DeviceBehavior | null | undefined {
    return [this.bleBehavior, this.antBehavior].find(
      (behavior) => behavior?.[operation] && (behavior.supportsSpindownCalibration || behavior.supportsZeroCalibration),
    );
  }

  /** Starts a behaviour's work without waiting for it. Its failure is logged and reaches no other behaviour. */
  private start(label: string, work: () => void | Promise<void>): void {
    (async () => work())().catch((failure: unknown) => this.logger.log(`${label} failed on ${this.name}:`, failure));
  }
}
