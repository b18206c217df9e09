import type { Container } from '@app/core/container/Container';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { Bluetooth, BluetoothCentralType } from '@app/devices/ble/Bluetooth';
import { Devices } from '@app/devices/Devices';
import type { Device } from '@app/devices/model/Device';
import type { WebBluetooth, WebDevice } from '@platform/bluetooth/webBluetooth';
import { WebBluetoothCentral } from '@platform/bluetooth/WebBluetoothCentral';
import { expect, onTestFinished, vi } from 'vitest';
import { connect } from '../devices';
import type { TestDevice, TestDeviceOptions } from '../testDevice';
import type { ScriptedPeripheral } from './ScriptedPeripheral';

let lastId = 0;

/** What the browser lets a page use. */
interface Grant {
  readonly address: number;
  readonly device: WebDevice;
  readonly allowed: ReadonlySet<string>;
}

/** Replaces `navigator.bluetooth`, so that tests run the real central. */
export class ScriptedBluetooth extends EventTarget implements WebBluetooth {
  /** What the rider picks in the next chooser. Null closes it, and an error is the browser's refusal. */
  choice: ScriptedPeripheral | DOMException | null = null;
  getDevices?: () => Promise<WebDevice[]>;
  private hasAdapter = true;
  private readonly granted = new Map<ScriptedPeripheral, Grant>();
  private readonly stored = new Map<string, string>();

  /** For the `configure` option of `openTestDevice`. A second installation is a later visit in the same browser. */
  readonly install = (container: Container): void => {
    const kept = this.getDevices ? [...this.granted] : [];
    this.granted.clear();
    for (const [peripheral, { device, allowed }] of kept) this.grant(peripheral, device.id, allowed);
    const store = {
      getItem: (key: string) => this.stored.get(key) ?? null,
      setItem: (key: string, value: string) => void this.stored.set(key, value),
    };
    container
      .rebind(BluetoothCentralType)
      .toDynamic(() => new WebBluetoothCentral(container.get(TimerFactoryType), this, () => store))
      .asSingleton();
  };

  /** From now on the browser hands chosen devices to later visits too. */
  keepPermissions(): void {
    this.getDevices = async () => [...this.granted.values()].map(({ device }) => device);
  }

  setAdapter(isPresent: boolean): void {
    this.hasAdapter = isPresent;
    this.dispatchEvent(new Event('availabilitychanged'));
  }

  async getAvailability(): Promise<boolean> {
    return this.hasAdapter;
  }

  async requestDevice({ filters, optionalServices }: Parameters<WebBluetooth['requestDevice']>[0]): Promise<WebDevice> {
    const { choice } = this;
    if (choice instanceof DOMException) throw choice;
    const isListed = filters.some(
      ({ services = [], namePrefix = '' }) =>
        services.every((uuid) => choice?.advertisedServices.includes(String(uuid))) &&
        (choice?.name ?? '').startsWith(namePrefix),
    );
    if (!choice || !isListed) throw new DOMException('User cancelled the requestDevice() chooser.', 'NotFoundError');
    const allowed = new Set([...optionalServices, ...filters.flatMap(({ services = [] }) => services.map(String))]);
    choice.onHeard();
    const known = this.granted.get(choice);
    return known?.address === choice.address ? known.device : this.grant(choice, `browser-id-${++lastId}`, allowed);
  }

  private grant(peripheral: ScriptedPeripheral, id: string, allowed: ReadonlySet<string>): WebDevice {
    const device = peripheral.toWebDevice(id, allowed);
    this.granted.set(peripheral, { address: peripheral.address, device, allowed });
    return device;
  }
}

/**
 * Starts the application over scripted Bluetooth, given the `mount` of `ridersForFile`. When the test ends, it fails if
 * the application did anything that one of its peripherals refused.
 */
export async function mountWithBluetooth(
  mount: (options?: TestDeviceOptions) => Promise<TestDevice>,
  bluetooth = new ScriptedBluetooth(),
) {
  const app = await mount({ configure: bluetooth.install });
  const devices = app.container.get(Devices);
  await devices.service.startBLE();
  onTestFinished(() => devices.service.suspend());

  /** Picks the peripheral in the chooser, and gives its id. */
  async function choose(peripheral: ScriptedPeripheral): Promise<string | null> {
    onTestFinished(() => expect(peripheral.violations).toEqual([]));
    bluetooth.choice = peripheral;
    return app.container.get(Bluetooth).chooseDevice();
  }

  /** Chooses and connects as the rider would, and waits until the peripheral is discovered and subscribed to. */
  async function pair(peripheral: ScriptedPeripheral): Promise<Device> {
    const id = await choose(peripheral);
    if (!id) throw new Error(`The chooser does not list ${peripheral.name}`);
    const device = await connect(app.container, id);
    await vi.advanceTimersByTimeAsync(0);
    return device;
  }
  return { app, devices, bluetooth, choose, pair };
}
