/*
 * Turns the devices that a page gets through Web Bluetooth into peripherals with lasting ids. They
 * come in by two paths: the rider picks one in the browser's chooser, or a refresh restores those
 * that the browser still lists and whose id is known. Both paths end in one map, from which a scan
 * reports whatever is in reach and tries to connect to the rest. Listeners hear the status when
 * the adapter state is set or when a peripheral starts or ceases to need choosing again.
 */
import type { TimerHandle, Timers } from '../timers/Timers';
import type { AdapterState, BluetoothCentral, CentralStatus, Peripheral, PeripheralFilter } from './BluetoothCentral';
import { KnownPeripherals, type TextStore } from './KnownPeripherals';
import { findWebBluetooth, isNotFound, type WebDevice } from './webBluetooth';
import { WebPeripheral } from './WebPeripheral';

const REPORT_PERIOD = 1000;
/** A first connection often fails for no lasting reason, on Android above all. */
const FIRST_ATTEMPTS = 3;

/** A page cannot scan. This central reports the devices that the rider has chosen as if it heard them advertise. */
export class WebBluetoothCentral implements BluetoothCentral {
  private state: AdapterState;
  private readonly peripherals = new Map<string, WebPeripheral>();
  private readonly known: KnownPeripherals;
  private readonly statusListeners: ((status: CentralStatus) => void)[] = [];
  private scan: { readonly timer: TimerHandle; readonly listener: (peripheral: Peripheral) => void } | null = null;

  constructor(
    private readonly timers: Timers,
    private readonly bluetooth = findWebBluetooth(),
    store: () => TextStore = () => localStorage,
  ) {
    this.state = bluetooth ? 'unknown' : 'unsupported';
    this.known = new KnownPeripherals(store);
    // Some browsers that offer Web Bluetooth raise no events on this object.
    bluetooth?.addEventListener?.('availabilitychanged', () => void this.refresh());
  }

  get status(): CentralStatus {
    // A known device has no peripheral until the browser hands it out and it is recognised, so
    // until then it counts as one to choose again.
    const isMissing = (id: string) => this.peripherals.get(id)?.mustBeChosenAgain ?? true;
    return { state: this.state, toChooseAgain: this.known.all.filter(({ id }) => isMissing(id)) };
  }

  watchStatus(listener: (status: CentralStatus) => void): void {
    this.statusListeners.push(listener);
    listener(this.status);
  }

  async refresh(): Promise<void> {
    if (!this.bluetooth) return;
    try {
      const isAvailable = await this.bluetooth.getAvailability();
      // Restoring comes before the state is set, so that the status announced below no longer
      // lists the restored devices as missing.
      for (const device of (await this.bluetooth.getDevices?.()) ?? []) this.restore(device);
      this.setState(isAvailable ? 'powered-on' : 'powered-off');
    } catch {
      this.setState('unauthorized');
    }
  }

  async choose(filter: PeripheralFilter): Promise<Peripheral | null> {
    const device = await this.openChooser(filter);
    if (!device) return null;
    const id = this.known.identify(device, (other) => this.peripherals.get(other)?.isLinked ?? false);
    const peripheral = this.peripherals.get(id) ?? this.newPeripheral(id, device);
    peripheral.chosenAgain(device);
    // This comes before the map and the store are changed, so a new device that fails every
    // attempt is neither reported by scans nor remembered.
    await this.introduce(peripheral);
    this.peripherals.set(id, peripheral);
    this.known.remember(id, device);
    this.setState('powered-on');
    return peripheral;
  }

  startScan(listener: (peripheral: Peripheral) => void): void {
    this.stopScan();
    this.scan = { listener, timer: this.timers.setInterval('Bluetooth scan', 0, REPORT_PERIOD, () => this.report()) };
  }

  stopScan(): void {
    this.scan?.timer.dispose();
    this.scan = null;
  }

  private async openChooser(filter: PeripheralFilter): Promise<WebDevice | null> {
    if (!this.bluetooth) throw new Error('This browser has no Web Bluetooth');
    try {
      return await this.bluetooth.requestDevice({
        filters: [
          ...filter.advertisedServices.map((uuid) => ({ services: [uuid] })),
          ...filter.namePrefixes.map((namePrefix) => ({ namePrefix })),
        ],
        optionalServices: [...filter.wantedServices],
      });
    } catch (failure) {
      // A closed chooser, a missing adapter and a blocked permission differ only in their messages.
      if (isNotFound(failure) && /cancel/i.test(failure.message)) return null;
      if (/denied|disabled|disallowed|blocked/i.test(String(failure))) this.setState('unauthorized');
      else await this.refresh();
      throw failure;
    }
  }

  private async introduce(peripheral: WebPeripheral): Promise<void> {
    for (let attempt = 1; ; attempt++) {
      try {
        return await peripheral.look();
      } catch (failure) {
        // Each failed connection makes the peripheral pause before its next one. After a fresh
        // choice the second look waits 500 ms and the third 1000 ms, and the third failure reaches
        // the caller.
        if (attempt === FIRST_ATTEMPTS) throw failure;
      }
    }
  }

  private restore(device: WebDevice): void {
    const id = this.known.idOf(device);
    // Refreshing may happen repeatedly, so a peripheral that exists keeps its object and any open
    // link.
    if (id && !this.peripherals.has(id)) this.peripherals.set(id, this.newPeripheral(id, device));
  }

  private newPeripheral(id: string, device: WebDevice): WebPeripheral {
    return new WebPeripheral(id, device, this.timers, () => this.announceStatus());
  }

  private report(): void {
    if (this.state === 'powered-off') return;
    for (const peripheral of this.peripherals.values()) {
      // Looks at one peripheral share the attempt in progress, so ticks do not pile up
      // connections. A failure is dropped because a later tick looks again.
      if (peripheral.isInReach) this.scan?.listener(peripheral);
      else peripheral.look().catch(() => {});
    }
  }

  private setState(state: AdapterState): void {
    this.state = state;
    // Announced even when the state stays the same, because the list of devices to choose again
    // may have changed, as after a choice.
    this.announceStatus();
  }

  private announceStatus(): void {
    const { status } = this;
    for (const listener of this.statusListeners) listener(status);
  }
}
