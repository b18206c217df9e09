/*
 * Turns the broadcasts of one ANT+ sensor into readings, and carries commands back to it. The
 * connector hands over each data message; a second copy from another channel is dropped, and the
 * page then goes to the handlers, which keep what they decode. The getters hold no values of their
 * own but pick from the handlers in a fixed order of preference. Handlers and device share one
 * connection, which the handlers send through and which connect, disconnect and dispose act on.
 */
import { inject } from '@app/core/container/inject';
import { SensorType } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { GetNow, TimerFactoryType } from '@app/core/system/platformTokens';
import type { Timers } from '@platform/timers/Timers';
import { action, makeObservable, observable } from 'mobx';
import type { CalibrationEventListener } from '../../model/calibration';
import { DefaultWheelCircumference } from '../../model/CompositeDevice';
import type { ANTDevice, UserConfiguration } from '../../model/sides';
import type { TrainerModeCommand } from '../../model/trainerModes';
import { LostState } from '../LostState';
import { displayNameOf, productInfoTimeoutOf } from '../sensorKinds';
import { ANTChannelPool } from './ANTChannelPool';
import type { ChannelConfig, DataMessage } from './antMessages';
import { ANTMessageSender } from './ANTMessageSender';
import { antBatteryStatusToBatteryLevel, antDeviceTypeIdToSensorType } from './antPlusProfiles';
import { ChannelBasedANTConnection } from './ChannelBasedANTConnection';
import { ANTFecPageHandler } from './pages/ANTFecPageHandler';
import { ANTFecCalibration, ANTPowerMeterCalibration } from './pages/calibrationPages';
import {
  ANTBatteryStatusStat,
  ANTErrorDescriptionPageHandler,
  ANTManufacturersInformationStat,
  ANTProductInformationStat,
} from './pages/commonPages';
import { type PageContext, type PageHandler, type ReceivedPage, toReceivedPage } from './pages/PageHandler';
import {
  ANTBikePowerCtfPageHandler,
  ANTBikePowerStandardCrankTorquePageHandler,
  ANTBikePowerStandardPowerOnlyPageHandler,
  ANTBikePowerStandardWheelTorquePageHandler,
} from './pages/powerPages';
import { ANTCadenceStat, ANTHeartRateStat, ANTSpeedCadenceStat, ANTSpeedStat } from './pages/sensorPages';

/**
 * The devices share one channel pool and one message sender, while each gets a connection of its
 * own.
 */
export class iOSANTDeviceFactory {
  static readonly singleton = true;

  constructor(
    private readonly pool = inject(ANTChannelPool),
    private readonly sender = inject(ANTMessageSender),
    private readonly timers = inject(TimerFactoryType),
    private readonly now = inject(GetNow),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ANT'),
  ) {}

  /**
   * Doesn't connect. The new device can take pages at once, and the connector gives it the message
   * that led to its discovery before announcing it.
   */
  create(channelConfig: ChannelConfig): iOSANTDevice {
    const connection = new ChannelBasedANTConnection(this.pool, this.sender, channelConfig, this.timers);
    return new iOSANTDevice(connection, this.timers, this.now, this.logger);
  }
}

/**
 * Only undefined is skipped, so a reading of 0 counts: of the powers undefined, 0 and 200, the
 * result is 0. Gives undefined when no handler has a value.
 */
function firstValue<Key extends string>(
  key: Key,
  handlers: readonly Record<Key, number | undefined>[],
): number | undefined {
  return handlers.find((handler) => handler[key] !== undefined)?.[key];
}

/**
 * One sensor or trainer on the raw ANT stack. Every page goes to all of its handlers, and each reading comes from the first
 * handler that has a value. Observable.
 */
export class iOSANTDevice implements ANTDevice {
  readonly deviceNumber: number;
  /**
   * Fixed for the life of the device. When a better kind of sensor is heard under the same number,
   * the connector replaces the whole device.
   */
  readonly sensorType: SensorType;
  /**
   * Counts the pages that reach the handlers, so a dropped repetition doesn't add to it.
   */
  reportCount = 0;
  offset: number | null = null;

  private calibrationEventListener: CalibrationEventListener | null = null;
  private userConfigurationStore: UserConfiguration | null = null;
  /**
   * The last page that was accepted and may still be followed by its copy; null before the first
   * page and right after a copy was dropped.
   */
  private latest: { readonly channel: number; readonly page: ReceivedPage } | null = null;
  private readonly lostState: LostState;
  private readonly handlers;
  private readonly messageHandlers: readonly PageHandler[];

