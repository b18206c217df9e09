/*
 * Keeps the state of one ANT+ device as Android's plug-in services report it, and turns requests
 * to connect, calibrate or steer it into calls on their modules. Search results fill a map of
 * profiles, which decides what kind of sensor the device is and which module opens it. The outcome
 * of a request comes back later through the event methods, which PluginEventRouter calls and which
 * update readings, details and connectionState. A type must have been found before state events
 * for it have an effect. The factory hands the same modules, timers and logger to the devices it
 * creates.
 */
import { inject } from '@app/core/container/inject';
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import type { Timers } from '@platform/timers/Timers';
import { makeAutoObservable, observable, when } from 'mobx';
import type { CalibrationEventListener } from '../../model/calibration';
import { DefaultWheelCircumference } from '../../model/CompositeDevice';
import { LowLevelDeviceState } from '../../model/deviceStates';
import type { ANTDevice, UserConfiguration } from '../../model/sides';
import type { TrainerModeCommand } from '../../model/trainerModes';
import { LostState } from '../LostState';
import { displayNameOf, productInfoTimeoutOf } from '../sensorKinds';
import { ANTPlusDeviceState as State, ANTPlusDeviceType as Type, BatteryStatus } from './pluginCodes';
import { type AntPluginModules, AntPluginModulesType, type SearchResult } from './pluginModules';

export class NativeAndroidANTDeviceFactory {
  constructor(
    private readonly modules = inject(AntPluginModulesType),
    private readonly timers = inject(TimerFactoryType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'NativeANTDevice'),
  ) {}

  create(deviceNumber: number): NativeANTDevice {
    return new NativeANTDevice(deviceNumber, this.modules, this.timers, this.logger);
  }
}

interface Profile {
  readonly displayName: string;
  readonly deviceState: State;
}

/**
 * onReadings copies the keys of its argument onto the device as they stand, so this type limits
 * them to fields that exist there.
 */
type Readings = Pick<NativeANTDevice, 'power' | 'cadence' | 'speed' | 'heartRate'>;
type Details = Pick<
  NativeANTDevice,
  'rssi' | 'batteryStatus' | 'manufacturerId' | 'modelNumber' | 'hardwareVersion' | 'softwareVersion'
>;

/**
 * Used by close. BikeSpdCad needs no entry, because a combined sensor is stored as BikeCadence and
 * BikeSpd, which both have one.
 */
const MODULE_OF_PROFILE = new Map<Type, Exclude<keyof AntPluginModules, 'MultiDeviceSearch'>>([
  [Type.BikeCadence, 'AntPlusBikeCadencePcc'],
  [Type.BikePower, 'AntPlusBikePowerPcc'],
  [Type.BikeSpd, 'AntPlusBikeSpeedDistancePcc'],
  [Type.FitnessEquipment, 'AntPlusFitnessEquipmentPcc'],
  [Type.HeartRate, 'AntPlusHeartRatePcc'],
]);

/**
 * Invalid, Unrecognized and a status not yet received have no entry, so batteryLevel is undefined
 * for them rather than zero.
 */
const BATTERY_LEVELS = new Map<BatteryStatus | undefined, number>([
  [BatteryStatus.New, 1],
  [BatteryStatus.Good, 0.75],
  [BatteryStatus.Ok, 0.5],
  [BatteryStatus.Low, 0.25],
  [BatteryStatus.Critical, 0.1],
]);

/** One sensor or trainer as the plug-in services present it: a profile for each type under which it was found. Observable. */
export class NativeANTDevice implements ANTDevice {
  /**
   * Device number 5 gives '5'. Events carry such a string in __handle, and the router looks the
   * device up by it.
   */
  readonly handle: string;
  connectionState = LowLevelDeviceState.Disconnected;
  calibrationEventListener: CalibrationEventListener | null = null;

  /**
   * Counts readings only. Details such as the signal strength or the battery status leave it as it
   * is.
   */
  reportCount = 0;
  power: number | undefined = undefined;
  cadence: number | undefined = undefined;
  speed: number | undefined = undefined;
  heartRate: number | undefined = undefined;

