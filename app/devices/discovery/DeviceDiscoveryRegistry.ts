/*
 * Hands a fixed list of actions to the discovery model, which starts each one for a device as soon
 * as it applies. The list is built once, in the constructor, and takes effect only when `init` is
 * called. `init` also asks for the rider's device settings, at once and again whenever the member
 * id changes.
 */
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { MemberService } from '@app/domain/member/MemberService';
import { reaction } from 'mobx';
import { AntDeviceIdentityCaching } from '../naming/AntDeviceIdentityCaching';
import { RiderDeviceSettings } from '../settings/RiderDeviceSettings';
import { DeviceMemberConfigAction } from '../settings/settingActions';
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
    private readonly members = inject(MemberService),
    private readonly riderSettings = inject.ofRider(RiderDeviceSettings),
    container = inject(Container),
  ) {
    this.actions = [
      container.build(AntDeviceIdentityCaching),
      container.build(DeviceMemberConfigAction),
      container.build(TrainerModeAction),
      container.get(DeviceConnector),
      container.get(DeviceTiltController),
    ];
  }

  init(): void {
    // No signal is passed, so the registrations last. The model remembers offered devices per
    // registration, so a second `init` would start every action twice for a device.
    for (const action of this.actions) this.model.register(action);
    reaction(
      () => this.members.member?.id,
      () => void this.riderSettings(),
      { fireImmediately: true },
    );
  }
}
