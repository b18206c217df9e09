/*
 * Turns the peripherals that a Bluetooth central reports into device objects and offers each to
 * the registered listeners, which decide whether it is of use. Peripherals come from a scan or
 * from the rider's own choice, and both paths end in `onAdvertisement`. The central also pushes
 * its status, which is kept as one value from which the state and the obstacle are derived. A
 * listener must be registered before a peripheral arrives, since nothing is replayed for
 * latecomers.
 */
import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import type {
  AdapterState,
  BluetoothCentral,
  CentralStatus,
  Peripheral,
  PeripheralFilter,
} from '@platform/bluetooth/BluetoothCentral';
import { WebBluetoothCentral } from '@platform/bluetooth/WebBluetoothCentral';
import { action, makeObservable, observable, observableRef } from 'mobx';
import { type Clock, DateClock } from '../model/Clock';
import { lowLevelDisconnectStates } from '../model/deviceStates';
import type { BLEDevice } from '../model/sides';
import { AbstractBluetoothConnector, type RadioObstacle, type RememberedDevice } from '../transports/connectors';
import { MAX_ADVERTISING_DATA_BEFORE_CREATION } from '../transports/CreateFromBLECompositeDeviceFactory';
import { ServicesMap } from './gatt/services';
import { NativeBleDevice } from './NativeBleDevice';

/** Replaces the browser's central. */
export const BluetoothCentralType = Token.for<BluetoothCentral>('BluetoothCentral');

/**
 * `wantedServices` holds every known service, not just the advertised ones, because Web Bluetooth
 * lets a page reach only services that it named when it asked for the device. The set drops
 * doubles: 'Tacx ' yields 'Tacx ' and 'TACX ', but 'KICKR' only itself.
 */
const TRAINERS_AND_SENSORS: PeripheralFilter = {
  advertisedServices: [...ServicesMap.values()].filter(({ isAdvertised }) => isAdvertised).map(({ uuid }) => uuid),
  // Some trainers advertise none of their services. The browser compares names letter by letter.
  namePrefixes: ['Tacx ', 'KICKR', 'Hammer', 'Magnus', 'PowerBeam', 'E-Motion', '1UPUSA', 'WattbikePM'].flatMap(
    (name) => [...new Set([name, name.toUpperCase()])],
  ),
  wantedServices: [...ServicesMap.keys()],
};

/**
 * A state without an entry, such as 'powered-on', counts as no obstacle, so `obstacle` is null.
 */
const OBSTACLES: Partial<Record<AdapterState, RadioObstacle>> = {
  unsupported: 'unsupported-browser',
  unauthorized: 'access-denied',
  'powered-off': 'no-hardware',
};

/** The Bluetooth connector. It keeps one device object for each peripheral that the central reports. Observable. */
export class Bluetooth extends AbstractBluetoothConnector {
  static readonly singleton = true;

  /**
   * Keyed by the peripheral's id. MobX tracks which devices are present but leaves the objects
   * alone, as they make their own fields observable.
   */
  readonly devices = observable.map<string, NativeBleDevice>({}, { deep: false });
  private status: CentralStatus;
  private isStarted = false;
  private isSuspended = false;
  private isSearching = false;
  private readonly listeners: ((device: BLEDevice) => boolean)[] = [];

