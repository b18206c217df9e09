export type AdapterState = 'unknown' | 'unsupported' | 'unauthorized' | 'powered-off' | 'powered-on';

export interface CharacteristicProperties {
  readonly isIndicatable: boolean;
  readonly isNotifiable: boolean;
  readonly isReadable: boolean;
  readonly isWritableWithResponse: boolean;
  readonly isWritableWithoutResponse: boolean;
}

/** Valid for one connection. Callers need not wait for each other: a peripheral's operations run in the order asked. */
export interface PeripheralCharacteristic {
  readonly uuid: string;
  readonly properties: CharacteristicProperties;
  read(): Promise<Uint8Array>;
  writeWithResponse(bytes: Uint8Array): Promise<void>;
  writeWithoutResponse(bytes: Uint8Array): Promise<void>;
  /** Resolves once notifications or indications are on. They end with the connection. */
  monitor(listener: (bytes: Uint8Array) => void): Promise<void>;
}

export interface PeripheralService {
  readonly uuid: string;
  characteristics(): Promise<PeripheralCharacteristic[]>;
}

export interface Peripheral {
  /** Stays the same from one visit to the next. */
  readonly id: string;
  readonly name: string | null;
  /** All that the peripheral has shown of the wanted services. Some show one only after a while. */
  readonly serviceUuids: readonly string[];
  /** Called when a connection ends without a call of `cancelConnection`. */
  onDisconnected: (() => void) | null;
  /** Gives up in the end. Attempts that follow a failure are spaced out, so a caller may retry at once. */
  connect(): Promise<void>;
  cancelConnection(): void;
  /** Ends a connection that is of no use any more, as if the peripheral had ended it. */
  drop(): void;
  services(): Promise<PeripheralService[]>;
}

export interface KnownPeripheral {
  readonly id: string;
  readonly name: string;
}

export interface PeripheralFilter {
  /** The chooser lists a peripheral that advertises one of these services, or whose name has one of the prefixes. */
  readonly advertisedServices: readonly string[];
  readonly namePrefixes: readonly string[];
  /** Every other service stays hidden. */
  readonly wantedServices: readonly string[];
}

export interface CentralStatus {
  readonly state: AdapterState;
  /** Known peripherals that only the chooser can hand out again, or that have long been out of reach. */
  readonly toChooseAgain: readonly KnownPeripheral[];
}

/** The Bluetooth Low Energy central. It sees only the peripherals that the rider has chosen. */
export interface BluetoothCentral {
  readonly status: CentralStatus;
  /** Calls the listener at once, and at every change. */
  watchStatus(listener: (status: CentralStatus) => void): void;
  /** Asks the machine again for the adapter's state. */
  refresh(): Promise<void>;
  /** Must be called during a press. Null when the rider cancels; rejects when the peripheral cannot be reached. */
  choose(filter: PeripheralFilter): Promise<Peripheral | null>;
  /** Reports each peripheral in reach about once a second, and keeps looking for the others. */
  startScan(listener: (peripheral: Peripheral) => void): void;
  stopScan(): void;
}
