import { inject } from '@app/core/container/inject';
import { WattlinkMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeAutoObservable, observable, reaction, when } from 'mobx';
import { byUse, type Device } from '../model/Device';
import { DeviceState, disconnectStates, UserFriendlyNetworkType } from '../model/deviceStates';
import { DeviceFriendlyNames } from '../naming/DeviceFriendlyNames';

/**
 * Work that starts for a device because it was discovered. Its watchers end through the device's `registerDisposer`, and
 * with the signal that the action was registered with.
 */
export interface IDeviceDiscoveryAction {
  canExecute(device: Device): boolean;
  execute(device: Device, signal?: AbortSignal): void | Promise<void>;
}

/** The sensors and trainers that were found, and what the application asks about them. Observable. */
export class DeviceDiscoveryModel {
  static readonly singleton = true;

  antAvailable = false;
  bluetoothAvailable = false;
  /** The devices in range, in the order of their discovery. */
  readonly discoveredDevices = observable.array<Device>([], { deep: false });
  /** A lost device stays here with its name and settings, until it returns or is removed. */
  readonly discoveredAndLostDevices = observable.map<string, Device>({}, { deep: false });

  /** New devices whose names are being looked up. They may be lost or removed meanwhile. */
  private readonly arriving = new Map<string, { readonly device: Device; isInRange: boolean }>();
  private rememberedTrainer: Device | null = null;

  constructor(
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceDiscoveryModel'),
    private readonly names: Pick<DeviceFriendlyNames, 'onDeviceDiscovered'> = inject(DeviceFriendlyNames),
  ) {
    makeAutoObservable(this, { allDevicesCalibrated: false }, { deep: false });
    reaction(
      () => this.lastActiveTrainer,
      (trainer) => (this.rememberedTrainer = trainer),
    );
  }

  antAvailabilityChanged(isAvailable: boolean): void {
    this.antAvailable = isAvailable;
  }

  bleAvailabilityChanged(isAvailable: boolean): void {
    this.bluetoothAvailable = isAvailable;
  }

  networkAvailabilityChanged(antAvailable: boolean, bluetoothAvailable: boolean): void {
    this.antAvailabilityChanged(antAvailable);
    this.bleAvailabilityChanged(bluetoothAvailable);
  }

  // Coming and going

  /** Enters a new device under its stored name, or takes a lost one back. */
  async deviceDiscovered(device: Device): Promise<void> {
    const known = this.getDevice(device.id);
    if (known) return this.enter(known, true);
    const underWay = this.arriving.get(device.id);
    if (underWay) return void (underWay.isInRange = true);

    const arrival = { device, isInRange: true };
    this.arriving.set(device.id, arrival);
    await this.names
      .onDeviceDiscovered(device)
      .catch((failure: unknown) => this.logger.log(`Device ${device.id} keeps its reported name:`, failure));
    if (this.arriving.get(device.id) !== arrival) return;
    this.arriving.delete(device.id);
    this.enter(device, arrival.isInRange);
  }

  private enter(device: Device, isInRange: boolean): void {
    this.discoveredAndLostDevices.set(device.id, device);
    if (isInRange && !this.isDeviceDiscovered(device.id)) this.discoveredDevices.push(device);
  }

  deviceLost(id: string): void {
    const arrival = this.arriving.get(id);
    if (arrival) arrival.isInRange = false;
    const device = this.discoveredDevices.find((each) => each.id === id);
    if (!device) {
      this.logger.logWithoutIndexing(`deviceLost - Device id not found in devices: ${id}`);
      return;
    }
    const state = device.stateShowsUserIntentToConnect ? DeviceState.Interrupted : DeviceState.Disconnected;
    const network = UserFriendlyNetworkType[device.networkType];
    this.logger.logWithoutIndexing(
      `deviceLost: ${id} (${network}), Name: ${device.name}, State: ${DeviceState[state]}`,
    );
    device.stateChanged(state);
    this.discoveredDevices.remove(device);
  }

  removeDevices(kind: 'all' | 'disconnected-like'): void {
    this.logger.log(`Purging ${kind} devices. Currently have ${this.describeCounts()}`);
    this.removeDevicesWhere((device) => kind === 'all' || disconnectStates.includes(device.state));
    this.logger.log(`Purged ${kind} devices, now have ${this.describeCounts()}`);
  }

  removeDevice(id: string): void {
    this.removeDevicesWhere((device) => device.id === id);
  }

  removeDevicesWhere(predicate: (device: Device) => boolean): void {
    const arriving = [...this.arriving.values()].map(({ device }) => device);
    for (const device of [...this.discoveredAndLostDevices.values(), ...arriving].filter(predicate)) {
      device.dispose();
      this.discoveredDevices.remove(device);
      this.discoveredAndLostDevices.delete(device.id);
      this.arriving.delete(device.id);
    }
  }

