// The discovery actions that give a new device its stored settings, and store what the rider changes.

import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { MemberService } from '@app/domain/member/MemberService';
import { reaction } from 'mobx';
import { DeviceService } from '../DeviceService';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from '../discovery/DeviceDiscoveryModel';
import type { Device } from '../model/Device';
import { DeviceCalibrationService, DeviceWattlinkService } from './deviceSettings';

export class DeviceCalibrationOffsetAction implements IDeviceDiscoveryAction {
  constructor(private readonly calibrations = inject(DeviceCalibrationService)) {}

  canExecute(device: Device): boolean {
    return device.supportsZeroCalibration;
  }

  async execute(device: Device): Promise<void> {
    if (!this.calibrations.isEnabled) return;
    const last = await this.calibrations.getLastCalibration(device.id);
    if (last) device.updateLastCalibration(last.offset, last.created);
  }
}

/** Tells a device the size of the member's wheel, at every connection and after every change of the profile. */
export class DeviceMemberConfigAction implements IDeviceDiscoveryAction {
  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly deviceService = inject(DeviceService),
    private readonly members = inject(MemberService),
  ) {}

  canExecute(device: Device): boolean {
    return device.requiresWheelCircumference;
  }

  execute(device: Device): void {
    device.registerDisposer(
      reaction(
        () => this.model.isDeviceDiscoveredAndConnected(device.id) && this.members.member?.wheelCircumference,
        (millimetres) => millimetres && this.deviceService.setWheelCircumference(device.id, millimetres),
        { fireImmediately: true },
      ),
    );
  }
}

/** Restores a setting, and only then begins to store its changes, so that restoring never writes. */
abstract class StoredSettingAction implements IDeviceDiscoveryAction {
  constructor(
    protected readonly context = inject(DbContext),
    private readonly members = inject(MemberService),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceSettings'),
  ) {}

  abstract canExecute(device: Device): boolean;
  protected abstract restore(device: Device): Promise<void>;
  /** Reads the observables whose changes are stored. */
  protected abstract read(device: Device): unknown;
  protected abstract save(device: Device): Promise<unknown>;

  async execute(device: Device): Promise<void> {
    const report = (failure: unknown) => this.logger.log(`A setting of device ${device.id} failed:`, failure);
    if (this.members.member) await this.restore(device).catch(report);
    device.registerDisposer(
      reaction(
        () => this.read(device),
        () => this.members.member && void this.save(device).catch(report),
      ),
    );
  }
}

export class DeviceUseCadenceOnlyAction extends StoredSettingAction {
  canExecute(device: Device): boolean {
    return device.supportsUseCadenceOnly;
  }

  protected async restore(device: Device): Promise<void> {
    const row = await this.context.deviceUseCadenceOnly.firstOrDefaultAsync((each) => each.deviceId.equals(device.id));
    device.useCadenceOnlyChanged(row?.useCadenceOnly ?? false);
  }

  protected read(device: Device): boolean {
    return device.useCadenceOnly;
  }

  protected async save({ id: deviceId, useCadenceOnly }: Device): Promise<unknown> {
    const rows = this.context.deviceUseCadenceOnly;
    return rows.save({ ...(await rows.findOrCreate({ deviceId }, { useCadenceOnly })), useCadenceOnly });
  }
}

export class DeviceUseHeartRateOnlyAction extends StoredSettingAction {
  canExecute(device: Device): boolean {
    return device.supportsUseHeartRateOnly;
  }

  protected async restore(device: Device): Promise<void> {
    const row = await this.context.deviceUseHeartRateOnly.firstOrDefaultAsync((each) =>
      each.deviceId.equals(device.id),
    );
    device.useHeartRateOnlyChanged(row?.useHeartRateOnly ?? false);
  }

  protected read(device: Device): boolean {
    return device.useHeartRateOnly;
  }

  protected async save({ id: deviceId, useHeartRateOnly }: Device): Promise<unknown> {
    const rows = this.context.deviceUseHeartRateOnly;
    return rows.save({ ...(await rows.findOrCreate({ deviceId }, { useHeartRateOnly })), useHeartRateOnly });
  }
}

export class WattlinkSettingPersistence extends StoredSettingAction {
  constructor(private readonly settings = inject(DeviceWattlinkService)) {
    super();
  }

  canExecute(device: Device): boolean {
    return device.isTrainer;
  }

  protected async restore(device: Device): Promise<void> {
    const { mode, manualOffset, autoV2Responsiveness } = await this.settings.get(device.id);
    device.wattlinkChanged(mode, manualOffset, autoV2Responsiveness);
  }

  protected read(device: Device): unknown {
    return [device.wattlink, device.wattlinkOffset, device.wattlinkAutoV2Responsiveness];
  }

  protected async save({ id, wattlink, wattlinkOffset, wattlinkAutoV2Responsiveness }: Device): Promise<void> {
    if (wattlink !== null) await this.settings.set(id, wattlink, wattlinkOffset, wattlinkAutoV2Responsiveness);
  }
}
