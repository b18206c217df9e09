import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { SensorType, type TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { action, makeAutoObservable, reaction } from 'mobx';
import type { CalibrationOutcome, Spindown, ZeroOffset } from './calibration';
import { CalibrationModel, SpindownCalibrationModel } from './CalibrationModel';
import type { CompositeDevice } from './CompositeDevice';
import { DeviceState, type NetworkType, toDeviceState, UserFriendlyNetworkType } from './deviceStates';
import { getIcon, type SensorIcon, toSignalBars } from './sensors';
import { READING_KINDS, type ReadingKind } from './sides';
import type { TestMode } from './trainerModes';

const CALIBRATION_LIFETIME = 3 * 60 * 60 * 1000;
/** The offsets that these makers' power meters report mean nothing to a rider. */
const NAMES_WITHOUT_OFFSET = /4iiii|pioneer/i;
const MANUFACTURERS_WITHOUT_OFFSET: readonly (number | null)[] = [51, 48];
const MAGNUS = { name: 'Magnus', manufacturerId: 9, modelId: 328 };

export type Readings = Readonly<Record<ReadingKind, number | null>>;

/**
 * A sensor or trainer as screens and the player see it: the values of its composite device, the rider's settings for it,
 * and no readings unless it is connected. Observable.
 */
export class Device implements Readings {
  readonly id: string;
  readonly networkType: UserFriendlyNetworkType;
  readonly actualNetworkType: NetworkType;
  readonly bluetoothAdvertisingName: string;
  readonly antProductIdentificationTimeoutInSeconds: number;
  readonly defaultErgPower: number;
  /** How many seconds the trainer takes to follow a command. */
  readonly trainerTimeOffset: number;
  readonly requiresWheelCircumference: boolean;
  readonly requiresRiderWeight: boolean;

  /** The name that is shown, which the rider may choose. */
  name = '';
  /** The name that the device reports. */
  originalName = '';
  state = DeviceState.Disconnected;
  sensorType = SensorType.None;
  /** An ANT+ trainer changes it when it tells its make, some seconds after its discovery. */
  defaultTestMode: TestMode;
  signalStrength: number | null = null;
  antManufacturerId: number | null = null;
  antModelId: number | null = null;
  /** Nothing in the application fills these three. */
  bluetoothManufacturerName = '';
  hardwareVersion = '';
  softwareVersion = '';

  supportsZeroCalibration = false;
  supportsSpindownCalibration = false;
  /** The progress of a calibration that a screen has asked for. Null while the device offers none. */
  calibration: CalibrationModel | null = null;
  spindownCalibrationReadySpeed: number | null = null;
  lastCalibrationDate: DateTime | null = null;
  lastCalibrationOffset: number | null = null;

  wattlink: WattlinkMode | null = null;
  wattlinkOffset = 0;
  wattlinkAutoV2Responsiveness = 0.5;
  useCadenceOnly = false;
  useHeartRateOnly = false;

  /** Each counter advances with every reading of its kind, also when the value stays the same. */
  powerTick = 0;
  cadenceTick = 0;
  speedTick = 0;
  heartRateTick = 0;

  /** The device has been connected, and the rider has not let it go since. */
  private isInUse = false;
  private received: Readings = { power: null, cadence: null, speed: null, heartRate: null };
  /** When the last reading above 0 of each kind came, in milliseconds since the Unix epoch. */
  private measuredAt: { readonly [Kind in ReadingKind]?: number } = {};
  /** Null once the device is disposed. */
  private disposers: (() => void)[] | null = [];

  constructor(readonly compositeDevice: CompositeDevice) {
    this.id = compositeDevice.id;
    this.networkType = compositeDevice.networkType;
    this.actualNetworkType = compositeDevice.actualNetworkType;
    this.bluetoothAdvertisingName = compositeDevice.bluetoothAdvertisingName ?? '';
    this.antProductIdentificationTimeoutInSeconds = compositeDevice.antProductIdentificationTimeoutInSeconds;
    this.defaultErgPower = compositeDevice.defaultErgPower;
    this.defaultTestMode = compositeDevice.defaultTestMode;
    this.trainerTimeOffset = compositeDevice.trainerTimeOffset;
    this.requiresWheelCircumference = compositeDevice.requiresWheelCircumference;
    this.requiresRiderWeight = compositeDevice.requiresRiderWeight;

    makeAutoObservable(this, { isCalibrationStale: false }, { deep: false });
    this.followIdentity();
    this.followReadings();
    this.followCalibration();
  }

  // Identity and link

  get isAnt(): boolean {
    return this.networkType === UserFriendlyNetworkType.Ant || this.networkType === UserFriendlyNetworkType.Dualband;
  }

  get isBluetooth(): boolean {
    const { networkType } = this;
    return networkType === UserFriendlyNetworkType.Bluetooth || networkType === UserFriendlyNetworkType.Dualband;
  }

  get isConnected(): boolean {
    return this.state === DeviceState.Connected;
  }

  get isSimulated(): boolean {
    return this.compositeDevice.isSimulated;
  }

  get isManagable(): boolean {
    return this.isConnected || this.state === DeviceState.Interrupted;
  }

  get stateShowsUserIntentToConnect(): boolean {
    return this.isManagable || this.state === DeviceState.Connecting;
  }

  /** The connection ended against the rider's will. This stays true until a new connection succeeds. */
  get isMissed(): boolean {
    return this.isInUse && !this.isConnected;
  }

  /** From 0 to 1. */
  get batteryLevel(): number | null {
    return this.compositeDevice.batteryLevel;
  }

  get signalStrengthAsBars(): number | null {
    return toSignalBars(this.signalStrength);
  }

  get icon(): SensorIcon | null {
    return getIcon(this.sensorType);
  }

  updateDeviceName(name: string): void {
    this.name = name;
  }

  stateChanged(state: DeviceState): void {
    this.state = state;
    this.isInUse ||= this.isConnected;
  }

  /** The rider disconnects the device, so nobody waits for its return. */
  release(): void {
    this.isInUse = false;
    if (this.state === DeviceState.Interrupted) this.state = DeviceState.Disconnected;
  }

  antManufacturerIdChanged(id: number): void {
    this.antManufacturerId = id;
  }

  antModelIdChanged(id: number): void {
    this.antModelId = id;
  }

  bluetoothManufacturerNameChanged(name: string): void {
    this.bluetoothManufacturerName = name;
  }

  hardwareVersionChanged(version: string): void {
    this.hardwareVersion = version;
  }

  softwareVersionChanged(version: string): void {
    this.softwareVersion = version;
  }

  // Readings

  get supportsPower(): boolean {
    return this.compositeDevice.supportsPower;
  }

  get supportsCadence(): boolean {
    return this.compositeDevice.supportsCadence;
  }

  get supportsSpeed(): boolean {
    return this.compositeDevice.supportsSpeed;
  }

  get supportsHeartRate(): boolean {
    return this.compositeDevice.supportsHeartRate;
  }

  get supportsUseCadenceOnly(): boolean {
    return this.compositeDevice.supportsCadenceOnlyOption;
  }

  get supportsUseHeartRateOnly(): boolean {
    return this.compositeDevice.supportsHeartRateOnlyOption;
  }

  get power(): number | null {
    return this.isConnected && !this.useCadenceOnly ? this.received.power : null;
  }

  get cadence(): number | null {
    return this.isConnected && !this.useHeartRateOnly ? this.received.cadence : null;
  }

  /** Kilometres per hour. */
  get speed(): number | null {
    return this.isConnected ? this.received.speed : null;
  }

  get heartRate(): number | null {
    return this.isConnected ? this.received.heartRate : null;
  }

  /** 0 for a sensor that is connected, but sits on a crank, wheel or trainer that nobody has turned. */
  lastMeasured(kind: ReadingKind): number {
    return this.measuredAt[kind] ?? 0;
  }

  useCadenceOnlyChanged(isOn: boolean): void {
    this.useCadenceOnly = isOn;
  }

  useHeartRateOnlyChanged(isOn: boolean): void {
    this.useHeartRateOnly = isOn;
  }

  // The trainer

  get isTrainer(): boolean {
    return this.compositeDevice.isTrainer;
  }

  get supportsTilt(): boolean {
    return this.compositeDevice.supportsTilt;
  }

  get supportedTrainerModes(): readonly TrainerMode[] {
    return this.compositeDevice.supportedTrainerModes;
  }

  get refusesControl(): boolean {
    return this.isConnected && this.compositeDevice.refusesControl;
  }

  wattlinkChanged(mode: WattlinkMode, offset?: number | null, responsiveness?: number | null): void {
    this.wattlink = mode;
    this.wattlinkOffset = offset ?? this.wattlinkOffset;
    this.wattlinkAutoV2Responsiveness = responsiveness ?? this.wattlinkAutoV2Responsiveness;
  }

  wattlinkManualOffsetChanged(watts: number): void {
    this.wattlinkOffset = watts;
  }

  wattlinkAutoV2ResponsivenessChanged(responsiveness: number): void {
    this.wattlinkAutoV2Responsiveness = responsiveness;
  }

  // Calibration

  get isCalibrationSupported(): boolean {
    return this.supportsZeroCalibration || this.supportsSpindownCalibration;
  }

  get isCalibrating(): boolean {
    return this.compositeDevice.isCalibrating;
  }

  get isCalibrationReady(): boolean {
    return this.compositeDevice.isCalibrationReady;
  }

  get zeroCalibrationResult(): CalibrationOutcome<ZeroOffset> | null {
    return this.compositeDevice.zeroCalibrationResult;
  }

  get spindownCalibrationResult(): CalibrationOutcome<Spindown> | null {
    return this.compositeDevice.spindownCalibrationResult;
  }

  get isCalibrated(): boolean {
    return this.lastCalibrationOffset !== null;
  }

  /** Depends on the current time. Observers are not notified when the time passes. */
  get isCalibrationStale(): boolean {
    return !this.lastCalibrationDate || utcNow().diff(this.lastCalibrationDate) >= CALIBRATION_LIFETIME;
  }

  get shouldShowOffset(): boolean {
    const isMeaningless =
      NAMES_WITHOUT_OFFSET.test(this.originalName) || MANUFACTURERS_WITHOUT_OFFSET.includes(this.antManufacturerId);
    return this.isCalibrationSupported && !isMeaningless;
  }

  get isMagnus(): boolean {
    const hasItsIdentity = this.antManufacturerId === MAGNUS.manufacturerId && this.antModelId === MAGNUS.modelId;
    return hasItsIdentity || this.name.includes(MAGNUS.name);
  }

  /** The rider must hold the ready speed for a while before the spindown counts. */
  get isSpindownSpeedHeld(): boolean {
    return this.isMagnus;
  }

  requestCalibration(): Promise<void> {
    return this.compositeDevice.requestCalibration();
  }

  cancelCalibration(): Promise<void> {
    return this.compositeDevice.cancelCalibration();
  }

  updateLastCalibration(offset: number | null, date: DateTime | null): void {
    this.lastCalibrationOffset = offset;
    this.lastCalibrationDate = date;
    if (offset !== null) this.compositeDevice.setCalibrationOffset(offset);
  }

  // Lifetime

  /** Work that started while the device was being removed is ended at once. */
  registerDisposer(disposer: () => void): void {
    if (this.disposers) this.disposers.push(disposer);
    else disposer();
  }

  /** Others may still hold the device. To them it stays readable, and disconnected. */
  dispose(): void {
    const disposers = this.disposers ?? [];
    this.disposers = null;
    for (const disposer of disposers) disposer();
    this.state = DeviceState.Disconnected;
  }

  // Following the composite device

  private followIdentity(): void {
    const source = this.compositeDevice;
    this.follow(
      () => source.state,
      (state) => this.stateChanged(toDeviceState(state)),
    );
    this.followKnown('name', (name) => (this.name = this.originalName = name));
    this.followKnown('sensorType', (type) => (this.sensorType = type));
    this.followKnown('signalStrength', (strength) => (this.signalStrength = strength));
    this.followKnown('antManufacturerId', (id) => this.antManufacturerIdChanged(id));
    this.followKnown('antModelNumber', (id) => this.antModelIdChanged(id));
    this.followKnown('defaultTestMode', (mode) => (this.defaultTestMode = mode));
    this.followKnown('isTrainer', () => (this.wattlink ??= WattlinkMode.AutoV2));
  }

  /** All readings of a report change in one step, so that the player hears of the report once. */
  private followReadings(): void {
    this.follow(
      () => {
        const { power, cadence, speed, heartRate, reportCount } = this.compositeDevice;
        return { power, cadence, speed, heartRate, reportCount };
      },
      (readings) => {
        for (const kind of READING_KINDS) {
          if (readings[kind] !== null || this.received[kind] !== null) this[`${kind}Tick`]++;
          if (readings[kind]) this.measuredAt = { ...this.measuredAt, [kind]: this.compositeDevice.clock.now() };
        }
        this.received = readings;
      },
    );
  }

  private followCalibration(): void {
    // An ANT+ device tells its make some seconds after its discovery, and may turn out to lack what is usual.
    this.follow(
      () => this.compositeDevice.supportsZeroCalibration,
      (supportsZeroCalibration) => this.calibrationSupportChanged({ supportsZeroCalibration }),
    );
    this.follow(
      () => this.compositeDevice.supportsSpindownCalibration,
      (supportsSpindownCalibration) => this.calibrationSupportChanged({ supportsSpindownCalibration }),
    );
    this.followKnown('spindownCalibrationReadySpeed', (speed) => (this.spindownCalibrationReadySpeed = speed));
  }

  private calibrationSupportChanged(
    support: Partial<Pick<Device, 'supportsZeroCalibration' | 'supportsSpindownCalibration'>>,
  ): void {
    Object.assign(this, support);
    if (this.supportsSpindownCalibration) this.calibration = new SpindownCalibrationModel();
    else this.calibration = this.supportsZeroCalibration ? new CalibrationModel() : null;
  }

  /** A device is often built inside an action, where a reaction's first run would wait, so the first value is taken here. */
  private follow<Value>(read: () => Value, take: (value: Value) => void): void {
    let taken = read();
    action(take)(taken);
    const takeNew = (value: Value) => value !== taken && take((taken = value));
    this.registerDisposer(reaction(read, takeNew, { fireImmediately: true }));
  }

  /** Keeps what the device has once told, also when it later reports nothing, zero or false. */
  private followKnown<Key extends keyof CompositeDevice>(
    key: Key,
    take: (value: NonNullable<CompositeDevice[Key]>) => void,
  ): void {
    this.follow(
      () => this.compositeDevice[key],
      (value) => value && take(value),
    );
  }
}

/** A flywheel goes on giving power for up to twenty seconds after the pedals, and the meter on them keeps its part. */
const LONGEST_COAST = 30_000;

/**
 * Puts devices in use first. A second trainer may stand in the room, ridden by somebody else before, and a sensor may sit
 * on a bicycle whose wheel a trainer replaces. A test device, whose rider never rests, gives way to a real one.
 */
export function byUse(kind: ReadingKind, a: Device, b: Device): number {
  const lead = b.lastMeasured(kind) - a.lastMeasured(kind);
  return Math.abs(lead) > LONGEST_COAST ? lead : Number(a.isSimulated) - Number(b.isSimulated);
}

/** What the catalogue of devices is searched by, for a log line. */
export function bestMatchDebuggingInfo(device: Device): string {
  const { sensorType, bluetoothAdvertisingName: blueToothAdvertisingName, antManufacturerId, antModelId } = device;
  return JSON.stringify({ sensorType, blueToothAdvertisingName, antManufacturerId, antModelId });
}
