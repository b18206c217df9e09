/// <reference types="web-bluetooth" />

// The part of Web Bluetooth that the central uses. Scripted devices implement exactly this.

type Events = Pick<EventTarget, 'addEventListener'>;

export interface WebCharacteristic extends Events {
  readonly uuid: string;
  readonly properties: Pick<
    BluetoothCharacteristicProperties,
    'indicate' | 'notify' | 'read' | 'write' | 'writeWithoutResponse'
  >;
  readonly value?: DataView;
  readValue(): Promise<DataView>;
  writeValueWithResponse(value: Uint8Array<ArrayBuffer>): Promise<void>;
  writeValueWithoutResponse(value: Uint8Array<ArrayBuffer>): Promise<void>;
  startNotifications(): Promise<unknown>;
  stopNotifications(): Promise<unknown>;
}

export interface WebService {
  readonly uuid: string;
  getCharacteristics(): Promise<WebCharacteristic[]>;
}

export interface WebGattServer {
  readonly connected: boolean;
  connect(): Promise<unknown>;
  disconnect(): void;
  getPrimaryServices(): Promise<WebService[]>;
}

export interface WebDevice extends Events {
  readonly id: string;
  readonly name?: string | null;
  readonly gatt?: WebGattServer;
  /** Makes the browser hear the device, and raises `advertisementreceived`. Few browsers have this. */
  watchAdvertisements?(options: { signal: AbortSignal }): Promise<void>;
}

export interface WebBluetooth extends Events {
  getAvailability(): Promise<boolean>;
  requestDevice(options: { filters: BluetoothLEScanFilter[]; optionalServices: string[] }): Promise<WebDevice>;
  /** Only browsers that keep their permissions from one visit to the next have this. */
  getDevices?(): Promise<WebDevice[]>;
}

/** Null in a browser without Web Bluetooth. */
export function findWebBluetooth(): WebBluetooth | null {
  return globalThis.navigator?.bluetooth ?? null;
}

/** The browser has not heard of the device for so long that it has dropped it, and no attempt to connect can succeed. */
export function isForgotten(failure: unknown): boolean {
  return failure instanceof DOMException && /no longer in range/i.test(failure.message);
}

export function isNotFound(failure: unknown): failure is DOMException {
  return failure instanceof DOMException && failure.name === 'NotFoundError';
}
