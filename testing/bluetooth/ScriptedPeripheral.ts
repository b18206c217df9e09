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

interface Subscription {
  readonly serviceUuid: string;
  readonly isForAnswers: boolean;
  deliver(bytes: Uint8Array<ArrayBuffer>): void;
}

/** One connection, and what was set up over it. */
class Link {
  isBusy = false;
  /** The device obeys and answers, but measures nothing any more. */
  onlyAnswers = false;
  readonly since = Date.now();
  readonly subscribers = new Map<string, Subscription>();

  constructor(
    public isSilent: boolean,
    readonly serviceUuids: readonly string[],
  ) {}
}

/**
 * How many milliseconds a browser remembers a device without a connection: on a Mac counted from the last advertisement
 * that it heard, which may be that of the chooser, and on Linux from the end of the last connection too.
 */
const MEMORY = { mac: 180_000, linux: 30_000, endless: Infinity };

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

  // Habits of real devices and browsers. Each of them is off by default.

  /**
   * A browser that has forgotten the device fails each connection at once, until the rider chooses the device again or
   * the page hears it advertise.
   */
  memory: keyof typeof MEMORY = 'endless';
  /** Some bridges change it now and then. For the browser that is another device, and the former one is gone. */
  address = 1;
  /** The page may watch for advertisements. */
  isWatchable = false;
  /** Milliseconds that a connection takes. Until then the page can cancel it. */
  connectingTakes = 0;
  /**
   * For this many milliseconds after the page has closed a link without ending its subscriptions, a new link brings no
   * notifications.
   */
  deafAfterClosing = 0;
  /** Services that are advertised, but missing from every link that begins now. */
  dormant: readonly Attribute[] = [];
  /** The link ends as soon as the page subscribes to one of these. */
  unbearable: readonly Attribute[] = [];
  /** Notifications come only as long as the page subscribes to nothing outside this service. */
  notifiesOnlyFor: Attribute | null = null;
  /** After a command that begins with one of these hexadecimal texts, a link brings answers, but no measurements. */
  silencedBy: readonly string[] = [];

  private readonly services = new Map<string, Map<string, CharacteristicScript>>();
  private readonly written: { uuid: string; hex: string }[] = [];
  private readonly faults: Fault[] = [];
  private isInRange = true;
  private lastHeardAt = Date.now();
  private closedAt = -Infinity;
  private readonly advertisementListeners = new Set<() => void>();
  private link: Link | null = null;
  private onLinkEnded = () => {};
  private hangingAttempts: { succeed(): void; abort(): void }[] = [];

  /** A Mac may show a device under another of its names at the next visit. */
  constructor(public name: string | null) {}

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
    const { link, notifiesOnlyFor: favourite } = this;
    const subscription = link?.subscribers.get(uuid);
    if (!link || !subscription || link.isSilent || (link.onlyAnswers && !subscription.isForAnswers)) return;
    if (favourite && [...link.subscribers.values()].some(({ serviceUuid }) => serviceUuid !== favourite.uuid)) return;
    subscription.deliver(toByteArray(bytes));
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
    this.advertise();
  }

  /** The browser's chooser has found the device, or the page has heard it. */
  onHeard(): void {
    this.lastHeardAt = Date.now();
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
    const { address } = this;
    let own: Link | null = null;
    const isConnected = () => own !== null && own === this.link;
    const establish = () => {
      if (isConnected()) return;
      this.endLink();
      const isDeaf = this.deafAfterClosing > 0 && Date.now() - this.closedAt < this.deafAfterClosing;
      const awake = [...this.services.keys()].filter((uuid) => !this.dormant.some((each) => each.uuid === uuid));
      own = this.link = new Link(this.muteConnections-- > 0 || isDeaf, awake);
      this.onLinkEnded = () => void events.dispatchEvent(new Event('gattserverdisconnected'));
      this.connections++;
      this.onConnected();
    };
    const gatt: WebGattServer = {
      get connected() {
        return isConnected();
      },
      connect: () => this.connect(address, establish),
      disconnect: () => {
        if (this.absence !== 'hangs-beyond-cancel')
          for (const attempt of this.hangingAttempts.splice(0)) attempt.abort();
        if (!isConnected()) return;
        if (own?.subscribers.size) this.closedAt = Date.now();
        this.endLink();
      },
      getPrimaryServices: () => {
        const link = own;
        const uuids = link?.serviceUuids.filter((uuid) => allowedServices.has(uuid)) ?? [];
        return this.operate(link, () => listed(uuids.map((uuid) => this.toWebService(uuid, link))));
      },
    };
    const watchAdvertisements = async () => {
      this.advertisementListeners.add(() => void events.dispatchEvent(new Event('advertisementreceived')));
      this.advertise();
    };
    return Object.assign(events, { id, name: this.name, gatt }, this.isWatchable && { watchAdvertisements });
  }

  private advertise(): void {
    setTimeout(() => {
      if (!this.isInRange || this.link || this.advertisementListeners.size === 0) return;
      this.onHeard();
      for (const listener of this.advertisementListeners) listener();
    }, 100);
  }

  private async connect(address: number, establish: () => void): Promise<void> {
    this.connectionAttempts++;
    await Promise.resolve();
    if (!this.link && Date.now() - this.lastHeardAt > MEMORY[this.memory])
      throw new DOMException('Bluetooth Device is no longer in range.', 'NetworkError');
    const untilCancelled = (wait: (succeed: () => void) => void) =>
      new Promise<void>((succeed, fail) => {
        this.hangingAttempts.push({ succeed, abort: () => fail(new DOMException('Cancelled.', 'AbortError')) });
        wait(succeed);
      });
    if (!this.isInRange || address !== this.address) {
      if (this.absence === 'refuses') throw new DOMException('Connection attempt failed.', 'NetworkError');
      await untilCancelled(() => {});
    }
    if (this.connectingTakes) await untilCancelled((succeed) => setTimeout(succeed, this.connectingTakes));
    establish();
  }

  private endLink(): void {
    if (!this.link) return;
    this.link = null;
    if (this.memory === 'linux') this.onHeard();
    this.onLinkEnded();
  }

  private toWebService(uuid: string, link: Link | null): WebService {
    const scripts = [...(this.services.get(uuid) ?? [])].filter(([each]) => each !== SERIAL_NUMBER);
    const characteristics = scripts.map(([each, script]) => this.toWebCharacteristic(uuid, each, script, link));
    const list = () => {
      if (this.unlistable.some((service) => service.uuid === uuid))
        throw new DOMException('GATT Error', 'NetworkError');
      return listed(characteristics);
    };
    return { uuid, getCharacteristics: () => this.operate(link, list) };
  }

  private toWebCharacteristic(
    serviceUuid: string,
    uuid: string,
    script: CharacteristicScript,
    link: Link | null,
  ): WebCharacteristic {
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
      const hex = toHexString(bytes);
      this.written.push({ uuid, hex });
      if (link && this.silencedBy.some((command) => hex.startsWith(command))) link.onlyAnswers = true;
    };
    const subscribe = () => {
      if (!link || Date.now() - link.since < this.unsettledFor) throw new DOMException('GATT Error', 'NetworkError');
      link.subscribers.set(uuid, { serviceUuid, isForAnswers: indicates, deliver });
      if (this.unbearable.some((each) => each.uuid === uuid)) this.endLink();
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
      stopNotifications: () => offered(notifies || indicates, 'notifications', () => link?.subscribers.delete(uuid)),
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