  constructor(
    private readonly connection: PageContext['connection'] &
      Pick<ChannelBasedANTConnection, 'state' | 'connect' | 'disconnect'>,
    timers: Timers,
    private readonly now: () => number,
    private readonly logger: ITaggedLogger,
  ) {
    this.deviceNumber = connection.channelConfig.deviceNumber;
    this.sensorType = antDeviceTypeIdToSensorType(connection.channelConfig.deviceTypeId);
    this.lostState = new LostState(timers, false, (isLost) => this.log(isLost ? 'Device lost:' : 'Device found:'));
    this.handlers = createHandlers({
      connection,
      timers,
      now,
      logger,
      // These three are functions because their values can change after the handlers are built. A
      // handler that kept the value itself would miss a later listener, offset or wheel size.
      listener: () => this.calibrationEventListener,
      offset: () => this.offset ?? 0,
      // With || instead of ??, a stored circumference of 0 also gives way to the default.
      wheelCircumference: () => this.userConfigurationStore?.wheelCircumference || DefaultWheelCircumference,
    });
    // Object.values follows the order in which the keys were written, which is what makes the
    // order in createHandlers the order of dispatch.
    this.messageHandlers = Object.values(this.handlers);
    // As an action, the dispatch is one batch: observers react after the last handler has seen the
    // page, not between two handlers.
    makeObservable(this, { reportCount: observable, offset: observable, onANTMessageReceived: action });
  }

  /**
   * The check for a repetition must come first, or a page heard on two channels would be counted
   * and decoded twice.
   */
  onANTMessageReceived(message: DataMessage): void {
    const page = toReceivedPage(message, this.now());
    if (this.isRepetition(message.channel, page)) return;
    this.lostState.onSeen();
    this.reportCount++;
    for (const handler of this.messageHandlers) handler.onANTMessageReceived(page);
  }

  /** While the search runs, a page arrives over its channel and over the device's own. */
  private isRepetition(channel: number, page: ReceivedPage): boolean {
    const { latest } = this;
    // Page A on channel 0 is accepted; the same A on channel 3 is dropped and clears the memory,
    // so the next A is accepted on either channel. Equal bytes on the same channel are a new page,
    // since a sensor may repeat itself. The device type is compared because a trainer can also
    // broadcast as another kind of sensor under its number.
    const isRepeated =
      latest !== null &&
      latest.channel !== channel &&
      latest.page.deviceTypeId === page.deviceTypeId &&
      latest.page.bytes.every((byte, index) => byte === page.bytes[index]);
    // A third page with these bytes is a new one, whichever way it comes.
    this.latest = isRepeated ? null : { channel, page };
    return isRepeated;
  }

  setCalibrationEventListener(listener: CalibrationEventListener): void {
    this.calibrationEventListener = listener;
  }

  setUserConfigurationStore(store: UserConfiguration): void {
    this.userConfigurationStore = store;
  }

  // What it is

  get displayName() {
    return displayNameOf(this.sensorType) ?? 'Device';
  }

  get productInfoTimeout() {
    return productInfoTimeoutOf(this.sensorType);
  }

  get isFecDevice() {
    return this.sensorType === SensorType.Trainer;
  }

  get supportsPower() {
    return this.isFecDevice || this.sensorType === SensorType.Power;
  }

  get supportsCadence() {
    return [SensorType.Cadence, SensorType.SpeedCadence, SensorType.Trainer].includes(this.sensorType);
  }

  /**
   * A power meter can gain speed support while it runs, once its wheel torque handler reports it.
   */
  get supportsSpeed() {
    const isSpeedSensor = [SensorType.Speed, SensorType.SpeedCadence, SensorType.Trainer].includes(this.sensorType);
    return isSpeedSensor || this.handlers.wheelTorque.supportsSpeed;
  }

  get supportsHeartRate() {
    return this.sensorType === SensorType.HeartRate;
  }

  get manufacturerId() {
    return firstValue('manufacturerId', [this.handlers.manufacturerInfo, ...this.backgroundPages]);
  }

  get modelNumber() {
    return firstValue('modelNumber', [this.handlers.manufacturerInfo, ...this.backgroundPages]);
  }

  get hardwareVersion() {
    return firstValue('hardwareRevision', [this.handlers.manufacturerInfo, ...this.backgroundPages]);
  }

  /**
   * The common page calls this field softwareRevision and the background pages softwareVersion, so
   * a single firstValue can't cover both.
   */
  get softwareVersion() {
    return this.handlers.productInfo.softwareRevision ?? firstValue('softwareVersion', this.backgroundPages);
  }

  private get backgroundPages() {
    const { cadenceStat, heartRateStat, speedStat } = this.handlers;
    return [cadenceStat, heartRateStat, speedStat];
  }

  // Readings

  get power() {
    return firstValue('power', this.powerPages);
  }

