import type { CompositeDevice } from '../model/CompositeDevice';
import type { ANTDevice, BLEDevice } from '../model/sides';

/** What keeps a radio from working. The requirements panel tells the rider how to remove each. */
export type RadioObstacle =
  /** The browser has no Web Bluetooth, or no WebUSB. */
  | 'unsupported-browser'
  /** The Bluetooth adapter is off or missing, or no ANT+ stick has been chosen and plugged in. */
  | 'no-hardware'
  /** The system or another program keeps the hardware from the browser. */
  | 'access-denied'
  /** An ANT+ stick hears nothing without the network key, which the rider or the operator supplies. */
  | 'no-network-key';

/** A device that was chosen on an earlier visit, and that may be reached only through the browser's chooser. */
export interface RememberedDevice {
  /** The device gets this id again when it is chosen, and with it its name and settings. */
  readonly id: string;
  readonly name: string;
}

/** One way of finding devices. It creates, keeps and closes the device objects of its transport. */
export interface IConnector {
  readonly name: string;
  /** The connector can find devices now. Observable. */
  readonly isAvailable: boolean;
  /** A repeated start changes nothing. */
  start(): Promise<void>;
  /** Disconnects and forgets every device. */
  suspend(): Promise<void>;
  resume(): Promise<void>;
  /** A connector that cannot scan reports again the devices that the rider has chosen before. */
  startSearch(): Promise<void>;
  stopSearch(): Promise<void>;
  /** Forgets the devices whose state is one of `lowLevelDisconnectStates`. */
  removeDisconnectedLikeDevices(): Promise<void>;
  /**
   * Opens the browser's chooser, where a page may not scan by itself. The browser allows that only during a press, so
   * nothing may be awaited before the call. A chosen sensor is reported like any other that was found, and the result is
   * its id. The result is null when the rider cancels, or chooses a receiver rather than a sensor. It rejects
   * when what was chosen cannot be used.
   */
  chooseDevice?(): Promise<string | null>;
  /** Null while nothing is in the way. Observable. */
  readonly obstacle?: RadioObstacle | null;
  /** The hardware was pulled out, or failed, while devices were connected through it. Observable. */
  readonly isHardwareMissed?: boolean;
  /** Checks the radio's state again, because the rider may have removed the obstacle. */
  checkAgain?(): Promise<void>;
  /** Observable. */
  readonly devicesToChooseAgain?: readonly RememberedDevice[];
}

abstract class Connector implements IConnector {
  abstract readonly name: string;
  abstract readonly isAvailable: boolean;
  abstract start(): Promise<void>;
  abstract suspend(): Promise<void>;
  abstract resume(): Promise<void>;
  abstract startSearch(): Promise<void>;
  abstract stopSearch(): Promise<void>;
  abstract removeDisconnectedLikeDevices(): Promise<void>;
}

export abstract class AbstractANTConnector extends Connector {
  readonly name = 'ANT';
  /** The connector calls this with each device that it forgets. */
  onRemovedDevice: ((device: ANTDevice) => void) | null = null;

  /** The listener receives each new device once. */
  abstract setDiscoveredANTDeviceListener(listener: (device: ANTDevice) => void): void;
  /** While this is on, the connector works harder to notice devices that leave its range. */
  abstract setDoLostDeviceDetection(isOn: boolean): void;
}

export abstract class AbstractBluetoothConnector extends Connector {
  readonly name = 'BLE';
  /** The connector calls this with each device that it forgets. */
  onRemovedDevice: ((device: BLEDevice) => void) | null = null;

  /** The listener receives a device at each of its advertisements, and tells whether it has a use for the device. */
  abstract addReceivedAdvertisingDataForDeviceListener(listener: (device: BLEDevice) => boolean): void;
}

/** Finds trainers on the local network. It builds their composite devices, and disposes of those that it forgets. */
export abstract class AbstractWFTNPConnector extends Connector {
  readonly name = 'WFTNP';

  /** The listener enters the trainer into the discovery model. It may be told of the same trainer at every search. */
  abstract setListener(listener: (device: BLEDevice) => void): void;
  abstract createFromBLEDevice(device: BLEDevice): CompositeDevice | null | undefined;
}

export abstract class AbstractANTCompositeDeviceFactory {
  abstract createFromANTDevice(device: ANTDevice): CompositeDevice | null | undefined;
}