  constructor(
    private readonly manager = inject.optional(BluetoothCentralType) ??
      new WebBluetoothCentral(inject(TimerFactoryType)),
    private readonly clock: Clock = inject(DateClock),
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'Bluetooth'),
  ) {
    super();
    this.status = manager.status;
    makeObservable<this, 'status' | 'isStarted' | 'isSuspended' | 'onStatus' | 'onAdvertisement'>(this, {
      status: observableRef,
      isStarted: observable,
      isSuspended: observable,
      start: action,
      suspend: action,
      resume: action,
      removeDisconnectedLikeDevices: action,
      onStatus: action,
      onAdvertisement: action,
    });
    // Comes last, so that even a status reported at once is stored through the action-wrapped
    // `onStatus`.
    manager.watchStatus((status) => this.onStatus(status));
  }

  get state(): AdapterState {
    return this.status.state;
  }

  get isAvailable(): boolean {
    return this.isStarted && !this.isSuspended && this.state === 'powered-on';
  }

  get obstacle(): RadioObstacle | null {
    return OBSTACLES[this.state] ?? null;
  }

  get devicesToChooseAgain(): readonly RememberedDevice[] {
    return this.status.toChooseAgain;
  }

  addReceivedAdvertisingDataForDeviceListener(listener: (device: BLEDevice) => boolean): void {
    this.listeners.push(listener);
  }

  async start(): Promise<void> {
    if (this.isStarted) return this.logger.log('Bluetooth.start called multiple times');
    this.logger.log('Bluetooth start');
    // Set before the wait below, so that a second call during the refresh returns early. It also
    // has to be here because a MobX action covers an async method only up to its first await.
    this.isStarted = true;
    this.logger.log('Bluetooth state is', this.state);
    await this.manager.refresh();
  }

  checkAgain(): Promise<void> {
    return this.manager.refresh();
  }

  async chooseDevice(): Promise<string | null> {
    // Web Bluetooth opens its chooser only in answer to a user gesture, so this precedes the wait
    // for `start`, which might outlast the gesture.
    const peripheral = await this.manager.choose(TRAINERS_AND_SENSORS);
    if (!peripheral) return null;
    if (!this.isStarted) await this.start();
    // A chosen peripheral takes the same path as a scanned one. Its id is returned only if a
    // listener accepts it; null above means that nothing was chosen.
    if (this.onAdvertisement(peripheral)) return peripheral.id;
    peripheral.cancelConnection();
    throw new Error(`${peripheral.name ?? peripheral.id} is no trainer or sensor that can be used`);
  }

  async startSearch(): Promise<void> {
    if (this.isSearching || !this.isStarted || this.isSuspended || this.state === 'unsupported') return;
    this.logger.log('Starting bluetooth device scanning');
    this.manager.startScan((peripheral) => this.onAdvertisement(peripheral));
    // Set after the scan has begun, so if `startScan` throws, a later call can try again.
    this.isSearching = true;
    this.logger.log('Started bluetooth device scanning');
  }

  async stopSearch(): Promise<void> {
    this.logger.log('Stopping bluetooth device scanning');
    this.manager.stopScan();
    this.isSearching = false;
    this.logger.log('Stopped bluetooth device scanning');
  }

  async suspend(): Promise<void> {
    this.logger.log('Suspending bluetooth');
    this.isSuspended = true;
    this.logCount('Disconnecting all bluetooth devices');
    // Must precede the clearing, which drops the references. There is no await, so the whole
    // method is one action and observers see the flag and the empty map together.
    for (const device of this.devices.values()) device.disconnect();
    this.devices.clear();
    this.logCount('Disconnected all bluetooth devices');
    this.logger.log('Suspended bluetooth');
  }

  async resume(): Promise<void> {
    this.logger.log('Resuming bluetooth');
    // Brings no device back. Each gets a new object when its peripheral is reported again.
    this.isSuspended = false;
    this.logger.log('Resumed bluetooth');
  }

  async removeDisconnectedLikeDevices(): Promise<void> {
    this.logCount('Pruning bluetooth devices');
    for (const device of Array.from(this.devices.values())) {
      if (!lowLevelDisconnectStates.includes(device.connectionState)) continue;
      // Deleted before the callback runs, so the callback finds a map without the device.
      this.devices.delete(device.deviceIdentifier);
      this.onRemovedDevice?.(device);
    }
    this.logCount('Removed bluetooth devices');
  }

  private onStatus(status: CentralStatus): void {
    // `this.state` still reads the old status here, so the comparison has to come before the
    // assignment.
    if (status.state !== this.state) this.logger.log('Bluetooth state is', status.state);
    this.status = status;
  }

  /**
   * Tells whether a listener has a use for the device. The central knows all services of a peripheral at once, so a
   * factory that waits for more advertisements need not keep the rider waiting.
   */
  private onAdvertisement(peripheral: Peripheral): boolean {
    // An object already held is reused, which keeps its connection and its advertisement count.
    const device =
      this.devices.get(peripheral.id) ??
      new NativeBleDevice(peripheral, this.clock, this.loggerFactory.makeTaggedLogger('NativeBleDevice'));
    this.devices.set(peripheral.id, device);
    // Each pass counts as one more advertisement. If the limit were 3, a new device that nobody
    // wants would be offered four times, with counts 1 to 4, and once more at each later report.
    do {
      device.onReceivedAdvertisingData();
      // `map` asks all listeners even after one has said true, whereas `some` would stop there and
      // leave the rest uninformed.
      if (this.listeners.map((listener) => listener(device)).includes(true)) return true;
    } while (device.advertisingDataCount <= MAX_ADVERTISING_DATA_BEFORE_CREATION);
    return false;
  }

  private logCount(event: string): void {
    this.logger.log(`${event}, currently ${this.devices.size} devices`);
  }
}
