/*
 * Builds the setting actions through the container and registers them with the discovery model
 * under one abort signal, which ends when the instance is disposed.
 */
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { DeviceDiscoveryModel } from '../discovery/DeviceDiscoveryModel';
import {
  DeviceCalibrationOffsetAction,
  DeviceNameAction,
  DeviceUseCadenceOnlyAction,
  DeviceUseHeartRateOnlyAction,
  WattlinkSettingPersistence,
} from './settingActions';

/** Keeps every device as the signed-in rider has set it, those included that an earlier rider has used. */
export class RiderDeviceSettings {
  static readonly belongsToRider = true;

  private readonly end = new AbortController();

  constructor(model = inject(DeviceDiscoveryModel), container = inject(Container)) {
    const actions = [
      container.build(DeviceNameAction),
      container.build(DeviceCalibrationOffsetAction),
      container.build(DeviceUseCadenceOnlyAction),
      container.build(DeviceUseHeartRateOnlyAction),
      container.build(WattlinkSettingPersistence),
    ];
    // All registrations share the signal, so a single abort in dispose ends them together. An
    // action added to the list is covered without further code.
    for (const action of actions) model.register(action, this.end.signal);
  }

  dispose(): void {
    this.end.abort();
  }
}
