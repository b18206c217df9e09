/** The transport that a device really uses. The numbers are those of the log files. */
export enum NetworkType {
  Bluegiga = 0,
  Ant = 1,
  Suunto = 2,
  Any = 3,
  Unsupported = 4,
  Btle = 5,
  CompuTrainer = 6,
}

/** How a device is reached, as the rider sees it. */
export enum UserFriendlyNetworkType {
  Other = 0,
  Bluetooth = 1,
  Ant = 2,
  Dualband = 3,
}

/** The state of one link. Only the transport's own device object writes it. */
export enum LowLevelDeviceState {
  Connected = 'Connected',
  Disconnected = 'Disconnected',
  Connecting = 'Connecting',
  Disconnecting = 'Disconnecting',
}

/** A device's state as the application sees it. Lists of devices are sorted in this order. */
export enum DeviceState {
  Connected = 0,
  /** The device went out of range while the rider wanted it connected. */
  Interrupted = 1,
  Connecting = 2,
  Disconnecting = 3,
  Disconnected = 4,
}

/** Devices in these states are forgotten when the search stops. */
export const lowLevelDisconnectStates: readonly LowLevelDeviceState[] = [
  LowLevelDeviceState.Disconnected,
  LowLevelDeviceState.Disconnecting,
];
export const disconnectStates: readonly DeviceState[] = lowLevelDisconnectStates.map(toDeviceState);

export function toDeviceState(state: LowLevelDeviceState): DeviceState {
  return DeviceState[state];
}
