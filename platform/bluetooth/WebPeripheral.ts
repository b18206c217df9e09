import type { TimerHandle, Timers } from '../timers/Timers';
import type { Peripheral, PeripheralService } from './BluetoothCentral';
import { GattLink } from './GattLink';
import type { WebDevice } from './webBluetooth';

export const CONNECT_TIMEOUT = 10_000;
/**
 * An unclaimed link stays open for this many milliseconds. A link that has lasted this long does not count as a failed
 * attempt.
 */
const SETTLING_TIME = 5000;
const FIRST_PAUSE = 500;
/**
 * A peripheral that was connected earlier in this visit is retried more often, because the rider may be waiting for it.
 */
const LONGEST_PAUSE = { missed: 4000, neverReached: 30_000 };
const FAILURES_TO_GIVE_UP_HOPE = 3;

/**
 * A device that the rider has chosen. A page hears no advertisements, so connecting is the only way to learn what the
 * device offers and whether it is in reach. Such a link is handed to the next caller of `connect`, or else closed.
 */
export class WebPeripheral implements Peripheral {
  serviceUuids: readonly string[] = [];
  onDisconnected: (() => void) | null = null;

  private link: GattLink | null = null;
  private opening: Promise<GattLink> | null = null;
  private looking: Promise<void> | null = null;
  /** Identifies the current call of `connect`, until its caller cancels or the link ends. */
  private claim: object | null = null;
  private hasAnswered = false;
  private failures = 0;
  private settling: TimerHandle | null = null;
  private pause: { readonly over: Promise<void>; end(): void } | null = null;

  constructor(
    readonly id: string,
    public device: WebDevice,
    private readonly timers: Timers,
  ) {
    this.listenTo(device);
  }

  get name(): string | null {
    return this.device.name ?? null;
  }

  get isLinked(): boolean {
    return this.link !== null;
  }

  /** A peripheral counts as in reach until a connection to it fails. */
  get isInReach(): boolean {
    return this.hasAnswered && this.serviceUuids.length > 0;
  }

  /** Several attempts have failed, and none has reached the device in this visit. The next one still may. */
  get seemsUnreachable(): boolean {
    return this.serviceUuids.length === 0 && this.failures >= FAILURES_TO_GIVE_UP_HOPE;
  }

  /** The rider has picked the device in the chooser again, and the browser may have handed out a new object for it. */
  chosenAgain(device: WebDevice): void {
    if (device !== this.device) this.listenTo((this.device = device));
    this.failures = 0;
    this.pause?.end();
  }

  /** Connects in order to list the services. */
  look(): Promise<void> {
    return (this.looking ??= this.listServices().finally(() => (this.looking = null)));
  }

  async connect(): Promise<void> {
    const claim = (this.claim = {});
    try {
      await this.open();
    } catch (failure) {
      if (this.claim === claim) this.claim = null;
      throw failure;
    }
  }

  cancelConnection(): void {
    this.claim = null;
    this.close();
  }

  drop(): void {
    if (!this.link) return;
    if (this.settling) this.backOff();
    const wasClaimed = this.claim !== null;
    this.cancelConnection();
    if (wasClaimed) this.onDisconnected?.();
  }

  async services(): Promise<PeripheralService[]> {
    if (!this.link) throw new Error('The Bluetooth device is not connected');
    return this.link.services();
  }

  private async listServices(): Promise<void> {
    const link = await this.open();
    if (this.serviceUuids.length > 0) return;
    try {
      this.serviceUuids = (await link.services()).map(({ uuid }) => uuid);
    } finally {
      if (this.serviceUuids.length === 0) this.drop();
    }
    if (this.serviceUuids.length === 0) throw new Error('The Bluetooth device offers none of the wanted services');
  }

  private async open(): Promise<GattLink> {
    return this.link ?? (this.opening ??= this.attempt().finally(() => (this.opening = null)));
  }

  private async attempt(): Promise<GattLink> {
    await this.pause?.over;
    if (!this.claim && !this.looking) throw new Error('The connection was cancelled');
    try {
      return this.link ?? (await this.connectInTime());
    } catch (failure) {
      this.hasAnswered = false;
      this.backOff();
      throw failure;
    }
  }

  /** The browser's attempt can hang, and can still succeed after it was told to stop. */
  private connectInTime(): Promise<GattLink> {
    return new Promise((resolve, reject) => {
      const { gatt } = this.device;
      if (!gatt) throw new Error('The browser allows no connection to the Bluetooth device');
      const timeout = this.timers.setTimeout('Bluetooth connection', CONNECT_TIMEOUT, () => {
        if (this.link) return resolve(this.link);
        reject(new Error('The Bluetooth device did not answer in time'));
        gatt.disconnect();
      });
      gatt
        .connect()
        .then(() => {
          if (!gatt.connected) throw new Error('The Bluetooth connection ended at once');
          if (gatt === this.device.gatt)
            return this.link ?? this.adopt(new GattLink(gatt, this.timers, () => this.drop()));
          gatt.disconnect();
          throw new Error('The Bluetooth device was chosen anew');
        })
        .finally(() => timeout.dispose())
        .then(resolve, reject);
    });
  }

  private adopt(link: GattLink): GattLink {
    this.hasAnswered = true;
    this.settle();
    return (this.link = link);
  }

  private settle(): void {
    this.settling = this.timers.setTimeout('Bluetooth link', SETTLING_TIME, () => {
      this.settling = null;
      if (this.looking) return this.settle();
      this.failures = 0;
      if (!this.claim) this.close();
    });
  }

  private listenTo(device: WebDevice): void {
    device.addEventListener('gattserverdisconnected', () => {
      if (device === this.device && !device.gatt?.connected) this.drop();
    });
  }

  private close(): void {
    const { link } = this;
    this.link = null;
    link?.close();
    this.settling?.dispose();
    this.settling = null;
    this.device.gatt?.disconnect();
  }

  private backOff(): void {
    const longest = this.serviceUuids.length > 0 ? LONGEST_PAUSE.missed : LONGEST_PAUSE.neverReached;
    const length = Math.min(FIRST_PAUSE * 2 ** this.failures++, longest);
    let end = () => {};
    const over = new Promise<void>((resolve) => (end = resolve));
    this.timers.setTimeout('Bluetooth pause', length, end);
    this.pause = { over, end };
  }
}
