import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { Peripheral, PeripheralCharacteristic, PeripheralService } from '@platform/bluetooth/BluetoothCentral';
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { Clock } from '../model/Clock';
import { LowLevelDeviceState } from '../model/deviceStates';
import type { BLEDevice } from '../model/sides';
import { FatalSubscriptions } from './FatalSubscriptions';
import { base64DecToArr, toHexString } from './gatt/bytes';
import { CharacteristicMap } from './gatt/characteristics';
import { type GattCharacteristic, GattDevice, GattService } from './gatt/GattDevice';
import { CscMeasurement } from './gatt/measurements';
import { ServicesMap } from './gatt/services';
import { NativeBleCharacteristic } from './NativeBleCharacteristic';
import { readWhileSilent } from './readWhileSilent';

/** A device is lost, and measurements have stopped, after this many milliseconds without a sign of them. */
export const LOST_AFTER = 15_000;
/** What fails on a new connection often works a moment later. These are the milliseconds between the attempts. */
const SETUP_PAUSES = [500, 1000, 2000];
/**
 * A link that brings no measurement for this many milliseconds is replaced by a new one. After as many silent links in a
 * row the sensor counts as idle and keeps its link, because some browsers may not find it again.
 */
const PATIENCE = [LOST_AFTER, 30_000, 60_000];

/** A Bluetooth peripheral: its connection, its known services, and whether it was heard of lately. Observable. */
export class NativeBleDevice extends GattDevice implements BLEDevice {
  advertisingDataCount = 0;
  /** In milliseconds since the Unix epoch, or 0 before the first sign of the device. */
  lastSeen = 0;
  seenRecently = false;
  connectionState = LowLevelDeviceState.Disconnected;
  characteristicNotification: { readonly count: number; readonly characteristic: NativeBleCharacteristic } | null =
    null;

  /** Aborted when the connection, or the attempt at one, ends. */
  private connection: AbortController | null = null;
  private seenTimer: ReturnType<typeof setTimeout> | undefined;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  /** How many links in a row have brought no measurement. */
  private silentLinks = 0;
  private redundant: readonly string[] = [];
  private readonly fatal = new FatalSubscriptions();

  constructor(
    private readonly peripheral: Peripheral,
    private readonly clock: Clock,
    private readonly logger: ITaggedLogger,
  ) {
    super();
    makeObservable<this, 'onSeen' | 'onDisconnected' | 'onCharacteristicNotify' | 'setConnectionState'>(this, {
      advertisingDataCount: observable,
      lastSeen: observable,
      seenRecently: observable,
      connectionState: observable,
      characteristicNotification: observableRef,
      onReceivedAdvertisingData: action,
      onSeen: action,
      onDisconnected: action,
      onCharacteristicNotify: action,
      setConnectionState: action,
    });
    peripheral.onDisconnected = () => {
      logger.log('Device disconnected', this.advertisingName);
      const uuid = this.fatal.onLinkDied();
      if (uuid) logger.log(`${this.advertisingName} cannot bear a subscription to ${uuid}, which is left out`);
      this.onDisconnected();
    };
  }

  get deviceIdentifier(): string {
    return this.peripheral.id;
  }

  get advertisingName(): string | null {
    return this.peripheral.name;
  }

  get supportedServices(): readonly string[] {
    return [...new Set([...this.peripheral.serviceUuids, ...this.services.keys()])];
  }

  get isLost(): boolean {
    return !this.seenRecently;
  }

  onReceivedAdvertisingData(): void {
    this.advertisingDataCount++;
    this.onSeen();
  }

  leaveOut(uuids: readonly string[]): void {
    const missed = this.redundant.filter((uuid) => !uuids.includes(uuid));
    this.redundant = uuids;
    const signal = this.connection?.signal;
    for (const service of this.services.values()) {
      for (const characteristic of service.characteristics.values()) {
        const isMissed = characteristic instanceof NativeBleCharacteristic && missed.includes(characteristic.uuid);
        if (signal && isMissed && this.isWanted(characteristic))
          this.monitor(characteristic, service, signal).catch((failure: unknown) =>
            this.logger.log(`Could not subscribe to ${characteristic.uuid}:`, failure),
          );
      }
    }
  }