  rssi: number | undefined = undefined;
  batteryStatus: BatteryStatus | undefined = undefined;
  manufacturerId: number | undefined = undefined;
  modelNumber: number | undefined = undefined;
  hardwareVersion: number | undefined = undefined;
  softwareVersion: number | undefined = undefined;

  /**
   * False until the first calculated wheel speed arrives, and not set back in this class
   * afterwards.
   */
  private supportsCalculatedWheelSpeedEvents = false;
  /**
   * With deep set to false the profiles stay plain objects, so observers notice a change only when
   * an entry is replaced through set, not when a field inside it is altered.
   */
  private readonly profiles = observable.map<Type, Profile>({}, { deep: false });
  private readonly lostState: LostState;
  private userConfigurationStore: UserConfiguration | null = null;
  /**
   * Set from the moment the step is armed until the cadence request has settled or close is
   * called.
   */
  private cancelCadenceStep: (() => void) | null = null;

  constructor(
    readonly deviceNumber: number,
    private readonly modules: AntPluginModules,
    timers: Timers,
    private readonly logger: ITaggedLogger,
  ) {
    this.handle = String(deviceNumber);
    this.lostState = new LostState(timers, true);
    // Comes last because makeAutoObservable covers only the fields that exist by then.
    // cancelCadenceStep is left out: no view depends on it, and a promise callback clears it
    // outside an action.
    makeAutoObservable<this, 'cancelCadenceStep'>(this, { cancelCadenceStep: false }, { deep: false });
  }

  setCalibrationEventListener(listener: CalibrationEventListener): void {
    this.calibrationEventListener = listener;
  }

  setUserConfigurationStore(store: UserConfiguration): void {
    this.userConfigurationStore = store;
  }

  /**
   * Turns millimetres into metres, so 2096 becomes 2.096. The default also applies when a store is
   * set but holds no circumference.
   */
  get wheelMetres(): number {
    return (this.userConfigurationStore?.wheelCircumference ?? DefaultWheelCircumference) / 1000;
  }

  // What it is

  get sensorType(): SensorType {
    // The order decides. A device found as both BikePower and FitnessEquipment is a Trainer, and a
    // combined sensor must match before the tests for its two halves.
    if (this.isFecDevice) return SensorType.Trainer;
    if (this.isPowerDevice) return SensorType.Power;
    if (this.isSpeedCadenceDevice) return SensorType.SpeedCadence;
    if (this.profiles.has(Type.BikeCadence)) return SensorType.Cadence;
    if (this.profiles.has(Type.BikeSpd)) return SensorType.Speed;
    return this.profiles.has(Type.HeartRate) ? SensorType.HeartRate : SensorType.None;
  }

  get displayName() {
    return displayNameOf(this.sensorType) ?? 'ANT+ Device';
  }

  get productInfoTimeout() {
    return productInfoTimeoutOf(this.sensorType);
  }

  get batteryLevel() {
    return BATTERY_LEVELS.get(this.batteryStatus);
  }

  get isFecDevice() {
    return this.profiles.has(Type.FitnessEquipment);
  }

  get isPowerDevice() {
    return this.profiles.has(Type.BikePower) && !this.isFecDevice;
  }

  get isSpeedCadenceDevice() {
    return this.profiles.has(Type.BikeSpd) && this.profiles.has(Type.BikeCadence);
  }

  get supportsPower() {
    return this.isFecDevice || this.isPowerDevice;
  }

  get supportsCadence() {
    return !this.supportsHeartRate && !this.isFecDevice;
  }

  get supportsSpeed() {
    return (
      this.isFecDevice ||
      this.isOnly(Type.BikeSpd) ||
      this.isSpeedCadenceDevice ||
      this.supportsCalculatedWheelSpeedEvents
    );
  }

  get supportsHeartRate() {
    return this.isOnly(Type.HeartRate);
  }

  /**
   * A combined sensor has two profiles, so this is false for both of its types, and it is not
   * taken for a plain speed or cadence sensor.
   */
  private isOnly(type: Type): boolean {
    return this.profiles.size === 1 && this.profiles.has(type);
  }

