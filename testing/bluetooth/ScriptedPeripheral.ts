import { fromHexString, toHexString } from '@app/devices/ble/gatt/bytes';
import type { WebCharacteristic, WebDevice, WebGattServer, WebService } from '@platform/bluetooth/webBluetooth';

/** A text is hexadecimal, as in '05 FA 00'. */
export type Bytes = string | Iterable<number>;
type Attribute = { readonly uuid: string };
type Fault = 'works' | 'fails' | 'hangs';

export interface CharacteristicScript {
  /** Makes the characteristic readable. */
  value?: Bytes;
  readonly notifies?: boolean;
  readonly indicates?: boolean;
  readonly writable?: 'with-response' | 'without-response' | 'both';
  /** Whatever this throws fails the write. */
  onWrite?(bytes: Uint8Array): void;
}

/** Browsers hide the serial number from every page. */
const SERIAL_NUMBER = '00002a25-0000-1000-8000-00805f9b34fb';

export function toByteArray(bytes: Bytes): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(typeof bytes === 'string' ? fromHexString(bytes) : bytes);
}

/** One connection, and what was set up over it. */
class Link {
  isBusy = false;
  readonly since = Date.now();

  constructor(public isSilent: boolean) {}

  readonly subscribers = new Map<string, (bytes: Uint8Array<ArrayBuffer>) => void>();
}

/**
 * A Bluetooth device as a page sees it, and as strict as hardware. It refuses overlapping operations, characteristics
 * of an earlier connection, operations that a characteristic does not offer, and commands sent before the page has
 * subscribed to their answers. Each make of device is a subclass that adds its characteristics.
 */
export class ScriptedPeripheral {
  /** What the page did that hardware would have refused. */
  readonly violations: string[] = [];
  /** The services that the chooser sees; all of them by default. */
  advertised: readonly Attribute[] | null = null;
  connections = 0;
  connectionAttempts = 0;
  /** Milliseconds that each operation takes. With 0, operations need no timer. */
  latency = 0;
  /** How an attempt to connect ends while the device is out of range. */
  absence: 'refuses' | 'hangs' | 'hangs-beyond-cancel' = 'refuses';
  /** For this many milliseconds after each connection, every subscription fails. */
  unsettledFor = 0;
  /** The number of coming connections that bring no notifications. */
  muteConnections = 0;
  /** Services whose characteristics cannot be listed. */
  unlistable: readonly Attribute[] = [];

  private readonly services = new Map<string, Map<string, CharacteristicScript>>();
  private readonly written: { uuid: string; hex: string }[] = [];
  private readonly faults: Fault[] = [];
  private isInRange = true;
  private link: Link | null = null;
  private onLinkEnded = () => {};
  private hangingAttempts: { succeed(): void; abort(): void }[] = [];

  constructor(readonly name: string | null) {}

  add(service: Attribute, characteristic: Attribute, script: CharacteristicScript): this {
    const characteristics = this.services.get(service.uuid) ?? new Map<string, CharacteristicScript>();
    this.services.set(service.uuid, characteristics.set(characteristic.uuid, script));
    return this;
  }

  get isConnected(): boolean {
    return this.link !== null;
  }

  get advertisedServices(): string[] {
    return this.advertised?.map(({ uuid }) => uuid) ?? [...this.services.keys()];
  }

  /** The characteristics that notify or indicate. */
  get senders(): Attribute[] {
    const all = [...this.services.values()].flatMap((characteristics) => [...characteristics]);
    return all.filter(([, script]) => script.notifies || script.indicates).map(([uuid]) => ({ uuid }));
  }

  isSubscribed({ uuid }: Attribute): boolean {
    return this.link?.subscribers.has(uuid) ?? false;
  }

  /** Reaches the page only if it has subscribed over this connection. */
  notify({ uuid }: Attribute, bytes: Bytes): void {
    if (!this.link?.isSilent) this.link?.subscribers.get(uuid)?.(toByteArray(bytes));
  }

  /** Notifies a moment later, as the answer to a write does. */
  answer(characteristic: Attribute, bytes: Bytes, afterMs = 50): void {
    const { link } = this;
    setTimeout(() => link === this.link && this.notify(characteristic, bytes), afterMs);
  }

  /** The accepted writes in hexadecimal, oldest first. */
  writesTo({ uuid }: Attribute): string[] {
    return this.written.filter((write) => write.uuid === uuid).map(({ hex }) => hex);
  }

  /** The accepted writes to all characteristics, oldest first. */
  get writes(): readonly { readonly uuid: string; readonly hex: string }[] {
    return this.written;
  }

  forgetWrites(): void {
    this.written.length = 0;
  }

  /** The next operations end in these ways, one each. */
  spoil(...faults: Fault[]): void {
    this.faults.push(...faults);
  }

  /** Leaves the range: the connection ends, and no new one can be made. */
  dropOut(): void {
    this.isInRange = false;
    this.endLink();
  }

  comeBack(): void {
    this.isInRange = true;
    for (const attempt of this.hangingAttempts.splice(0)) attempt.succeed();
  }

  /** Notifications stop for the rest of this connection, and nothing tells the page. */
  fallSilent(): void {
    if (this.link) this.link.isSilent = true;
  }

  /** Subclasses reset here what they keep for one connection. */
  protected onConnected(): void {}

