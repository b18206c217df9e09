import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { AntDeviceIdentityCaching } from '../naming/AntDeviceIdentityCaching';
import {
  DeviceCalibrationOffsetAction,
  DeviceMemberConfigAction,
  DeviceUseCadenceOnlyAction,
  DeviceUseHeartRateOnlyAction,
  WattlinkSettingPersistence,
} from '../settings/settingActions';
import { DeviceTiltController } from '../trainer/DeviceTiltController';
import { TrainerModeAction } from '../trainer/TrainerModeAction';
import { DeviceConnector } from './DeviceConnector';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from './DeviceDiscoveryModel';

/** Everything that happens to a device because it was discovered, in the order in which it starts. */
export class DeviceDiscoveryRegistry {
  static readonly singleton = true;

  private readonly actions: readonly IDeviceDiscoveryAction[];

  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    container = inject(Container),
  ) {
    this.actions = [
      container.build(AntDeviceIdentityCaching),
      container.build(DeviceCalibrationOffsetAction),
      container.build(DeviceMemberConfigAction),
      container.build(DeviceUseCadenceOnlyAction),
      container.build(DeviceUseHeartRateOnlyAction),
      container.build(WattlinkSettingPersistence),
      container.build(TrainerModeAction),
      container.get(DeviceConnector),
      container.get(DeviceTiltController),
    ];
  }

  init(): void {
    for (const action of this.actions) this.model.register(action);
  }
}
