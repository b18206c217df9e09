import { logWarningOnce } from '@app/core/logging/failures';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { CharacteristicProperties } from '@platform/bluetooth/BluetoothCentral';
import type { ConnectionEvents, TcpConnection } from '@platform/local-network/LocalNetwork';
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { Clock } from '../../model/Clock';
import { LowLevelDeviceState } from '../../model/deviceStates';
import type { BLEDevice } from '../../model/sides';
import { BaseBleCharacteristic } from '../gatt/BaseBleCharacteristic';
import { bleUUIDStringToBytes, toHexString } from '../gatt/bytes';
import { Characteristics } from '../gatt/characteristics';
import { type GattCharacteristic, GattDevice, GattService } from '../gatt/GattDevice';
import { Services } from '../gatt/services';
import { type Frame, FrameReader, makeFrame, MessageReference, ResponseCodes, UUID_LENGTH } from './frames';

/** A pulled cable ends no TCP connection, so the device ends it after this many milliseconds without data. */
const SILENCE_LIMIT = 5000;

const { CyclingPowerMeasurement, WahooCyclingPowerControlPoint } = Characteristics;
const NOTHING = {
  isIndicatable: false,
  isNotifiable: false,
  isReadable: false,
  isWritableWithResponse: false,
  isWritableWithoutResponse: false,
};
const MEASURING = { ...NOTHING, isNotifiable: true };
const CONTROLLING = { ...NOTHING, isIndicatable: true, isWritableWithResponse: true, isWritableWithoutResponse: true };

type Send = (message: MessageReference, body: readonly number[]) => void;

/** A characteristic for one connection. */
class WFTNPBleCharacteristic extends BaseBleCharacteristic implements GattCharacteristic {
  readonly uuidBytes = bleUUIDStringToBytes(this.uuid);
  private isEnabled = false;

  constructor(
    uuid: string,
    properties: CharacteristicProperties,
    clock: Clock,
    private readonly send: Send,
  ) {
    super(uuid, Services.CyclingPower.uuid, properties, clock);
  }

  enableNotify(): void {
    if (!this.isEnabled) this.send(MessageReference.EnableCharacteristicNotifications, [...this.uuidBytes, 1]);
    this.isEnabled = true;
  }

  /** The indications are on before the first command, because a spindown needs its answers. */
  async write(value: Uint8Array): Promise<void> {
    this.enableNotify();
    this.send(MessageReference.WriteCharacteristic, [...this.uuidBytes, ...value]);
  }
}

/** A trainer on the local network, which looks like a Bluetooth device with a Cycling Power service. Observable. */
export class WFTNPBleDevice extends GattDevice implements BLEDevice {
  readonly supportedServices = [Services.CyclingPower.uuid];
  connectionState = LowLevelDeviceState.Disconnected;
  /** How many chunks of data have arrived. */
  advertisingDataCount = 0;
  /** When the last of them came, in milliseconds since the Unix epoch. */
  lastSeen = 0;
  seenRecently = false;
  characteristicNotification: { readonly count: number; readonly characteristic: GattCharacteristic } | null = null;

  private socket: TcpConnection | null = null;
  private characteristics: readonly WFTNPBleCharacteristic[] = [];
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly advertisingName: string,
    /** The trainer's IP address. */
    readonly deviceIdentifier: string,
    private readonly connect: (events: ConnectionEvents) => TcpConnection,
    private readonly clock: Clock,
    private readonly logger: ITaggedLogger,
  ) {
    super();
    makeObservable<this, 'onConnected' | 'onData' | 'onFrame'>(this, {
      connectionState: observable,
      advertisingDataCount: observable,
      lastSeen: observable,
      seenRecently: observable,
      characteristicNotification: observableRef,
      connectAndObserve: action,
      disconnect: action,
      onConnected: action,
      onData: action,
      onFrame: action,
    });
  }

  get isLost(): boolean {
    return !this.seenRecently;
  }

  connectAndObserve(): void {
    if (this.socket) return console.debug('WFTNPBleDevice already connecting/connected');
    const reader = new FrameReader();
    const socket = this.connect({
      onConnect: () => this.onConnected(socket),
      onData: (chunk) => {
        this.onData();
        // Each frame is an action of its own, so that an answer is seen even if the next one came in the same chunk.
        for (const frame of reader.read(chunk)) this.onFrame(frame);
      },
      onClose: (reason) => {
        this.logger.log('WFTNP socket connection closed', reason);
        // A busy trainer may accept a connection and close it without sending anything. Then the device disconnects
        // only at the silence limit, so that the next attempt does not follow at once.
        if (this.connectionState !== LowLevelDeviceState.Connected || this.seenRecently) this.disconnect();
      },
    });
    this.socket = socket;
    this.connectionState = LowLevelDeviceState.Connecting;
  }

  disconnect(): void {
    clearTimeout(this.silenceTimer);
    this.socket?.destroy();
    this.socket = null;
    this.seenRecently = false;
    this.connectionState = LowLevelDeviceState.Disconnected;
  }

  async writeCharacteristicWithResponse(): Promise<void> {
    this.logger.log("WFTNP writeCharacteristicWithResponse but it isn't implemented");
  }

  async writeCharacteristicWithoutResponse(): Promise<void> {
    this.logger.log("WFTNP writeCharacteristicWithoutResponse but it isn't implemented");
  }

  /** The service is new, as after a Bluetooth discovery, so that no value or counter outlives its connection. */
  private onConnected(socket: TcpConnection): void {
    this.logger.log('WFTNP Connected');
    let sequenceNumber = 0;
    const send: Send = (message, body) => socket.write(makeFrame(message, sequenceNumber++ % 256, body));
    const measurement = new WFTNPBleCharacteristic(CyclingPowerMeasurement.uuid, MEASURING, this.clock, send);
    const controlPoint = new WFTNPBleCharacteristic(WahooCyclingPowerControlPoint.uuid, CONTROLLING, this.clock, send);
    const service = new GattService(Services.CyclingPower.uuid);
    this.characteristics = [measurement, controlPoint];
    for (const characteristic of this.characteristics) service.characteristics.set(characteristic.uuid, characteristic);
    this.services.set(service.uuid, service);
    this.connectionState = LowLevelDeviceState.Connected;
    measurement.enableNotify();
    this.awaitData();
  }

  private onData(): void {
    this.advertisingDataCount++;
    this.lastSeen = this.clock.now();
    this.seenRecently = true;
    this.awaitData();
  }

  private awaitData(): void {
    clearTimeout(this.silenceTimer);
    this.silenceTimer = setTimeout(() => {
      this.logger.log('WFTNPBleDevice disconnected because it has not been seen recently');
      this.disconnect();
    }, SILENCE_LIMIT);
  }

  private onFrame({ message, responseCode, body }: Frame): void {
    if (responseCode !== ResponseCodes.Success) {
      return logWarningOnce(`WFTNP data error: code ${responseCode} for message ${message}`, toHexString(body));
    }
    if (message !== MessageReference.CharacteristicNotification) return;
    if (body.length < UUID_LENGTH) {
      return logWarningOnce('WFTNP received unexpected CharacteristicNotifcation length', toHexString(body));
    }
    const characteristic = this.characteristics.find(({ uuidBytes }) =>
      uuidBytes.every((byte, at) => byte === body[at]),
    );
    if (!characteristic) {
      return logWarningOnce('WFTNP received non CyclingPowerCharacteristic notify message', toHexString(body));
    }
    characteristic.onNewValue(body.subarray(UUID_LENGTH));
    this.characteristicNotification = { count: (this.characteristicNotification?.count ?? 0) + 1, characteristic };
  }
}
