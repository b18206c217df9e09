import { slot } from './slot';

/** What the device sheets need of the ride on screen. */
export interface RideWithDevices {
  /** Observable. */
  readonly showHeartRate: boolean;
  toggleShowHeartRate(): void;
  handleNavigateToDevices(): void;
  /** Keeps the ride paused for a calibration, however hard the rider pedals. */
  handleNavigateToSpindown(): void;
  handleReturnFromSpindown(): void;
}

/** The bottom sheet of calibration, trainer modes and power matching during a ride. */
export const DeviceQuickActionsBottomSheet = slot<{ readonly workoutPlayerViewModel?: RideWithDevices }>(
  'DeviceQuickActionsBottomSheet',
);

/** Lies between the ride and its footer, and is empty unless a device must be chosen again. */
export const ChooseDeviceNotice = slot('ChooseDeviceNotice', null);

/** The primary side panel that leads to the pairing help of each kind of device. */
export const DeviceHelpPanel = slot('DeviceHelpPanel');
