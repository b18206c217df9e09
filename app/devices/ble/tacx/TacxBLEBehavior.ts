/*
 * Controls a Tacx trainer by passing ANT+ FE-C messages through its Bluetooth service and, where
 * present, by reading its CSC measurements. Each valid message goes to the FE-C controller, which
 * supplies power, cadence, page speed and calibration results. The same arrival then releases at
 * most one command from the queue that this class and the controller share. The model, taken from
 * the advertised name, decides which source the speed comes from and which abilities are offered.
 */
import { SensorType, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { action, makeObservable, observable, observableRef } from 'mobx';
import { ANTPlusMessageFEDeviceControllerBehavior } from '../../ant/fec/ANTPlusMessageFEDeviceControllerBehavior';
import { DATATYPE_ACKNOWLEDGED, page, type, validate } from '../../ant/fec/fecMessage';
import {
  PAGE_0x10_SPEED,
  PAGE_0x19_INSTANTANEOUS_CADENCE,
  PAGE_0x19_INSTANTANEOUS_POWER_TOTAL,
  SubPagesOfPage0x11ForFec as FecPage,
} from '../../ant/fec/pageParsers';
import { TacxBLEANTPlusCommandQueue } from '../../ant/fec/TacxBLEANTPlusCommandQueue';
import type { CalibrationOutcome, Spindown } from '../../model/calibration';
import type { CompositeDevice } from '../../model/CompositeDevice';
import type { BLEBehaviorFactory, BLECharacteristic, BLEDevice } from '../../model/sides';
import { ResistanceMode, type TrainerModeCommand } from '../../model/trainerModes';
import { BaseBLEBehavior, lowerCaseName, offers } from '../BaseBLEBehavior';
import { base64EncArr } from '../gatt/bytes';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { Services } from '../gatt/services';
import { CyclingSpeedCadenceMeasurement } from '../sensors/CyclingSpeedCadenceMeasurement';

/**
 * The prefixes end in a space because they are matched against the start of a longer name.
 */
const NAME_PREFIXES = ['tacx bushido ', 'tacx flux ', 'tacx neo ', 'tacx vortex ', 'tacx flux-2 ', 'tacx flow '];
/** The first of these words that is in a trainer's name decides its resistance in a test. */
const TEST_RESISTANCES = [
  ['vortex', 0.6],
  ['bushido', 0.15],
  ['neo 2', 0.6],
  ['neo', 0.15],
  ['flux', 0.2],
] as const;
const DEFAULT_TEST_RESISTANCE = 0.6;
/** Kilometres per hour, until the trainer names its own. */
const DEFAULT_READY_SPEED = 32;
/** For this many milliseconds, a CSC Measurement's speed is preferred to that of the FE-C pages. */
const CSC_PREFERENCE = 1200;

/** A trainer that tunnels ANT+ FE-C messages through Bluetooth. Observable. */
export class TacxBLEBehavior extends BaseBLEBehavior {
  readonly sensorType = SensorType.Trainer;
  readonly isTrainer = true;
  readonly supportsPower = true;
  readonly supportsCadence = true;
  readonly supportsSpeed = true;
  readonly supportedTrainerModes = [TrainerMode.Erg, TrainerMode.Resistance];
  readonly defaultErgPower = 50;
  readonly requiresWheelCircumference = true;
  readonly requiresRiderWeight = true;
  /** Only the page inside a message tells which readings it renews. */
  protected override readonly measurements = [];

  /** It stays true after the result, until the calibration is cancelled. */
  isCalibrating = false;
  /**
   * Stays null until init, so the getters that read it fall back to null or a default before then.
   */
  private feDeviceControllerBehavior: ANTPlusMessageFEDeviceControllerBehavior | null = null;
  private readonly cscMeasurement = new CyclingSpeedCadenceMeasurement();
  private readonly antPlusCommandQueue = new TacxBLEANTPlusCommandQueue();
  /** When the last page with the trainer's speed arrived, in milliseconds since the Unix epoch. */
  private speedPageTime = 0;

  constructor(logger: ITaggedLogger) {
    super(logger);
    // Private members have to be named in the type argument, as the typing of makeObservable does
    // not accept them otherwise.
    makeObservable<this, 'feDeviceControllerBehavior' | 'speedPageTime'>(this, {
      isCalibrating: observable,
      feDeviceControllerBehavior: observableRef,
      speedPageTime: observable,
      init: action,
      onBLECharacteristicNotify: action,
      requestCalibration: action,
      cancelCalibration: action,
    });
  }

  get speedBehavior(): 'neo' | 'flux2' | 'general' {
    // The whole name must equal 'tacx neo'. A longer one such as 'tacx neo 2t' is 'general',
    // though the checks that use includes('neo') do match it.
    if (this.model === 'tacx neo') return 'neo';
    return this.model.startsWith('tacx flux-2') ? 'flux2' : 'general';
  }

  get speed(): number | null {
    const { speed, timestamp } = this.cscMeasurement;
    // The age is counted up to the last speed page, not to the present. With CSC data at 10,000 ms
    // and a page at 11,000 the gap is 1000, so the CSC speed is used; a page at 11,200 makes it
    // 1200 and the page speed takes over. CSC data newer than the page gives a negative gap and
    // counts as recent.
    const isRecent = timestamp !== null && this.speedPageTime - timestamp < CSC_PREFERENCE;
    const usesCsc = this.speedBehavior === 'neo' || (this.speedBehavior === 'general' && isRecent);
    return usesCsc ? speed : this.reading(PAGE_0x10_SPEED);
  }

  get cadence(): number | null {
    return this.reading(PAGE_0x19_INSTANTANEOUS_CADENCE);
  }

  get power(): number | null {
    return this.reading(PAGE_0x19_INSTANTANEOUS_POWER_TOTAL);
  }

  get defaultTestMode(): ResistanceMode {
    // The first match wins, so 'neo 2' has to stand before 'neo': 'tacx neo 2t' gets 0.6 and 'tacx
    // neo' 0.15. 'tacx flow' matches no word and gets the default.
    const match = TEST_RESISTANCES.find(([word]) => this.model.includes(word));
    return new ResistanceMode(match?.[1] ?? DEFAULT_TEST_RESISTANCE);
  }

  get trainerTimeOffset(): number {
    return this.model.includes('neo') ? 0 : (this.feDeviceControllerBehavior?.trainerTimeOffset ?? 0);
  }

  get supportsSpindownCalibration(): boolean {
    return !this.model.includes('neo');
  }

  get isCalibrationReady(): boolean {
    return this.isCalibrating;
  }

  get spindownCalibrationResult(): CalibrationOutcome<Spindown> | null {
    return this.feDeviceControllerBehavior?.result ?? null;
  }

  get spindownCalibrationReadySpeed(): number {
    // The || also replaces a ready speed of 0, which ?? would let through.
    return this.feDeviceControllerBehavior?.spindownCalibrationReadySpeed || DEFAULT_READY_SPEED;
  }

  override init(device: CompositeDevice): void {
    super.init(device);
    const controller = new ANTPlusMessageFEDeviceControllerBehavior(
      this.antPlusCommandQueue,
      device.userConfigurationStore,
      true,
    );
    this.feDeviceControllerBehavior = controller;
    controller.init();
    this.own(() => controller.dispose());
    this.watch(
      () => this.riderWheelCircumference,
      (millimetres) => this.cscMeasurement.setWheelCircumference(millimetres),
    );
    this.whenDisconnected(() => {
      controller.cancelCalibration();
      this.antPlusCommandQueue.onDisconnected();
    });
  }

  async onBLECharacteristicNotify(_serviceUuid: string, characteristic: BLECharacteristic): Promise<void> {
    const revolutions = valueOf(characteristic, Characteristics.CscMeasurement);
    if (revolutions) {
      this.cscMeasurement.update(revolutions);
      // Marks the speed as fresh when there is wheel data, except on a flux2, whose speed is read
      // from the FE-C pages and must not be kept alive by CSC data.
      if (revolutions.wheel && this.speedBehavior !== 'flux2') this.renew(['speed']);
    }
    const message = valueOf(characteristic, Characteristics.TacxNotifyRx);
    // An invalid message is dropped entirely, so it does not release a queued command either.
    if (!message || !validate(message)) return;
    // The MobX action covers what runs before the first await, so the state changes in receive
    // have to come ahead of sending.
    this.receive(message);
    await this.sendNextCommand();
  }

  /** The command leaves with one of the trainer's next messages. */
  setTrainerMode(command: TrainerModeCommand): void {
    this.feDeviceControllerBehavior?.setTrainerMode(command);
  }

  async requestCalibration(): Promise<void> {
    this.feDeviceControllerBehavior?.requestCalibration();
    this.isCalibrating = true;
  }

  async cancelCalibration(): Promise<void> {
    this.antPlusCommandQueue.forgetCalibration();
    this.isCalibrating = false;
  }

  private get model(): string {
    return lowerCaseName(this.device?.ble);
  }

  private reading(key: string): number | null {
    return this.feDeviceControllerBehavior?.reading(key) ?? null;
  }

  private receive(message: Uint8Array): void {
    this.feDeviceControllerBehavior?.onANTPlusMessageReceived(message);
    // Since measurements is empty, fresh readings are announced by hand here. One page carries
    // power and cadence, another the speed.
    if (page(message) === FecPage.FecTrainerDataPage_0x19) this.renew(['power', 'cadence']);
    // A 'neo' takes its speed from CSC data, so this page must not make an old speed look fresh.
    if (page(message) === FecPage.FecGeneralDataPage_0x10 && this.speedBehavior !== 'neo') {
      this.speedPageTime = this.device?.clock.now() ?? 0;
      this.renew(['speed']);
    }
  }

  /** The trainer takes one command for each message that it sends. */
  private async sendNextCommand(): Promise<void> {
    const message = this.antPlusCommandQueue.dequeue();
    if (!message) return;
    const write = [Services.TacxNotify.uuid, Characteristics.TacxNotifyTx.uuid, base64EncArr(message)] as const;
    // The message's own ANT+ type picks the kind of write: acknowledged data is written with a
    // response, the rest without.
    if (type(message) === DATATYPE_ACKNOWLEDGED) await this.device?.hardwareWriteBLEWithResponse(...write);
    else await this.device?.hardwareWriteBLEWithoutResponse(...write);
  }
}

/** The rider may have given the trainer another name. */
export function isTacx(device: BLEDevice): boolean {
  return (
    offers(device, Services.TacxNotify) || NAME_PREFIXES.some((prefix) => lowerCaseName(device).startsWith(prefix))
  );
}

export const TacxBLEBehaviorFactory: BLEBehaviorFactory = {
  // These trainers spread their services over several advertisements.
  needsMoreInfo: (device) => lowerCaseName(device).startsWith('tacx '),
  // A device without an advertised name is turned down even if it offers the Tacx service.
  create: (device, loggers) =>
    device.advertisingName && isTacx(device) ? new TacxBLEBehavior(loggers.makeTaggedLogger('TacxBLEBehavior')) : null,
};
