/*
 * Keeps one tilt value and sets up a reaction for each device that supports tilt. The reaction
 * joins that value with the connection state and passes the result to the device service.
 */
import { inject } from '@app/core/container/inject';
import { action, makeObservable, observable, reaction } from 'mobx';
import { DeviceService } from '../DeviceService';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from '../discovery/DeviceDiscoveryModel';
import type { Device } from '../model/Device';

/** Hands the workout's tilt to every device that can raise the bicycle, when it changes and at every connection. */
export class DeviceTiltController implements IDeviceDiscoveryAction {
  static readonly singleton = true;

  tiltPercentage = 0;

  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly deviceService = inject(DeviceService),
  ) {
    makeObservable(this, { tiltPercentage: observable, setTiltPercentage: action });
  }

  setTiltPercentage(percentage: number): void {
    this.tiltPercentage = percentage;
  }

  canExecute(device: Device): boolean {
    return device.supportsTilt;
  }

  execute(device: Device): void {
    const isConnected = () => this.model.isDeviceDiscoveredAndConnected(device.id);
    // While disconnected the value is null, which is not sent. With a tilt of 3 it goes from 3 to
    // null and back to 3, so reconnecting counts as a change and sends the 3 again. A tilt of 0 is
    // sent like any other.
    device.registerDisposer(
      reaction(
        () => (isConnected() ? this.tiltPercentage : null),
        (percentage) => percentage !== null && this.deviceService.setTiltPercentage(device.id, percentage),
        { fireImmediately: true },
      ),
    );
  }
}