  /** Returns at once. The outcome shows in `connectionState`. */
  connectAndObserve(): void {
    if (this.connection) return;
    this.connection = new AbortController();
    void this.connect(this.connection.signal);
  }

  disconnect(): void {
    if (!this.connection) return;
    this.setConnectionState(LowLevelDeviceState.Disconnecting);
    this.peripheral.cancelConnection();
    this.onDisconnected();
  }

  writeCharacteristicWithResponse(serviceUuid: string, uuid: string, base64: string): Promise<void> {
    return this.write('with', serviceUuid, uuid, base64DecToArr(base64));
  }

  writeCharacteristicWithoutResponse(serviceUuid: string, uuid: string, base64: string): Promise<void> {
    return this.write('without', serviceUuid, uuid, base64DecToArr(base64));
  }

  private async write(response: 'with' | 'without', serviceUuid: string, uuid: string, bytes: Uint8Array) {
    try {
      const characteristic = this.services.get(serviceUuid)?.characteristics.get(uuid);
      if (!(characteristic instanceof NativeBleCharacteristic))
        throw new Error('The characteristic was not discovered');
      const { remote, properties } = characteristic;
      // Models of one make differ in the kind of write that they allow, and the browser refuses the other.
      const getsResponse =
        response === 'with' ? properties.isWritableWithResponse : !properties.isWritableWithoutResponse;
      await (getsResponse ? remote.writeWithResponse(bytes) : remote.writeWithoutResponse(bytes));
    } catch (failure) {
      const what = `${bytes.join(',')} to ${uuid} on ${this.advertisingName}`;
      this.logger.log(`BLEError writing ${response} response`, what, failure);
    }
  }

  private async connect(signal: AbortSignal): Promise<void> {
    this.setConnectionState(LowLevelDeviceState.Connecting);
    try {
      await this.peripheral.connect();
      signal.throwIfAborted();
      runInAction(() => {
        this.connectionState = LowLevelDeviceState.Connected;
        this.onSeen();
      });
      this.fatal.onConnected();
      this.awaitMeasurement(PATIENCE[this.silentLinks]);
      const services = (await this.peripheral.services()).filter(({ uuid }) => ServicesMap.has(uuid));
      signal.throwIfAborted();
      await Promise.all(services.map((service) => this.discover(service, signal)));
      this.fatal.onSetUp();
      this.logger.log(`${this.advertisingName} offers ${this.describeServices()}`);
    } catch (failure) {
      if (signal.aborted) return;
      this.logger.log(`Could not connect to ${this.advertisingName}:`, failure);
      // A connection without its services is useless, and only a new one can help.
      this.peripheral.drop();
      if (!signal.aborted) this.onDisconnected();
    }
  }

  /**
   * What can only be read comes first, because it tells how to take the measurements: a pedal's location decides whether
   * its power is doubled. A characteristic that sends values appears once it does, so no command can miss its answer.
   */
  private async discover(remote: PeripheralService, signal: AbortSignal): Promise<void> {
    const service = new GattService(remote.uuid);
    runInAction(() => this.services.set(service.uuid, service));
    let characteristics: NativeBleCharacteristic[] = [];
    const list = async () => {
      const found = (await remote.characteristics()).filter(({ uuid }) => CharacteristicMap.has(uuid));
      characteristics = found.map((each) => this.wrap(each, service));
    };
    await this.persist(service.uuid, list, signal);

    const setUp = async (characteristic: NativeBleCharacteristic) => {
      if (this.isWanted(characteristic)) await this.monitor(characteristic, service, signal);
      signal.throwIfAborted();
      runInAction(() => service.characteristics.set(characteristic.uuid, characteristic));
      const { uuid, properties } = characteristic;
      if (properties.isReadable) await this.persist(uuid, () => characteristic.read(), signal);
      const deliver = (bytes: Uint8Array) => this.onCharacteristicNotify(service, characteristic, bytes);
      if (uuid === CscMeasurement.uuid && !this.redundant.includes(uuid))
        void readWhileSilent(characteristic, deliver, signal);
    };
    await Promise.all(characteristics.filter(({ sendsValues }) => !sendsValues).map(setUp));
    await Promise.all(characteristics.filter(({ sendsValues }) => sendsValues).map(setUp));
  }

