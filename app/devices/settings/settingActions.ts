// The discovery actions that give a device the settings of the signed-in rider, and store what the rider changes.

import { inject } from '@app/core/container/inject';
import { WattlinkMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { MemberService } from '@app/domain/member/MemberService';
import { reaction } from 'mobx';
import { DeviceService } from '../DeviceService';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from '../discovery/DeviceDiscoveryModel';
import type { Device } from '../model/Device';
import { DeviceFriendlyNames } from '../naming/DeviceFriendlyNames';
import { DeviceCalibrationService, DeviceWattlinkService, type WattlinkSetting } from './deviceSettings';

/** A device that another rider has used still shows that rider's name for it. */
export class DeviceNameAction implements IDeviceDiscoveryAction {
  constructor(private readonly names = inject(DeviceFriendlyNames)) {}

  canExecute(): boolean {
    return true;
  }

  async execute(device: Device): Promise<void> {
    await this.names.onDeviceDiscovered(device);
    await this.names.antIdentityUpdated(device);
  }
}

/** A calibration says something about the device, so the latest counts, also when another rider made it. */
export class DeviceCalibrationOffsetAction implements IDeviceDiscoveryAction {
  constructor(private readonly calibrations = inject(DeviceCalibrationService)) {}

  canExecute(device: Device): boolean {
    return device.supportsZeroCalibration;
  }

  async execute(device: Device): Promise<void> {
    const last = await this.calibrations.getLastCalibration(device.id);
    if (last && !device.lastCalibrationDate?.isAfter(last.created))
      device.updateLastCalibration(last.offset, last.created);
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

/**
 * A device outlives the sign-in, so it first returns to the default. Only when the rider's own setting is restored are
 * changes stored, so that restoring never writes.
 */
abstract class StoredSettingAction<Setting> implements IDeviceDiscoveryAction {
  constructor(
    protected readonly context = inject(DbContext),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceSettings'),
  ) {}

  abstract canExecute(device: Device): boolean;
  protected abstract find(deviceId: string): Promise<Setting | null>;
  /** Null brings the default. */
  protected abstract apply(device: Device, setting: Setting | null): void;
  /** Reads the observables whose changes are stored. */
  protected abstract read(device: Device): unknown;
  protected abstract save(device: Device): Promise<unknown>;

  async execute(device: Device, signal?: AbortSignal): Promise<void> {
    const report = (failure: unknown) => this.logger.log(`A setting of device ${device.id} failed:`, failure);
    this.apply(device, null);
    const setting = await this.find(device.id).catch(report);
    if (signal?.aborted) return;
    if (setting) this.apply(device, setting);
    device.registerDisposer(
      reaction(
        () => this.read(device),
        () => void this.save(device).catch(report),
        { signal },
      ),
    );
  }
}

export class DeviceUseCadenceOnlyAction extends StoredSettingAction<{ readonly useCadenceOnly: boolean }> {
  canExecute(device: Device): boolean {
    return device.supportsUseCadenceOnly;
  }

  protected find(deviceId: string) {
    return this.context.deviceUseCadenceOnly.firstOrDefaultAsync((row) => row.deviceId.equals(deviceId));
  }

  protected apply(device: Device, setting: { readonly useCadenceOnly: boolean } | null): void {
    device.useCadenceOnlyChanged(setting?.useCadenceOnly ?? false);
  }

  protected read(device: Device): boolean {
    return device.useCadenceOnly;
  }

  protected async save({ id: deviceId, useCadenceOnly }: Device): Promise<unknown> {
    const rows = this.context.deviceUseCadenceOnly;
    return rows.save({ ...(await rows.findOrCreate({ deviceId }, { useCadenceOnly })), useCadenceOnly });
  }
}

export class DeviceUseHeartRateOnlyAction extends StoredSettingAction<{ readonly useHeartRateOnly: boolean }> {
  canExecute(device: Device): boolean {
    return device.supportsUseHeartRateOnly;
  }

  protected find(deviceId: string) {
    return this.context.deviceUseHeartRateOnly.firstOrDefaultAsync((row) => row.deviceId.equals(deviceId));
  }

  protected apply(device: Device, setting: { readonly useHeartRateOnly: boolean } | null): void {
    device.useHeartRateOnlyChanged(setting?.useHeartRateOnly ?? false);
  }

  protected read(device: Device): boolean {
    return device.useHeartRateOnly;
  }

  protected async save({ id: deviceId, useHeartRateOnly }: Device): Promise<unknown> {
    const rows = this.context.deviceUseHeartRateOnly;
    return rows.save({ ...(await rows.findOrCreate({ deviceId }, { useHeartRateOnly })), useHeartRateOnly });
  }
}

export class WattlinkSettingPersistence extends StoredSettingAction<WattlinkSetting> {
  constructor(private readonly settings = inject(DeviceWattlinkService)) {
    super();
  }

  canExecute(device: Device): boolean {
    return device.isTrainer;
  }

  protected find(deviceId: string): Promise<WattlinkSetting> {
    return this.settings.get(deviceId);
  }

  protected apply(device: Device, setting: WattlinkSetting | null): void {
    // Without an offset or a responsiveness, the device would keep those of the rider before.
    device.wattlinkChanged(
      setting?.mode ?? WattlinkMode.AutoV2,
      setting?.manualOffset ?? 0,
      setting?.autoV2Responsiveness ?? 0.5,
    );
  }

  protected read(device: Device): unknown {
    return [device.wattlink, device.wattlinkOffset, device.wattlinkAutoV2Responsiveness];
  }

  protected async save({ id, wattlink, wattlinkOffset, wattlinkAutoV2Responsiveness }: Device): Promise<void> {
    if (wattlink !== null) await this.settings.set(id, wattlink, wattlinkOffset, wattlinkAutoV2Responsiveness);
  }
}
