import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { autorun, makeObservable, observableRef, reaction, runInAction, when } from 'mobx';
import { type CompositeDevice, DefaultWheelCircumference } from '../model/CompositeDevice';
import { LowLevelDeviceState } from '../model/deviceStates';
import type { BLEBehavior, BLEDevice, ReadingKind } from '../model/sides';
import { base64EncArr } from './gatt/bytes';
import { Characteristics, MEASUREMENTS } from './gatt/characteristics';
import { type CharacteristicEntry, type ServiceEntry, valueOf } from './gatt/entries';
import { type GattCharacteristic, GattDevice } from './gatt/GattDevice';
import { Services } from './gatt/services';
import { ReadingFreshness } from './ReadingFreshness';

export const BATTERY_READ_PERIOD = 300_000;
const INFORMATION_LOG_DELAY = 5000;

/** What all Bluetooth behaviours share: battery, device information, and the means to follow a device. Observable. */
export abstract class BaseBLEBehavior implements BLEBehavior {
  device: CompositeDevice | null = null;
  /** The characteristics that the readings come from. A reading lapses when none of them has renewed it lately. */
  protected readonly measurements: readonly CharacteristicEntry[] = MEASUREMENTS;
  private readonly freshness = new ReadingFreshness();
  private disposers: (() => void)[] = [];

  /** The logger's tag is the behaviour's name. Watchers start in `init`, not here. */
  constructor(protected readonly logger: ITaggedLogger) {
    makeObservable(this, { device: observableRef });
  }

  get name(): string {
    return this.logger.tag;
  }

  init(device: CompositeDevice): void {
    this.attach(device);
    this.own(autorun(() => this.logDeviceInformation(), { delay: INFORMATION_LOG_DELAY }));
    this.own(
      when(
        () => this.batteryLevel !== null,
        () => this.pollBattery(),
      ),
    );
  }

  dispose(): void {
    for (const dispose of this.disposers) dispose();
    this.disposers = [];
    this.freshness.clear();
  }

  isFresh(kind: ReadingKind): boolean {
    return this.freshness.has(kind);
  }

  // What the device tells about itself

  get batteryLevelCharacteristic(): GattCharacteristic | undefined {
    return this.characteristicIn(Services.BatteryService, Characteristics.BatteryLevel);
  }

  get batteryLevel(): number | null {
    const level = valueOf(this.batteryLevelCharacteristic, Characteristics.BatteryLevel)?.batteryLevel?.level;
    return level === undefined || level > 100 ? null : level / 100;
  }

  get sensorLocation(): number | null {
    return this.characteristicIn(Services.CyclingPower, Characteristics.SensorLocation)?.raw?.at(0) ?? null;
  }

  get firmwareRevision(): string | null {
    return this.textIn(Services.DeviceInformation, Characteristics.FirmwareRevisionString);
  }

  get hardwareRevision(): string | null {
    return this.textIn(Services.DeviceInformation, Characteristics.HardwareRevisionString);
  }

  get manufacturerName(): string | null {
    return this.textIn(Services.DeviceInformation, Characteristics.ManufacturerNameString);
  }

  get modelNumber(): string | null {
    return this.textIn(Services.DeviceInformation, Characteristics.ModelNumberString);
  }

  get deviceName(): string | null {
    return this.textIn(Services.GenericAccess, Characteristics.DeviceName);
  }

  get systemId(): Uint8Array | null {
    return this.valueIn(Services.DeviceInformation, Characteristics.SystemId);
  }

  // For subclasses

  protected get gatt(): (GattDevice & BLEDevice) | null {
    const side = this.device?.ble;
    return side instanceof GattDevice ? side : null;
  }

  protected get isConnected(): boolean {
    return this.device?.isConnected ?? false;
  }

  /** The rider's, in millimetres. */
  protected get riderWheelCircumference(): number {
    return this.device?.userConfigurationStore.wheelCircumference ?? DefaultWheelCircumference;
  }

