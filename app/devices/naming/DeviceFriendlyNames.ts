/*
 * Derives a name for a device from what it reports or from its ANT+ ids and passes it with a
 * priority to DeviceNameService, which settles what is stored. The device then shows the stored
 * name, which may be the rider's own or a numbered form of the one offered. Discovery offers the
 * reported name, and ids that arrive later may offer a better one.
 */
import { inject } from '@app/core/container/inject';
import { DeviceNamePriority } from '@app/core/enumerations';
import { DbContext } from '@app/data/context/DbContext';
import type { Device } from '../model/Device';
import { DeviceDetailService } from './DeviceDetailService';
import { DeviceNameService } from './DeviceNameService';

export interface NameInfo {
  readonly name: string | null;
  readonly priority: DeviceNamePriority;
}

/** Decides which name a device shows. While nobody is signed in, devices keep the names that they report. */
export class DeviceFriendlyNames {
  static readonly singleton = true;

  constructor(
    private readonly context = inject(DbContext),
    private readonly details = inject(DeviceDetailService),
    private readonly names = inject(DeviceNameService),
  ) {}

  async onDeviceDiscovered(device: Device): Promise<void> {
    if (this.names.isEnabled) await this.offer(device, device.originalName, DeviceNamePriority.Original);
  }

  async antIdentityUpdated(device: Device): Promise<void> {
    if (!this.names.isEnabled) return;
    const info = await this.getNameInfo(device);
    // Ids that lead to no row leave the shown name as it is.
    if (info?.name) await this.offer(device, info.name, info.priority);
  }

  /** A blank name brings the reported one back. */
  async setUserSpecifiedDeviceName(device: Device, name: string): Promise<void> {
    if (!this.names.isEnabled) return;
    const stored = await this.names.setUserSpecifiedName(device.id, name, device.originalName);
    device.updateDeviceName(stored.name);
  }

  /** The name that follows from the device's ANT+ identity. */
  async getNameInfo({ antManufacturerId, antModelId, originalName }: Device): Promise<NameInfo | null> {
    // A model id is not looked up without its manufacturer's.
    if (antManufacturerId === null) return null;
    const model = antModelId === null ? null : await this.details.getAntDeviceDetail(antManufacturerId, antModelId);
    if (model) return { name: model.name, priority: DeviceNamePriority.ModelAndManufacturerBased };
    const maker = await this.context.antManufacturers.get(antManufacturerId);
    // For the maker "Maker" and the reported name "Power 4711" this gives "Maker Power 4711". If
    // the maker has no row either, the result is null.
    return maker && { name: `${maker.name} ${originalName}`, priority: DeviceNamePriority.ManufacturerBased };
  }

  private async offer(device: Device, name: string, priority: DeviceNamePriority): Promise<void> {
    const stored = await this.names.get(device.id, name, priority);
    device.updateDeviceName(stored.name);
  }
}
