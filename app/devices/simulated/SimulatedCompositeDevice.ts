/*
 * Plays a sensor or trainer with nothing but timers and a config. Connecting starts a repeating
 * report and a delayed change of the link. Each report copies the configured values into one
 * readings object, and the power, cadence, speed and heart rate getters answer from that object,
 * not from the config. Trainer commands reach the readings by the same path, because they only
 * change the config. Leaving the connected state empties the readings, and a config with
 * `discovered` false ends the link, the reports and a calibration at once.
 */
import {
  AutoZeroStatus,
  SensorType,
  TrainerMode,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { SimulatedDeviceConfig } from '@app/domain/settings/MemberSettings';
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { CalibrationOutcome, ZeroOffset } from '../model/calibration';
import type { Clock } from '../model/Clock';
import { CompositeDevice } from '../model/CompositeDevice';
import type { Readings } from '../model/Device';
import { LowLevelDeviceState, NetworkType, UserFriendlyNetworkType } from '../model/deviceStates';
import type { BLEDevice } from '../model/sides';
import type { TrainerModeCommand } from '../model/trainerModes';
import { blankConfig } from './simulatedConfigs';

type Report = Readings & { readonly count: number };

const LINK_DELAY = 1000;
const REPORT_PERIOD = 1000;
const CALIBRATION_TIME = 2000;
/**
 * Shared by the simulated devices, so a report has to replace the whole object and must not write
 * into it.
 */
const NO_READINGS: Report = { count: 0, power: null, heartRate: null, speed: null, cadence: null };
/** The share of an ERG target that a rider with this outcome holds. */
const ERG_FACTORS: Partial<Record<Outcome, number>> = {
  [Outcome.SuperPass]: 1.1,
  [Outcome.Struggle]: 0.91,
  [Outcome.Fail]: 0.8,
};

/** The Bluetooth side of a simulated device gives it an identity and nothing else. */
export class SimulatedBleDevice implements BLEDevice {
  /**
   * Stays Disconnected even while the simulated device is connected. The state that counts is
   * `link` in the composite device.
   */
  readonly connectionState = LowLevelDeviceState.Disconnected;
  readonly isLost = false;
  readonly advertisingDataCount = 0;
  readonly supportedServices = [];
  readonly characteristicNotification = { count: 0 };

  constructor(
    readonly advertisingName: string,
    readonly deviceIdentifier: string,
  ) {}

  connectAndObserve(): void {}
  disconnect(): void {}
  async writeCharacteristicWithResponse(): Promise<void> {}
  async writeCharacteristicWithoutResponse(): Promise<void> {}
}

/**
 * Undefined until the first start. Clearing an undefined timer does nothing, so the methods below
 * clear without checking.
 */
type Timer = ReturnType<typeof setTimeout> | undefined;

/** Pretends to be a Bluetooth sensor or trainer, so that everything above the radios runs without hardware. Observable. */
export class SimulatedCompositeDevice extends CompositeDevice {
  override readonly isSimulated = true;
  config: SimulatedDeviceConfig;

  private link = LowLevelDeviceState.Disconnected;
  private readings = NO_READINGS;
  private calibrating = false;
  private calibrationResult: CalibrationOutcome<ZeroOffset> | null = null;
  private linkTimer: Timer;
  private reportTimer: Timer;
  private calibrationTimer: Timer;

  constructor(
    readonly simulatedSide: SimulatedBleDevice,
    logger: ITaggedLogger,
    clock: Clock,
    config?: SimulatedDeviceConfig,
  ) {
    super(logger, clock);
    // Later entries win. The given config overrides the blank values and the advertised name, but
    // the id comes from the Bluetooth side, so both objects answer to the same id.
    this.config = {
      ...blankConfig,
      name: simulatedSide.advertisingName,
      ...config,
      id: simulatedSide.deviceIdentifier,
    };
    // Timers call `changeLink` and `report` later, outside any running action, so both are actions
    // themselves. `config` and `readings` are tracked by reference: they must be replaced, since a
    // write into either object would notify nobody.
    makeObservable<this, 'link' | 'readings' | 'calibrating' | 'calibrationResult' | 'changeLink' | 'report'>(this, {
      config: observableRef,
      link: observable,
      readings: observableRef,
      calibrating: observable,
      calibrationResult: observableRef,
      loadConfig: action,
      configure: action,
      dropLink: action,
      changeLink: action,
      report: action,
    });
    this.setBle(simulatedSide);
  }

  // Configuration

  /** A connected device reports the new values a second from now. */
  loadConfig(config: SimulatedDeviceConfig): void {
    // Values that the given config leaves out fall back to the blank ones instead of staying as
    // they were.
    this.configure({ ...blankConfig, ...config });
    if (this.isConnected) this.startReporting();
  }

  /** Changes some values, and leaves the rhythm of the reports as it is. */
  configure(changes: Partial<SimulatedDeviceConfig>): void {
    // The id comes last, so that a config copied from another device cannot change the identity of
    // this one.
    this.config = { ...this.config, ...changes, id: this.id };
    // This runs after every change that leaves the device switched off, not just at the moment of
    // switching.
    if (!this.isDiscovered) this.dropLink();
  }

  get isDiscovered(): boolean {
    return this.config.discovered;
  }

  setIsDiscovered(discovered: boolean): void {
    this.configure({ discovered });
  }

  override get name(): string {
    return this.config.name;
  }

  override get sensorType(): SensorType {
    return this.config.sensorType;
  }

  // The link

  override get networkType(): UserFriendlyNetworkType {
    return UserFriendlyNetworkType.Bluetooth;
  }

  override get actualNetworkType(): NetworkType {
    return NetworkType.Btle;
  }

  override get signalStrength(): number {
    return -50;
  }

  override get state(): LowLevelDeviceState {
    return this.link;
  }

  override async connect(): Promise<void> {
    // A second call while connecting would restart the link timer and put the connection off. A
    // call while disconnecting is let through, and `changeLink` then cancels the pending
    // disconnection.
    if (!this.isDiscovered || this.isConnected || this.link === LowLevelDeviceState.Connecting) return;
    // The interval is set before the link timer and both take 1000 ms, so the first report
    // normally comes just before the link turns Connected. The change to Connected keeps the
    // readings, and the device has values from the start, with a count of 1.
    this.startReporting();
    this.changeLink(LowLevelDeviceState.Connecting, LowLevelDeviceState.Connected);
  }

  override async disconnect(): Promise<void> {
    if (this.link === LowLevelDeviceState.Disconnected) return;
    // A report during the Disconnecting second would fill the readings again after `changeLink`
    // has emptied them.
    clearInterval(this.reportTimer);
    this.changeLink(LowLevelDeviceState.Disconnecting, LowLevelDeviceState.Disconnected);
  }

  /** Ends the connection at once, as pulling the plug would. */
  dropLink(): void {
    clearInterval(this.reportTimer);
    this.endCalibration();
    // Without a second state nothing is scheduled, and the pending link timer is cleared, so a
    // connection that was under way does not complete.
    this.changeLink(LowLevelDeviceState.Disconnected);
  }

  /**
   * Sets the link now and, if `soon` is given, once more after the delay. There is one link timer,
   * so the newest request wins over an earlier one that is still waiting. Any state but Connected
   * empties the readings, which also sets the report count back to 0.
   */
  private changeLink(now: LowLevelDeviceState, soon?: LowLevelDeviceState): void {
    clearTimeout(this.linkTimer);
    this.link = now;
    if (now !== LowLevelDeviceState.Connected) this.readings = NO_READINGS;
    if (soon) this.linkTimer = setTimeout(() => this.changeLink(soon), LINK_DELAY);
  }

  // Readings

  override get reportCount(): number {
    return this.readings.count;
  }

  override get supportsPower(): boolean {
    return this.config.supportsPower;
  }

  override get supportsCadence(): boolean {
    return this.config.supportsCadence;
  }

  override get supportsSpeed(): boolean {
    return this.config.supportsSpeed;
  }

  override get supportsHeartRate(): boolean {
    return this.config.supportsHeartRate;
  }

  override get power(): number | null {
    return this.readings.power;
  }

  override get cadence(): number | null {
    return this.readings.cadence;
  }

  override get speed(): number | null {
    return this.readings.speed;
  }

  override get heartRate(): number | null {
    return this.readings.heartRate;
  }

  /**
   * Clearing first keeps a single interval per device. Two of them would raise the count twice a
   * second. After a restart the next report is a full period away.
   */
  private startReporting(): void {
    clearInterval(this.reportTimer);
    this.reportTimer = setInterval(() => this.report(), REPORT_PERIOD);
  }

  private report(): void {
    const { config } = this;
    // A value that is configured but not supported is reported as null. The count rises even if
    // the values are the same as before, so a steady sensor still shows that it is reporting.
    this.readings = {
      count: this.reportCount + 1,
      power: config.supportsPower ? config.powerToReport : null,
      heartRate: config.supportsHeartRate ? config.heartRateToReport : null,
      speed: config.supportsSpeed ? config.speedToReport : null,
      cadence: config.supportsCadence ? config.cadenceToReport : null,
    };
  }

  // The trainer

  override get isTrainer(): boolean {
    return this.sensorType === SensorType.Trainer;
  }

  override get supportedTrainerModes(): readonly TrainerMode[] {
    return this.config.supportedTrainerModes;
  }

  /**
   * Follows an ERG target by changing the power to report, which the next report picks up. With a
   * target of 200 watts, Struggle gives 200 * 0.91 = 182 and Fail gives 160. Pass has no entry in
   * the table and a missing classification counts as Pass, so both hold the full 200. Other modes
   * leave the power as it is.
   */
  override setTrainerMode(command: TrainerModeCommand): void {
    if (command.mode !== TrainerMode.Erg || !this.config.useErgFollow) return;
    const factor = ERG_FACTORS[this.config.classification ?? Outcome.Pass] ?? 1;
    this.configure({ powerToReport: command.targetWatts * factor });
  }

  // Calibration

  override get supportsZeroCalibration(): boolean {
    return this.config.supportsZeroCalibration;
  }

  override get isCalibrating(): boolean {
    return this.calibrating;
  }

  override get zeroCalibrationResult(): CalibrationOutcome<ZeroOffset> | null {
    return this.calibrationResult;
  }

  /**
   * The promise resolves at once, not when the calibration is over: callers have to watch
   * `isCalibrating` and the result. A repeated request starts the two seconds again, and the
   * previous result stays readable until the new one replaces it.
   */
  override async requestCalibration(): Promise<void> {
    clearTimeout(this.calibrationTimer);
    runInAction(() => (this.calibrating = true));
    const finish = action(() => {
      this.calibrating = false;
      // Success is read from the config when the time is up, so a change made during the
      // calibration still counts.
      this.calibrationResult = {
        successful: this.config.zeroCalibrationReportSuccess,
        data: { offset: -100, timestamp: this.clock.now(), autoZeroStatus: AutoZeroStatus.NotSupported },
      };
    });
    this.calibrationTimer = setTimeout(finish, CALIBRATION_TIME);
  }

  override async cancelCalibration(): Promise<void> {
    runInAction(() => this.endCalibration());
  }

  /**
   * Leaves the last result in place. It is not an action itself, so callers must run it inside
   * one, as `dropLink` and `cancelCalibration` do.
   */
  private endCalibration(): void {
    clearTimeout(this.calibrationTimer);
    this.calibrating = false;
  }
}