  private wrap(remote: PeripheralCharacteristic, service: GattService): NativeBleCharacteristic {
    this.onSeen();
    return new NativeBleCharacteristic(remote, service.uuid, this.clock, () => this.onSeen());
  }

  /** For the log. What a trainer offers, and the abilities that it claims, explain most of its odd behaviour. */
  private describeServices(): string {
    const describe = ({ name, raw, definition }: GattCharacteristic) =>
      raw && !definition?.def.isText ? `${name} ${toHexString(raw)}` : name;
    const services = [...this.services.values()].filter(({ characteristics }) => characteristics.size > 0);
    return services
      .map(({ name, characteristics }) => `${name} (${[...characteristics.values()].map(describe).join(', ')})`)
      .join(', ');
  }

  private isWanted({ uuid, sendsValues }: NativeBleCharacteristic): boolean {
    return sendsValues && !this.redundant.includes(uuid) && !this.fatal.has(uuid);
  }

  private async monitor(characteristic: NativeBleCharacteristic, service: GattService, signal: AbortSignal) {
    const listener = (bytes: Uint8Array) => this.onCharacteristicNotify(service, characteristic, bytes);
    const { uuid, remote } = characteristic;
    await this.persist(uuid, () => this.fatal.attempt(uuid, () => remote.monitor(listener)), signal);
  }

  /** A service or characteristic that keeps failing is logged and left out. */
  private async persist(uuid: string, operation: () => Promise<void>, signal: AbortSignal): Promise<void> {
    for (const pause of [...SETUP_PAUSES, null]) {
      try {
        return await operation();
      } catch (failure) {
        signal.throwIfAborted();
        if (pause === null) return this.logger.log(`Could not set up ${uuid} on ${this.advertisingName}:`, failure);
        await new Promise((resolve) => setTimeout(resolve, pause));
        signal.throwIfAborted();
      }
    }
  }

  private onCharacteristicNotify(service: GattService, characteristic: NativeBleCharacteristic, bytes: Uint8Array) {
    this.onSeen();
    service.characteristics.set(characteristic.uuid, characteristic);
    characteristic.onNewValue(bytes);
    this.characteristicNotification = { count: (this.characteristicNotification?.count ?? 0) + 1, characteristic };
    if (characteristic.definition?.def.readingsIn) {
      this.silentLinks = 0;
      this.awaitMeasurement(LOST_AFTER);
    }
  }

  /** Notifications can stop, or never begin, while the connection stays up. Only a new connection helps then. */
  private awaitMeasurement(limit: number | undefined): void {
    clearTimeout(this.silenceTimer);
    if (limit === undefined) return;
    this.silenceTimer = setTimeout(() => {
      this.logger.log(`${this.advertisingName} is silent; dropping the connection`);
      this.silentLinks++;
      this.fatal.forget();
      this.peripheral.drop();
    }, limit);
  }

  private onSeen(): void {
    this.lastSeen = this.clock.now();
    this.seenRecently = true;
    clearTimeout(this.seenTimer);
    this.seenTimer = setTimeout(
      action(() => (this.seenRecently = false)),
      LOST_AFTER,
    );
  }

  private onDisconnected(): void {
    this.connection?.abort(new Error('Cancelation requested'));
    this.connection = null;
    clearTimeout(this.silenceTimer);
    this.connectionState = LowLevelDeviceState.Disconnected;
  }

  private setConnectionState(state: LowLevelDeviceState): void {
    this.connectionState = state;
  }
}
