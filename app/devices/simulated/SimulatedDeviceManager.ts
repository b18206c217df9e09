/*
 * Holds one simulated device per id and passes the Bluetooth side of those that are switched on to
 * a single listener. The set is rebuilt from the stored configs whenever another member's settings
 * become available. The methods for adding, switching and removing change the devices first and
 * then write the complete list back. Creating a device from a config does not save by itself, so
 * restoring causes no writes.
 */
import { inject } from '@app/core/container/inject';
import type { SensorType } from '@app/core/enumerations';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { MemberService } from '@app/domain/member/MemberService';
import { SIMULATING_ROLES } from '@app/domain/member/Roles';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { SimulatedDeviceConfig } from '@app/domain/settings/MemberSettings';
import { action, computed, makeObservable, observable, reaction } from 'mobx';
import { DeviceDiscoveryModel } from '../discovery/DeviceDiscoveryModel';
import { type Clock, DateClock } from '../model/Clock';
import type { BLEDevice } from '../model/sides';
import { SimulatedBleDevice, SimulatedCompositeDevice } from './SimulatedCompositeDevice';
import { newConfig } from './simulatedConfigs';

/** Keeps the member's simulated devices, and stores them in the settings. Observable. */
export class SimulatedDeviceManager {
  static readonly singleton = true;

  /**
   * The map is not deep, so MobX tracks which devices are present and leaves the devices to track
   * their own fields.
   */
  private readonly devicesById = observable.map<string, SimulatedCompositeDevice>({}, { deep: false });
  private listener: ((device: BLEDevice) => void) | null = null;

  constructor(
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly clock: Clock = inject(DateClock),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
  ) {
    makeObservable<this, 'forget'>(this, {
      devices: computed,
      isAvailable: computed,
      createDeviceFromConfig: action,
      forget: action,
    });
    // Runs at once and again when the id changes, with undefined standing for no member or
    // settings that are not loaded. It comes after `makeObservable` because the first run already
    // uses the actions. What `restore` reads is not tracked, so a change of roles alone does not
    // start it again.
    reaction(
      () => (settings.loaded ? members.member?.id : undefined),
      (memberId) => this.restore(memberId !== undefined),
      { fireImmediately: true },
    );
  }

  get devices(): readonly SimulatedCompositeDevice[] {
    return [...this.devicesById.values()];
  }

  get isAvailable(): boolean {
    return this.devices.some((device) => device.isDiscovered);
  }

  getDevice(id: string): SimulatedCompositeDevice | undefined {
    return this.devicesById.get(id);
  }

  // For the device service

  /** The listener is told of the devices that are on, and of each that is switched on later. */
  setListener(listener: (device: BLEDevice) => void): void {
    this.listener = listener;
    this.resume();
  }

  /**
   * Gives back the existing device and creates nothing. An identifier that is not in the map gives
   * undefined.
   */
  createFromBLEDevice(device: BLEDevice): SimulatedCompositeDevice | undefined {
    return this.getDevice(device.deviceIdentifier);
  }

  /** The devices stay switched on, like real ones whose radio link is cut. */
  suspend(): void {
    for (const device of this.devices) device.dropLink();
  }

  resume(): void {
    for (const device of this.devices) this.announce(device);
  }

  // For the rider

  createDeviceFromConfig(config: SimulatedDeviceConfig): SimulatedCompositeDevice {
    // A device of the same id is replaced. Forgetting switches the old one off by giving it a new
    // config object, so even a config taken from that very device still has its own `discovered`
    // value here.
    this.forget(config.id);
    const logger = this.loggerFactory.makeTaggedLogger('SimulatedCompositeDevice');
    const side = new SimulatedBleDevice(config.name, config.id);
    const device = new SimulatedCompositeDevice(side, logger, this.clock, config);
    // The device must be in the map before it is announced, so that a listener that calls
    // `createFromBLEDevice` straight away finds it.
    this.devicesById.set(config.id, device);
    this.announce(device);
    return device;
  }

  async addNewDevice(sensorType?: SensorType): Promise<SimulatedCompositeDevice> {
    const device = this.createDeviceFromConfig(newConfig(sensorType));
    await this.save();
    return device;
  }

  async turnOnDevice(id: string): Promise<void> {
    const device = this.getDevice(id);
    if (!device) return;
    // This has to come first, because `announce` passes over devices that are off.
    device.setIsDiscovered(true);
    this.announce(device);
    await this.save();
  }

  async turnOffDevice(id: string): Promise<void> {
    const device = this.getDevice(id);
    if (!device) return;
    device.setIsDiscovered(false);
    await this.save();
  }

  async removeDevice(id: string): Promise<void> {
    if (this.forget(id)) await this.save();
  }

  async removeAllDevices(): Promise<void> {
    // `devices` is a copy of the map's values, so deleting during the loop skips none.
    for (const { id } of this.devices) this.forget(id);
    await this.save();
  }

  save(): Promise<void> {
    // Stores the configs as they are now, including a power that a trainer took over from an ERG
    // target.
    const configs = this.devices.map(({ config }) => config);
    return this.settings.addOrUpdate(MemberSettingKey.SimulatedDevices, configs);
  }

  private announce(device: SimulatedCompositeDevice): void {
    if (device.isDiscovered) this.listener?.(device.simulatedSide);
  }

  /** Nothing of the device may stay in the discovery model, or it would block a later device of the same id. */
  private forget(id: string): boolean {
    const device = this.getDevice(id);
    if (!device) return false;
    this.model.removeDevice(id);
    // Switching off also drops the link and stops the timers. Otherwise a connected device would
    // go on reporting after it has left the map.
    device.setIsDiscovered(false);
    return this.devicesById.delete(id);
  }

  private restore(hasSettings: boolean): void {
    // Forgets the previous member's devices without saving, so their stored list stays as it was.
    // This also happens when no member is left or the roles do not allow simulating.
    for (const { id } of this.devices) this.forget(id);
    if (!hasSettings || !this.members.roles.any(SIMULATING_ROLES)) return;
    const stored = this.settings.value(MemberSettingKey.SimulatedDevices);
    for (const config of stored) this.createDeviceFromConfig(config);
  }
}