  // Events, each of which arrives inside an action

  onSeen(): void {
    this.lostState.onSeen();
  }

  /** A combined sensor is opened through the speed and the cadence module, so it counts as both profiles. */
  onMultiDeviceSearchFoundProfile({ deviceType, displayName }: SearchResult): void {
    this.onSeen();
    for (const type of deviceType === Type.BikeSpdCad ? [Type.BikeCadence, Type.BikeSpd] : [deviceType]) {
      // A profile that is found again keeps its state, so a search result cannot make a tracked
      // sensor look closed. A new one starts as Dead, which armCadenceStep accepts as not open.
      this.profiles.set(type, { displayName, deviceState: this.stateOf(type) ?? State.Dead });
    }
  }

  onReadings(readings: Partial<Readings>): void {
    this.onSeen();
    this.reportCount++;
    // Fields that the event does not name keep their last value.
    Object.assign(this, readings);
  }

  onDetails(details: Partial<Details>): void {
    this.onSeen();
    Object.assign(this, details);
  }

  onCalculatedWheelSpeedEvent(speed: number): void {
    this.onReadings({ speed });
    // From here on supportsSpeed is true for a power meter too, since it has now shown that it
    // measures the wheel.
    this.supportsCalculatedWheelSpeedEvents = true;
  }

  /**
   * connectionState follows from all profiles together. One tracked profile is enough: speed in
   * Tracking with cadence in Dead still gives Connected. Searching counts only when no profile is
   * connected.
   */
  onProfileStateChanged(type: Type, deviceState: State): void {
    const profile = this.profiles.get(type);
    // An event for a type that was not found is dropped before onSeen, so it does not count as a
    // sign of life.
    if (!profile) return;
    this.onSeen();
    this.profiles.set(type, { ...profile, deviceState });
    if (this.connected) {
      this.connectionState = LowLevelDeviceState.Connected;
    } else if (this.hasProfileIn(State.Searching)) {
      this.connectionState = LowLevelDeviceState.Connecting;
    } else {
      // One Dead profile closes the whole device once no other is connected or searching. The
      // closing is not awaited, so the new state is set within the same action.
      if (this.hasProfileIn(State.Dead)) this.inBackground('close', this.close());
      this.connectionState = LowLevelDeviceState.Disconnected;
    }
  }

  // The link

  get isLost() {
    return this.lostState.isLost;
  }

  get connected() {
    // Processing_request counts as connected, so a device does not appear to drop out while it is
    // busy with a request.
    return this.hasProfileIn(State.Tracking, State.Processing_request);
  }

  get isSpeedProfileConnected() {
    return this.stateOf(Type.BikeSpd) === State.Tracking;
  }

  /** Resolves when access has been asked for. The answer comes as an event. */
  async connect(): Promise<void> {
    // A device that is already connected is not asked for again.
    if (this.connected) return;
    this.connectionState = LowLevelDeviceState.Connecting;
    const { modules, handle, deviceNumber } = this;
    // The last argument tells the module whether the sensor is a combined one: false here, true
    // where armCadenceStep opens the cadence side.
    if (this.isOnly(Type.BikeCadence)) return modules.AntPlusBikeCadencePcc.requestAccess(handle, deviceNumber, false);
    if (this.isFecDevice) return modules.AntPlusFitnessEquipmentPcc.requestAccess(handle, deviceNumber);
    if (this.isOnly(Type.HeartRate)) return modules.AntPlusHeartRatePcc.requestAccess(handle, deviceNumber);
    if (this.isPowerDevice) return modules.AntPlusBikePowerPcc.requestAccess(handle, deviceNumber);
    // Nothing is requested for cadence yet. The step waits for the speed side, which the request
    // below opens, to report Tracking.
    if (this.isSpeedCadenceDevice) this.armCadenceStep();
    if (this.isSpeedCadenceDevice || this.isOnly(Type.BikeSpd)) {
      return modules.AntPlusBikeSpeedDistancePcc.requestAccess(handle, deviceNumber, this.isSpeedCadenceDevice);
    }
    this.logger.log(`connect Unhandled DeviceType for device named ${[...this.profiles.values()][0]?.displayName}`);
  }