  /** Notes a fault of the page, and fails its operation. */
  protected refuse(reason: string): never {
    this.violations.push(reason);
    throw new DOMException(reason, 'NetworkError');
  }

  /** The object that the chooser hands to a page, which sees only the services that it asked for. */
  toWebDevice(id: string, allowedServices: ReadonlySet<string>): WebDevice {
    const events = new EventTarget();
    let own: Link | null = null;
    const isConnected = () => own !== null && own === this.link;
    const establish = () => {
      if (isConnected()) return;
      this.endLink();
      own = this.link = new Link(this.muteConnections-- > 0);
      this.onLinkEnded = () => void events.dispatchEvent(new Event('gattserverdisconnected'));
      this.connections++;
      this.onConnected();
    };
    const gatt: WebGattServer = {
      get connected() {
        return isConnected();
      },
      connect: () => this.connect(establish),
      disconnect: () => {
        if (this.absence === 'hangs') for (const attempt of this.hangingAttempts.splice(0)) attempt.abort();
        if (isConnected()) this.endLink();
      },
      getPrimaryServices: () => {
        const link = own;
        const uuids = [...this.services.keys()].filter((uuid) => allowedServices.has(uuid));
        return this.operate(link, () => listed(uuids.map((uuid) => this.toWebService(uuid, link))));
      },
    };
    return Object.assign(events, { id, name: this.name, gatt });
  }

  private async connect(establish: () => void): Promise<void> {
    this.connectionAttempts++;
    await Promise.resolve();
    if (!this.isInRange) {
      if (this.absence === 'refuses') throw new DOMException('Connection attempt failed.', 'NetworkError');
      await new Promise<void>((succeed, fail) => {
        this.hangingAttempts.push({ succeed, abort: () => fail(new DOMException('Cancelled.', 'AbortError')) });
      });
    }
    establish();
  }

  private endLink(): void {
    if (!this.link) return;
    this.link = null;
    this.onLinkEnded();
  }

  private toWebService(uuid: string, link: Link | null): WebService {
    const scripts = [...(this.services.get(uuid) ?? [])].filter(([each]) => each !== SERIAL_NUMBER);
    const characteristics = scripts.map(([each, script]) => this.toWebCharacteristic(each, script, link));
    const list = () => {
      if (this.unlistable.some((service) => service.uuid === uuid))
        throw new DOMException('GATT Error', 'NetworkError');
      return listed(characteristics);
    };
    return { uuid, getCharacteristics: () => this.operate(link, list) };
  }

  private toWebCharacteristic(uuid: string, script: CharacteristicScript, link: Link | null): WebCharacteristic {
    const { notifies = false, indicates = false, writable } = script;
    const properties = {
      notify: notifies,
      indicate: indicates,
      read: script.value !== undefined,
      write: writable === 'with-response' || writable === 'both',
      writeWithoutResponse: writable === 'without-response' || writable === 'both',
    };
    const offered = <Result>(isOffered: boolean, what: string, work: () => Result) =>
      this.operate(link, () => (isOffered ? work() : this.refuse(`${uuid} offers no ${what}`)));
    const write = (bytes: Uint8Array) => {
      if (indicates && !link?.subscribers.has(uuid)) this.refuse(`${uuid} was written before its indications were on`);
      script.onWrite?.(bytes);
      this.written.push({ uuid, hex: toHexString(bytes) });
    };
    const subscribe = () => {
      if (!link || Date.now() - link.since < this.unsettledFor) throw new DOMException('GATT Error', 'NetworkError');
      link.subscribers.set(uuid, deliver);
    };
    const deliver = (bytes: Uint8Array<ArrayBuffer>): DataView => {
      const value = new DataView(bytes.buffer);
      Object.assign(characteristic, { value }).dispatchEvent(new Event('characteristicvaluechanged'));
      return value;
    };
    const characteristic = Object.assign(new EventTarget(), {
      uuid,
      properties,
      readValue: () => offered(properties.read, 'read', () => deliver(toByteArray(script.value ?? []))),
      writeValueWithResponse: (bytes: Uint8Array) =>
        offered(properties.write, 'write with response', () => write(bytes)),
      writeValueWithoutResponse: (bytes: Uint8Array) =>
        offered(properties.writeWithoutResponse, 'write without response', () => write(bytes)),
      startNotifications: () => offered(notifies || indicates, 'notifications', subscribe),
    });
    return characteristic;
  }

  private async operate<Result>(link: Link | null, work: () => Result): Promise<Result> {
    if (!link || link !== this.link) this.refuse('The attribute belongs to no connection, or to an earlier one.');
    if (link.isBusy) this.refuse('GATT operation already in progress.');
    link.isBusy = true;
    const fault = this.faults.shift();
    if (this.latency) await new Promise((resolve) => setTimeout(resolve, this.latency));
    // Even the quickest operation lasts long enough for another to overlap it.
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
    if (fault === 'hangs') await new Promise(() => {});
    link.isBusy = false;
    if (fault === 'fails' || link !== this.link)
      throw new DOMException('GATT operation failed for unknown reason.', 'NetworkError');
    return work();
  }
}

function listed<Item>(items: Item[]): Item[] {
  if (items.length === 0) throw new DOMException('Nothing was found.', 'NotFoundError');
  return items;
}
