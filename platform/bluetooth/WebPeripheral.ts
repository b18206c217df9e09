import { monotonicNow, type TimerHandle, type Timers } from '../timers/Timers';
import type { Peripheral, PeripheralService } from './BluetoothCentral';
import { GattLink } from './GattLink';
import { isForgotten, type WebDevice } from './webBluetooth';

/** A device that was connected before can take most of a minute to answer again. Cancelled earlier, it never would. */
const CONNECT_TIMEOUT = { first: 10_000, again: 60_000 };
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
/** Attempts that have failed for this many milliseconds may go on failing, until the rider chooses the device again. */
const HOPE_LASTS = 30_000;
/** The subscriptions of a link that is closed get this many milliseconds to end. */
const FAREWELL_TIME = 1000;
/** On Linux, a link that follows sooner than this on one whose subscriptions did not end brings no notifications. */
const DEAF_TIME = 2000;

/**
 * A device that the rider has chosen. A page hears no advertisements, so connecting is the only way to learn what the
 * device offers and whether it is in reach. Such a link is handed to the next caller of `connect`, or else closed.
 */
export class WebPeripheral implements Peripheral {
  serviceUuids: readonly string[] = [];
  onDisconnected: (() => void) | null = null;
  /** The browser has forgotten the device, or it has long been out of reach. Attempts go on, but may never succeed. */
  mustBeChosenAgain = false;

  private link: GattLink | null = null;
  private opening: Promise<GattLink> | null = null;
  private abandonAttempt: ((reason: Error) => void) | null = null;
  private closing: Promise<void> | null = null;
  private looking: Promise<void> | null = null;
  /** Identifies the current call of `connect`, until its caller cancels or the link ends. */
  private claim: object | null = null;
  private hasAnswered = false;
  /** The rider has chosen the device again, perhaps because it lacked a service. */
  private isListOutdated = true;
  private failures = 0;
  private missedSince: number | null = null;
  private watch: AbortController | null = null;
  private settling: TimerHandle | null = null;
  private pause: { readonly over: Promise<void>; end(): void } | null = null;

  constructor(
    readonly id: string,
    public device: WebDevice,
    private readonly timers: Timers,
    private readonly onHopeChanged: () => void,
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

  /**
   * The rider has picked the device in the chooser again, and the browser may have handed out a new object for it. Some
   * devices show a service only after a while, and only to a new link.
   */
  chosenAgain(device: WebDevice): void {
    this.abandonAttempt?.(new Error('The Bluetooth device was chosen anew'));
    this.drop();
    if (device !== this.device) this.listenTo((this.device = device));
    this.isListOutdated = true;
    this.expectAnswer();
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
    const services = await this.link.services();
    this.serviceUuids = [...new Set([...this.serviceUuids, ...services.map(({ uuid }) => uuid)])];
    return services;
  }

  private async listServices(): Promise<void> {
    await this.open();
    if (!this.isListOutdated) return;
    let hasServices = false;
    try {
      hasServices = (await this.services()).length > 0;
    } finally {
      if (!hasServices) this.drop();
    }
    if (!hasServices) throw new Error('The Bluetooth device offers none of the wanted services');
    this.isListOutdated = false;
  }

  private async open(): Promise<GattLink> {
    return this.link ?? (this.opening ??= this.attempt().finally(() => (this.opening = null)));
  }

  private async attempt(): Promise<GattLink> {
    await this.pause?.over;
    await this.closing;
    if (!this.claim && !this.looking) throw new Error('The connection was cancelled');
    const missedSince = (this.missedSince ??= monotonicNow());
    try {
      return this.link ?? (await this.connectInTime());
    } catch (failure) {
      this.hasAnswered = false;
      this.backOff();
      if (isForgotten(failure)) this.watchForReturn();
      if (isForgotten(failure) || monotonicNow() - missedSince >= HOPE_LASTS) this.setMustBeChosenAgain(true);
      throw failure;
    }
  }

  /** The browser's attempt can hang, and can still succeed after it was told to stop. */
  private connectInTime(): Promise<GattLink> {
    return new Promise((resolve, reject) => {
      const { gatt } = this.device;
      if (!gatt) throw new Error('The browser allows no connection to the Bluetooth device');
      const abandon = (reason: Error) => {
        if (this.link) return resolve(this.link);
        reject(reason);
        gatt.disconnect();
      };
      const limit = this.serviceUuids.length > 0 ? CONNECT_TIMEOUT.again : CONNECT_TIMEOUT.first;
      const timeout = this.timers.setTimeout('Bluetooth connection', limit, () =>
        abandon(new Error('The Bluetooth device did not answer in time')),
      );
      this.abandonAttempt = abandon;
      gatt
        .connect()
        .then(() => {
          if (!gatt.connected) throw new Error('The Bluetooth connection ended at once');
          if (gatt === this.device.gatt)
            return this.link ?? this.adopt(new GattLink(gatt, this.timers, () => this.drop()));
          gatt.disconnect();
          throw new Error('The Bluetooth device was chosen anew');
        })
        .finally(() => {
          timeout.dispose();
          if (this.abandonAttempt === abandon) this.abandonAttempt = null;
        })
        .then(resolve, reject);
    });
  }

  private adopt(link: GattLink): GattLink {
    this.hasAnswered = true;
    this.missedSince = null;
    this.watch?.abort();
    this.setMustBeChosenAgain(false);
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
    device.addEventListener('advertisementreceived', () => {
      if (device === this.device && this.mustBeChosenAgain) this.expectAnswer();
    });
  }

  /** A browser that has forgotten the device remembers it once it hears it again. Few browsers let a page ask for that. */
  private watchForReturn(): void {
    if (this.watch && !this.watch.signal.aborted) return;
    const watch = (this.watch = new AbortController());
    this.device.watchAdvertisements?.({ signal: watch.signal }).catch(() => watch.abort());
  }

  private expectAnswer(): void {
    this.failures = 0;
    this.missedSince = null;
    this.pause?.end();
  }

  private setMustBeChosenAgain(must: boolean): void {
    if (this.mustBeChosenAgain === must) return;
    this.mustBeChosenAgain = must;
    this.onHopeChanged();
  }

  private close(): void {
    const { link } = this;
    const { gatt } = this.device;
    this.link = null;
    link?.close();
    this.settling?.dispose();
    this.settling = null;
    if (link && gatt?.connected) this.closing = this.hangUp(link, () => gatt.disconnect());
    else gatt?.disconnect();
  }

  private async hangUp(link: GattLink, disconnect: () => void): Promise<void> {
    const hasEnded = await Promise.race([link.unsubscribe(), this.wait(FAREWELL_TIME).then(() => false)]);
    disconnect();
    if (!hasEnded) await this.wait(DEAF_TIME);
  }

  private wait(milliseconds: number): Promise<void> {
    return new Promise((resolve) => this.timers.setTimeout('Bluetooth farewell', milliseconds, resolve));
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
