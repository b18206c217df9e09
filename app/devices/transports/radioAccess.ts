// A browser asks for access by itself, in its chooser, each time a device is added. The application has nothing to ask.

export async function checkLocationPermission(): Promise<boolean> {
  return true;
}

export async function checkBluetoothPermission(): Promise<boolean> {
  return true;
}

abstract class PermissionService {
  static readonly singleton = true;
  /** The devices screen asks once in the life of the application. */
  requestedOnce = false;

  protected constructor(private readonly check: () => Promise<boolean>) {}

  /** Whether Bluetooth may be used. */
  requestPermission(): Promise<boolean> {
    this.requestedOnce = true;
    return this.check();
  }
}

export class LocationPermissionService extends PermissionService {
  constructor() {
    super(checkLocationPermission);
  }
}

export class AndroidBluetoothPermissionService extends PermissionService {
  constructor() {
    super(checkBluetoothPermission);
  }
}

/** What this machine has of the things that ANT+ needs. Observable. */
export interface IAntAvailabilityChecker {
  /** Looks again, and may be called at any time. */
  init(): Promise<void>;
  suspend(): void;
  readonly isAvailable: boolean;
  readonly hasAntPlusPlugins: boolean;
  readonly hasAntRadioService: boolean;
  readonly hasAntUsbService: boolean;
  readonly hasHardwareAvailable: boolean;
}

/** The answer of a machine that has no way to reach ANT+. */
export class NullAntAvailabilityChecker implements IAntAvailabilityChecker {
  static readonly singleton = true;

  readonly isAvailable = false;
  readonly hasAntPlusPlugins = false;
  readonly hasAntRadioService = false;
  readonly hasAntUsbService = false;
  readonly hasHardwareAvailable = false;

  async init(): Promise<void> {}

  suspend(): void {}
}