  private describeCounts(): string {
    const { length } = this.discoveredDevices;
    return `discovered: ${length} lost: ${this.discoveredAndLostDevices.size - length}`;
  }

  /**
   * Starts the action once for every device object, as soon as it applies: some devices tell only after a while that they
   * are trainers, or only once connected what they can do. The signal ends the registration.
   */
  register(discoveryAction: IDeviceDiscoveryAction, signal?: AbortSignal): void {
    const offered = new WeakSet<Device>();
    const start = async (device: Device) => {
      try {
        await discoveryAction.execute(device, signal);
      } catch (failure) {
        this.logger.log(`A discovery action failed for device ${device.id}:`, failure);
      }
    };
    const offer = (device: Device) => {
      if (offered.has(device)) return;
      offered.add(device);
      device.registerDisposer(
        when(
          () => discoveryAction.canExecute(device),
          () => void start(device),
          { signal },
        ),
      );
    };
    reaction(
      () => [...this.discoveredAndLostDevices.values()],
      (devices) => devices.forEach(offer),
      { fireImmediately: true, signal },
    );
  }

  // One device

  getDevice(id: string): Device | undefined {
    return this.discoveredAndLostDevices.get(id);
  }

  isDeviceDiscovered(id: string): boolean {
    return this.discoveredDevices.some((device) => device.id === id);
  }

  isDeviceDiscoveredAndConnected(id: string): boolean {
    return this.isDeviceDiscovered(id) && this.getDevice(id)?.state === DeviceState.Connected;
  }

  isDeviceDiscoveredAndDisconnected(id: string): boolean {
    return this.isDeviceDiscovered(id) && this.getDevice(id)?.state === DeviceState.Disconnected;
  }

  // The connected devices

  /** In the order of their first discovery, so that a device that returns has its part in the ride back. */
  get connectedDevices(): readonly Device[] {
    const known = [...this.discoveredAndLostDevices.values()];
    return known.filter((device) => device.isConnected && this.discoveredDevices.includes(device));
  }

  hasConnectedDeviceOfType(predicate: (device: Device) => boolean): boolean {
    return this.connectedDevices.some(predicate);
  }

  get hasTrainerDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.isTrainer);
  }

  get hasPowerMeterDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsPower && !device.isTrainer);
  }

  get hasPowerDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsPower && !device.useCadenceOnly);
  }

  get hasSpeedDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsSpeed);
  }

  get hasSpeedCadenceDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsSpeed && device.supportsCadence);
  }

  get hasCadenceDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsCadence && !device.useHeartRateOnly);
  }

  get hasHeartRateDeviceConnected(): boolean {
    return this.hasConnectedDeviceOfType((device) => device.supportsHeartRate);
  }

  get numberOfConnectedDevices(): number {
    return this.connectedDevices.length;
  }

  /** A device that is not connected or tells no level counts as full; without any device the result is infinite. */
  get lowestBatteryLevelOfConnectedDevices(): number {
    return Math.min(...this.discoveredDevices.map((device) => (device.isConnected && device.batteryLevel) || 1));
  }

  /** Lost devices count too: they are the ones that the search must bring back. */
  get atLeastOneDeviceInterrupted(): boolean {
    return [...this.discoveredAndLostDevices.values()].some((device) => device.isMissed);
  }

  get allDevicesCalibrated(): boolean {
    return this.connectedDevices
      .filter((device) => device.isCalibrationSupported)
      .every((device) => device.isCalibrated && !device.isCalibrationStale);
  }

  get isAnyDeviceCalibrating(): boolean {
    return this.discoveredDevices.some((device) => device.isCalibrating);
  }

  // The trainer

  /**
   * The connected trainer, or else the last one that was connected. One trainer may be connected over Bluetooth and ANT+ at
   * once. It is driven over Bluetooth, where it answers, unless it refuses that.
   */
  get lastActiveTrainer(): Device | null {
    return this.connectedTrainers[0] ?? this.rememberedTrainer;
  }

  /** The driven trainer, unless the rider has switched power matching off for it. */
  get trainerWithWattlink(): Device | null {
    const [driven] = this.connectedTrainers;
    return driven && driven.wattlink !== WattlinkMode.Disable ? driven : null;
  }

  private get connectedTrainers(): readonly Device[] {
    const byControl = (a: Device, b: Device) =>
      Number(a.refusesControl) - Number(b.refusesControl) || Number(a.isAnt) - Number(b.isAnt);
    const trainers = this.connectedDevices.filter(({ isTrainer }) => isTrainer);
    return trainers.sort((a, b) => byUse('power', a, b) || byControl(a, b));
  }

  /** By how many seconds trainer control looks ahead. */
  get trainerTimeOffset(): number {
    return this.lastActiveTrainer?.trainerTimeOffset ?? 0;
  }
}