  /**
   * Cadence measured along with power is preferred to that of a separate cadence handler.
   */
  get cadence() {
    return firstValue('cadence', [...this.powerPages, this.handlers.cadenceStat, this.handlers.speedCadenceStat]);
  }

  get speed() {
    const { fecHandler, wheelTorque, speedStat, speedCadenceStat } = this.handlers;
    return firstValue('speed', [fecHandler, wheelTorque, speedStat, speedCadenceStat]);
  }

  get heartRate() {
    return this.handlers.heartRateStat.heartRate;
  }

  /**
   * The heart rate handler supplies a level, while the others supply a status code that still
   * needs converting: Low (4) becomes 0.25. A heart rate sensor doesn't fall back on the other
   * handlers.
   */
  get batteryLevel() {
    const { heartRateStat, batteryStatusStat, cadenceStat, speedStat } = this.handlers;
    if (this.supportsHeartRate) return heartRateStat.batteryLevel;
    return antBatteryStatusToBatteryLevel(firstValue('batteryStatus', [batteryStatusStat, cadenceStat, speedStat]));
  }

  /**
   * The order is the preference: a trainer's own pages come first, and both crank torque handlers
   * come before the plain power page.
   */
  private get powerPages() {
    const { fecHandler, crankTorque, crankTorqueFrequency, powerOnly, wheelTorque } = this.handlers;
    return [fecHandler, crankTorque, crankTorqueFrequency, powerOnly, wheelTorque];
  }

  // The link

  get isLost() {
    return this.lostState.isLost;
  }

  get connectionState() {
    return this.connection.state;
  }

  connect(): Promise<void> {
    return this.logged('Connect', () => this.connection.connect());
  }

  disconnect(): Promise<void> {
    return this.logged('Disconnect', () => this.connection.disconnect());
  }

  /** Gives the channel back, if there is one. Never rejects. */
  async dispose(): Promise<void> {
    // Comes before the await, so that lost detection doesn't go on while the disconnect is
    // pending.
    this.lostState.dispose();
    // The failure stops here because the connector waits for several devices with Promise.all,
    // where one rejection would reject the whole removal.
    await this.connection.disconnect().catch(() => this.log('Disconnect failed'));
  }

  // Commands

  async requestSetTrainerMode(request: TrainerModeCommand): Promise<void> {
    // For anything but a trainer this resolves without sending.
    if (this.isFecDevice) await this.handlers.fecHandler.setTrainerMode(request);
  }

  requestZeroCalibration(): Promise<void> {
    return this.handlers.powerMeterCalibration.requestZeroCalibration();
  }

  requestSpindownCalibration(): Promise<void> {
    // Must come before the request: a target still waiting to be sent could otherwise reach the
    // trainer during the spindown and end it.
    this.handlers.fecHandler.forgetTarget();
    return this.handlers.fecCalibration.requestSpindownCalibration();
  }

  cancelSpindownCalibration(): Promise<void> {
    return this.handlers.fecCalibration.cancelSpindownCalibration();
  }

  /**
   * Takes a function, not a promise, so that the start is logged before the work begins. A failure
   * is logged and thrown on to the caller.
   */
  private async logged(operation: string, run: () => Promise<void>): Promise<void> {
    this.log(`${operation} start`);
    try {
      await run();
    } catch (failure) {
      this.log(`${operation} failed`);
      throw failure;
    }
    this.log(`${operation} succeeded`);
  }

  private log(text: string): void {
    const { deviceNumber, deviceTypeId } = this.connection.channelConfig;
    this.logger.log(text, { deviceNumber, deviceTypeId });
  }
}

/** Pages are dispatched in this order. */
function createHandlers(context: PageContext) {
  // A handler added here receives pages without further wiring, but its values show up only once a
  // getter reads them by its key.
  return {
    fecHandler: new ANTFecPageHandler(context),
    batteryStatusStat: new ANTBatteryStatusStat(context),
    crankTorque: new ANTBikePowerStandardCrankTorquePageHandler(context),
    crankTorqueFrequency: new ANTBikePowerCtfPageHandler(context),
    powerOnly: new ANTBikePowerStandardPowerOnlyPageHandler(context),
    wheelTorque: new ANTBikePowerStandardWheelTorquePageHandler(context),
    cadenceStat: new ANTCadenceStat(),
    errorDescriptionHandler: new ANTErrorDescriptionPageHandler(context),
    heartRateStat: new ANTHeartRateStat(),
    manufacturerInfo: new ANTManufacturersInformationStat(context),
    productInfo: new ANTProductInformationStat(context),
    powerMeterCalibration: new ANTPowerMeterCalibration(context),
    fecCalibration: new ANTFecCalibration(context),
    speedStat: new ANTSpeedStat(context),
    speedCadenceStat: new ANTSpeedCadenceStat(context),
  };
}
