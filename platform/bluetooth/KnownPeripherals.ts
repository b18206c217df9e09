import type { KnownPeripheral } from './BluetoothCentral';
import type { WebDevice } from './webBluetooth';

const KEY = 'bluetooth-peripherals';

export type TextStore = Pick<Storage, 'getItem' | 'setItem'>;

interface Entry extends KnownPeripheral {
  /** The id under which the browser last handed the device out. */
  readonly browserId: string;
}

/**
 * Most browsers give a device a new id at every visit, but the rider's pairing and settings are stored under its id. So
 * a device keeps its first id, and is recognised by its name. It has an entry for each name that it was seen under,
 * because a Mac may show another one at the next visit.
 */
export class KnownPeripherals {
  private entries: Entry[];

  constructor(private readonly store: () => TextStore) {
    this.entries = this.load();
  }

  get all(): KnownPeripheral[] {
    const named = this.entries.filter(({ name }) => name).map(({ id, name }) => ({ id, name }));
    return [...new Map(named.map((each) => [each.id, each])).values()];
  }

  /** Undefined for a new device, and for a known one to which the browser has given another id. */
  idOf(device: WebDevice): string | undefined {
    return this.entries.find(({ browserId }) => browserId === device.id)?.id;
  }

  /** Two devices may share a name, so an id that is in use is not given to a second one. */
  identify(device: WebDevice, isInUse: (id: string) => boolean): string {
    const namesake = this.entries.find(({ id, name }) => name === device.name && name !== '' && !isInUse(id));
    return this.idOf(device) ?? namesake?.id ?? device.id;
  }

  remember(id: string, device: WebDevice): void {
    const entry = { id, name: device.name ?? '', browserId: device.id };
    this.entries = [...this.entries.filter((other) => other.id !== id || other.name !== entry.name), entry];
    try {
      this.store().setItem(KEY, JSON.stringify(this.entries));
    } catch (failure) {
      console.warn('The Bluetooth device will not be recognised at the next visit', failure);
    }
  }

  private load(): Entry[] {
    try {
      const stored: unknown = JSON.parse(this.store().getItem(KEY) ?? '[]');
      return Array.isArray(stored) ? stored.filter(isEntry) : [];
    } catch {
      return [];
    }
  }
}

function isEntry(entry: Partial<Entry> | null): entry is Entry {
  return [entry?.id, entry?.name, entry?.browserId].every((field) => typeof field === 'string');
}