  /** The part of `init` that no behaviour can do without. */
  protected attach(device: CompositeDevice): void {
    runInAction(() => (this.device = device));
    this.watch(
      () => this.isConnected,
      (isConnected) => isConnected || this.freshness.clear(),
    );
    for (const entry of this.measurements) {
      this.watch(
        () => this.gatt?.getCharacteristic(entry.uuid)?.value ?? null,
        (value) => value !== null && this.freshness.renew(entry.readingsIn?.(value) ?? []),
      );
    }
  }

  protected characteristicIn(service: ServiceEntry, entry: CharacteristicEntry): GattCharacteristic | undefined {
    return this.gatt?.services.get(service.uuid)?.characteristics.get(entry.uuid);
  }

  protected valueIn<Value>(service: ServiceEntry, entry: CharacteristicEntry<Value>): Value | null {
    return valueOf(this.characteristicIn(service, entry), entry);
  }

  /** Writes with response where the characteristic allows it. Without it nothing is sent, and a failure is only logged. */
  protected async writeTo(entry: CharacteristicEntry, bytes: Uint8Array): Promise<void> {
    const { gatt } = this;
    const characteristic = gatt?.getCharacteristic(entry.uuid);
    if (!gatt || !characteristic) return;
    const { serviceUuid, uuid, properties } = characteristic;
    const base64 = base64EncArr(bytes);
    if (properties.isWritableWithResponse) await gatt.writeCharacteristicWithResponse(serviceUuid, uuid, base64);
    else if (properties.isWritableWithoutResponse)
      await gatt.writeCharacteristicWithoutResponse(serviceUuid, uuid, base64);
  }

  /** Runs the effect as an action, now and at every change, for as long as the behaviour lives. */
  protected watch<Value>(read: () => Value, effect: (value: Value) => unknown): void {
    this.own(reaction(read, (value) => void effect(value), { fireImmediately: true }));
  }

  /** Runs the effect as an action each time the link ends. */
  protected whenDisconnected(effect: () => unknown): void {
    const isDown = () => this.device?.state === LowLevelDeviceState.Disconnected;
    this.own(reaction(isDown, (hasEnded) => void (hasEnded && effect())));
  }

  /** For a behaviour that decodes its readings itself, and so knows best which of them have just arrived. */
  protected renew(kinds: readonly ReadingKind[]): void {
    this.freshness.renew(kinds);
  }

  /** The disposer is called when the behaviour ends. */
  protected own(disposer: () => void): void {
    this.disposers.push(disposer);
  }

  /** For work that nobody waits for. */
  protected inBackground(label: string, work: Promise<void> | undefined): void {
    work?.catch((failure: unknown) => this.logger.log(`${label} failed:`, failure));
  }

  private textIn(service: ServiceEntry, entry: CharacteristicEntry<string | Uint8Array>): string | null {
    const value = this.valueIn(service, entry);
    // The text ends up in a log line, and many devices pad it with zero bytes.
    return typeof value === 'string' ? value.replace(/\p{Cc}/gu, '') : null;
  }

  private logDeviceInformation(): void {
    this.logger.log(
      `deviceInformation: name: ${this.device?.name},  firmwareRevision: ${this.firmwareRevision}, ` +
        `hardwareRevision: ${this.hardwareRevision}, manufacturerName: ${this.manufacturerName}, ` +
        `modelNumber: ${this.modelNumber}, deviceName: ${this.deviceName}`,
    );
  }

  private pollBattery(): void {
    const timer = setInterval(() => {
      if (this.isConnected) this.inBackground('Reading the battery level', this.batteryLevelCharacteristic?.read?.());
    }, BATTERY_READ_PERIOD);
    this.own(() => clearInterval(timer));
  }
}

/** For factories. */
export function offers(device: BLEDevice, service: ServiceEntry): boolean {
  return device.supportedServices.includes(service.uuid);
}

/** The advertised name in lower case, or the empty text. */
export function lowerCaseName(device: BLEDevice | null | undefined): string {
  return device?.advertisingName?.toLowerCase() ?? '';
}