  disconnect(): Promise<void> {
    // This lasts until an event makes onProfileStateChanged work out the state anew.
    this.connectionState = LowLevelDeviceState.Disconnecting;
    return this.close();
  }

  /** The state of the connection follows through the profiles' events. */
  async close(): Promise<void> {
    // Must come before the closing. Otherwise a late Tracking event from the speed side could open
    // the cadence side of a device that is being closed.
    this.cancelCadenceStep?.();
    this.cancelCadenceStep = null;
    // The modules are closed side by side. If one fails, the others have been called all the same,
    // and the promise rejects with the first failure.
    await Promise.all(
      [...this.profiles].map(async ([type, { displayName }]) => {
        const module = MODULE_OF_PROFILE.get(type);
        if (module) await this.modules[module].close(this.handle);
        else this.logger.log(`disconnect Unhandled DeviceType for device named ${displayName} of type ${type}`);
      }),
    );
  }

  /** The services open the cadence side of a combined sensor only once its speed side is tracked. */
  private armCadenceStep(): void {
    const isCadenceClosed = () =>
      this.stateOf(Type.BikeCadence) === State.Closed || this.stateOf(Type.BikeCadence) === State.Dead;
    // Clearing the field at the end, after failure as well as success, lets a later connect arm
    // the step again.
    const requestCadence = () =>
      this.modules.AntPlusBikeCadencePcc.requestAccess(this.handle, this.deviceNumber, true).finally(
        () => (this.cancelCadenceStep = null),
      );
    // An armed step is kept, so connecting twice cannot request cadence twice. The reaction fires
    // once at most, and at once if the condition already holds; even then the field is cleared
    // after this assignment, because the promise settles later.
    this.cancelCadenceStep ??= when(
      () => this.isSpeedProfileConnected && isCadenceClosed(),
      () => this.inBackground('requestAccess', requestCadence()),
    );
  }

  private stateOf(type: Type): State | undefined {
    return this.profiles.get(type)?.deviceState;
  }

  private hasProfileIn(...states: State[]): boolean {
    return [...this.profiles.values()].some(({ deviceState }) => states.includes(deviceState));
  }

  // Commands

  requestZeroCalibration(): Promise<void> {
    // The outcome arrives as events, which the router passes to calibrationEventListener.
    return this.modules.AntPlusBikePowerPcc.requestManualCalibration(this.handle);
  }

  requestSpindownCalibration(): Promise<void> {
    return this.modules.AntPlusFitnessEquipmentPcc.requestSpinDownCalibration(this.handle);
  }

  /** The services cannot cancel a spindown. */
  async cancelSpindownCalibration(): Promise<void> {}

  requestSetTrainerMode(request: TrainerModeCommand): void {
    const trainer = this.modules.AntPlusFitnessEquipmentPcc;
    if (request.mode === TrainerMode.Erg) {
      // Targets below zero are raised to zero, so -20 watts is sent as 0.
      this.inBackground(
        'requestSetTargetPower',
        trainer.requestSetTargetPower(this.handle, Math.max(0, request.targetWatts)),
      );
    } else if (request.mode === TrainerMode.Resistance) {
      // The module takes the scale times a hundred: 0.35 is sent as 35.
      this.inBackground(
        'requestSetBasicResistance',
        trainer.requestSetBasicResistance(this.handle, 100 * request.scale),
      );
    } else {
      // Nothing is sent in this case, so the trainer gets no new setting.
      this.logger.log('requestSetTrainerMode - Standard mode is not implemented');
    }
  }

  requestSetUserConfiguration(): void {
    this.logger.log('requestSetUserConfiguration - Not implemented');
  }

  /**
   * The caller goes on without waiting. The catch keeps a failed call from becoming an unhandled
   * rejection.
   */
  private inBackground(call: string, work: Promise<void>): void {
    work.catch((failure: unknown) => this.logger.log(`${call} failed for device ${this.handle}:`, failure));
  }
}
