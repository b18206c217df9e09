/*
 * Keeps one composite device for each sensor that the radios, the network or the simulator report,
 * and passes commands on to it. A reported side becomes a composite in its discovery handler;
 * `adopt` wraps that in a `Device`, lists it here and hands it to the discovery model. Taking the
 * `Device` out of the model runs its disposers, which take the composite out of the list again.
 * MobX reactions follow loss and availability. Changes of state set `blockSearch` at once but
 * queue their work, so that flag may be ahead of what the connectors are doing.
 */
import { inject } from '@app/core/container/inject';
import { logWarning } from '@app/core/logging/failures';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { action, makeObservable, observable, reaction } from 'mobx';
import { CreateFromANTCompositeDeviceFactory } from './ant/ANTDeviceBehavior';
import { iOSANTConnector } from './ant/raw/iOSANTConnector';
import { Bluetooth } from './ble/Bluetooth';
import { MobileWFTNPConnector } from './ble/direct-connect/MobileWFTNPConnector';
import { DeviceDiscoveryModel } from './discovery/DeviceDiscoveryModel';
import type { CompositeDevice } from './model/CompositeDevice';
import { Device } from './model/Device';
import { DeviceState, toDeviceState } from './model/deviceStates';
import type { ANTDevice, BLEDevice } from './model/sides';
import type { TrainerModeCommand } from './model/trainerModes';
import { SimulatedDeviceManager } from './simulated/SimulatedDeviceManager';
import {
  type AbstractANTCompositeDeviceFactory,
  AbstractANTConnector,
  AbstractBluetoothConnector,
  type AbstractWFTNPConnector,
  type IConnector,
} from './transports/connectors';
import { CreateFromBLECompositeDeviceFactory } from './transports/CreateFromBLECompositeDeviceFactory';

/**
 * `attempt` calls these connector methods by name and without arguments, so a method that needs
 * one cannot be added here.
 */
type ConnectorOperation =
  | 'start'
  | 'suspend'
  | 'resume'
  | 'startSearch'
  | 'stopSearch'
  | 'removeDisconnectedLikeDevices';

/**
 * Drives the connectors, turns what they find into devices of the discovery model, and carries commands to a device by
 * its id. It is searching, lightweight (no search, only the devices in use are kept) or suspended (nothing is kept).
 */
export class DeviceService {
  static readonly singleton = true;

  /** Each composite device stays here for as long as its `Device` is in the discovery model. */
  readonly discoveredDevices = observable.array<CompositeDevice>([], { deep: false });
  readonly connectors: readonly IConnector[];

  /**
   * True while lightweight or suspended. It is set when the change is requested, not when its
   * queued work runs, so a search asked for in between is already refused.
   */
  private blockSearch = false;
  /** The changes between the three states run one after another, so that the latest request decides. */
  private readonly transitions = new OneAtATime();

  constructor(
    readonly ant: AbstractANTConnector = inject.optional(AbstractANTConnector) ?? inject(iOSANTConnector),
    readonly ble: AbstractBluetoothConnector = inject.optional(AbstractBluetoothConnector) ?? inject(Bluetooth),
    readonly wftnp: AbstractWFTNPConnector = inject(MobileWFTNPConnector),
    readonly simulatedDeviceManager = inject(SimulatedDeviceManager),
    readonly deviceDiscoveryModel = inject(DeviceDiscoveryModel),
    private readonly fromANTFactory: AbstractANTCompositeDeviceFactory = inject(CreateFromANTCompositeDeviceFactory),
    private readonly fromBLEFactory = inject(CreateFromBLECompositeDeviceFactory),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceService'),
  ) {
    this.connectors = [ant, ble, wftnp];
    makeObservable<this, 'adopt'>(this, { adopt: action });
    // The listeners go first because `followAvailability` sets up the reactions that start a
    // search.
    this.listenToConnectors();
    this.followAvailability();
    // A reaction runs its effect only when the text differs from the last one, so changes that
    // leave all counts the same are not logged.
    reaction(
      () => this.describeCounts(),
      (counts) => logger.log(counts),
      { fireImmediately: true },
    );
  }

  // Connectors

  async startANT(): Promise<void> {
    await this.ant.start();
  }

  async suspendAnt(): Promise<void> {
    await this.ant.suspend();
  }

  async startBLE(): Promise<void> {
    // The network connector is started on the side and its failure is only logged, whereas a
    // failure of the Bluetooth start reaches the caller.
    void this.attempt(this.wftnp, 'start');
    await this.ble.start();
  }

  /** Without a connector, all of them search, and the call does not wait for them. */
  async startSearch(connector?: IConnector): Promise<void> {
    // A blocked request is dropped, not remembered; `resume` starts the search on all connectors
    // anyway.
    if (this.blockSearch) return;
    if (connector) await this.attempt(connector, 'startSearch');
    else void this.applyToAllConnectors('startSearch');
  }

  suspend(): Promise<void> {
    // There is no early return as in `goLightweight`, because a lightweight service must still be
    // able to suspend. The reverse is ruled out there: a suspended service ignores a request to go
    // lightweight.
    this.blockSearch = true;
    return this.transition('suspending', 'suspended', async () => {
      // The search has to stop before the list is emptied, or the next advertisement could bring a
      // device straight back.
      await this.applyToAllConnectors('stopSearch');
      this.deviceDiscoveryModel.removeDevices('all');
      this.simulatedDeviceManager.suspend();
      await this.applyToAllConnectors('suspend');
    });
  }

  async goLightweight(): Promise<void> {
    if (this.blockSearch) return;
    this.blockSearch = true;
    await this.transition('going lightweight', 'gone lightweight', async () => {
      await this.applyToAllConnectors('stopSearch');
      // Devices in use stay in the model, and with that in `discoveredDevices`, so commands still
      // reach them.
      this.deviceDiscoveryModel.removeDevices('disconnected-like');
      await this.applyToAllConnectors('removeDisconnectedLikeDevices');
    });
  }

  async resume(): Promise<void> {
    if (!this.blockSearch) return;
    this.blockSearch = false;
    await this.transition('resuming', 'resumed', async () => {
      this.simulatedDeviceManager.resume();
      await this.applyToAllConnectors('resume');
      // `startSearch` checks the flag again. If a suspension was requested while this work was
      // waiting or running, the flag is set once more and no search begins.
      await this.startSearch();
    });
  }

  private transition(starting: string, done: string, work: () => Promise<void>): Promise<void> {
    return this.transitions.run(async () => {
      console.debug(starting);
      await work();
      console.debug(done);
    });
  }

  private async applyToAllConnectors(operation: ConnectorOperation): Promise<void> {
    // The connectors work at the same time. Because `attempt` catches their failures,
    // `Promise.all` waits for the slowest one and does not end early at the first error.
    await Promise.all(this.connectors.map((connector) => this.attempt(connector, operation)));
  }

  /** One radio that fails must not keep the others from working. */
  private async attempt(connector: IConnector, operation: ConnectorOperation): Promise<void> {
    try {
      await connector[operation]();
    } catch (failure) {
      this.logger.log(`Error running ${operation} on ${connector.name}`, failure);
    }
  }

  // Commands

  findDeviceByNativeID(id: string): CompositeDevice | undefined {
    // This also finds devices that the model does not list, such as a lost one or one whose name
    // is still being looked up.
    return this.discoveredDevices.find((device) => device.id === id);
  }

  connectDevice(id: string): void {
    this.command('connectDevice', id, (device) => device.connect());
  }

  disconnectDevice(id: string): void {
    this.deviceDiscoveryModel.getDevice(id)?.release();
    this.command('disconnectDevice', id, (device) => device.disconnect());
  }

  requestCalibration(id: string): void {
    this.command('requestCalibration', id, (device) => device.requestCalibration());
  }

  cancelCalibration(id: string): void {
    this.command('cancelCalibration', id, (device) => device.cancelCalibration());
  }

  setDeviceTrainerMode(id: string, command: TrainerModeCommand): void {
    // Here and in the two setters below, an unknown id is passed over silently, while `command`
    // logs a warning.
    this.findDeviceByNativeID(id)?.setTrainerMode(command);
  }

  setTiltPercentage(id: string, percentage: number): void {
    const device = this.findDeviceByNativeID(id);
    if (device?.supportsTilt) device.setTargetTilt(percentage);
  }

  setWheelCircumference(id: string, millimetres: number): void {
    this.findDeviceByNativeID(id)?.setWheelCircumference(millimetres);
  }

  /**
   * Returns without waiting for the device. A rejected command ends up in the log, so callers
   * learn of its outcome only through the state of the device.
   */
  private command(name: string, id: string, run: (device: CompositeDevice) => Promise<void>): void {
    console.debug(name, id);
    const device = this.findDeviceByNativeID(id);
    if (!device) logWarning(`${name} - no device matches the given nativeId`, id);
    else run(device).catch((failure: unknown) => this.logger.log(`${name} threw an error`, id, device.name, failure));
  }

  // Discovery

  private listenToConnectors(): void {
    const { ant, ble } = this;
    ant.setDiscoveredANTDeviceListener((device) => this.onDiscoveredANTDevice(device));
    ble.addReceivedAdvertisingDataForDeviceListener((device) => this.onReceivedAdvertisingDataForDevice(device));
    this.wftnp.setListener((device) => this.onDiscoveredWFTNPBleDevice(device));
    this.simulatedDeviceManager.setListener((device) => this.onDiscoveredSimulatedBleDevice(device));
    // A removal takes the device out of the model altogether, unlike a loss, which keeps the
    // composite for its return.
    ant.onRemovedDevice = (device) => this.onRemoved(device);
    ble.onRemovedDevice = (device) => this.onRemoved(device);
  }

  private followAvailability(): void {
    const { ant, ble, wftnp, simulatedDeviceManager: simulated } = this;
    // Bluetooth counts as available as soon as one of the three sources of BLE devices is. The
    // object is new on each run, so the model may be told the same two values again.
    reaction(
      () => ({ hasAnt: ant.isAvailable, hasBluetooth: [ble, simulated, wftnp].some((each) => each?.isAvailable) }),
      ({ hasAnt, hasBluetooth }) => this.deviceDiscoveryModel.networkAvailabilityChanged(hasAnt, hasBluetooth),
      { fireImmediately: true },
    );
    for (const radio of [ant, ble]) {
      // Without `fireImmediately` this reacts to changes only: a radio that is already available
      // at construction waits for an explicit `startSearch`.
      reaction(
        () => radio.isAvailable,
        (isAvailable) => isAvailable && void this.startSearch(radio),
      );
    }
  }

  /**
   * The result tells the connector whether a composite device now exists for this side; false
   * means that none could be made from what is known so far.
   */
  private onReceivedAdvertisingDataForDevice(side: BLEDevice): boolean {
    const known = this.findDeviceByNativeID(side.deviceIdentifier);
    if (known && !this.fromBLEFactory.hasOutgrown(known)) return true;
    // A device that has outgrown its composite is rebuilt. The old one must leave first, since
    // both have the same id and a lookup would go on finding the old one.
    if (known) this.deviceDiscoveryModel.removeDevice(known.id);
    const composite = this.fromBLEFactory.createFromBLEDevice(side);
    if (!composite) return false;
    console.debug('Created CompositeDevice for BLEDevice', composite.name, side.deviceIdentifier);
    this.adopt(composite, () => composite.isLost).registerDisposer(() => composite.unsetBLE());
    return true;
  }

  private onDiscoveredANTDevice(side: ANTDevice): void {
    // Ids are strings, so device number 1234 is looked up as '1234'.
    if (this.findDeviceByNativeID(String(side.deviceNumber))) return;
    const composite = this.fromANTFactory.createFromANTDevice(side);
    if (composite) this.adopt(composite, () => composite.isLost).registerDisposer(() => composite.unsetANT());
  }

  private onDiscoveredSimulatedBleDevice(side: BLEDevice): void {
    if (this.findDeviceByNativeID(side.deviceIdentifier)) return;
    const composite = this.simulatedDeviceManager.createFromBLEDevice(side);
    // For a simulated device, not being discovered counts as being lost.
    if (composite) this.adopt(composite, () => !composite.isDiscovered);
  }

  /** A trainer on the network does not advertise, so its silence does not mean that it is out of reach. */
  private onDiscoveredWFTNPBleDevice(side: BLEDevice): void {
    if (this.findDeviceByNativeID(side.deviceIdentifier)) return;
    const composite = this.wftnp.createFromBLEDevice(side);
    if (composite) this.adopt(composite, null);
    else this.logger.log('Failed to create CompositeDevice from WFTNP BLEDevice', side.deviceIdentifier);
  }

  /**
   * Ties the composite's place in the list to the life of its `Device`. With `isLost` as null,
   * loss is not followed at all.
   */
  private adopt(composite: CompositeDevice, isLost: (() => boolean) | null): Device {
    const device = new Device(composite);
    this.discoveredDevices.push(composite);
    device.registerDisposer(() => this.discoveredDevices.remove(composite));
    if (isLost)
      device.registerDisposer(reaction(isLost, (lost) => (lost ? this.onLost(device) : this.onFound(device))));
    // The reaction above runs only when `isLost` changes, so the first entry into the model has to
    // be requested here. It is not awaited, as the name lookup may take a while.
    void this.deviceDiscoveryModel.deviceDiscovered(device);
    return device;
  }

  /**
   * The composite stays in `discoveredDevices`, so a device that is heard again returns through
   * `onFound` with the same objects.
   */
  private onLost(device: Device): void {
    // The link may have dropped in the same step, and the device has not necessarily heard of that yet.
    device.stateChanged(toDeviceState(device.compositeDevice.state));
    this.deviceDiscoveryModel.deviceLost(device.id);
  }

  private onFound(device: Device): void {
    // Only an interrupted device takes its state anew from the composite; in any other state the
    // `Device` keeps what it has.
    if (device.state === DeviceState.Interrupted) device.stateChanged(toDeviceState(device.compositeDevice.state));
    void this.deviceDiscoveryModel.deviceDiscovered(device);
  }

  private onRemoved(side: ANTDevice | BLEDevice): void {
    // Matches the side object itself and not an id, so one handler serves both radios. A side that
    // never became a composite is ignored.
    const composite = this.discoveredDevices.find(({ ant, ble }) => ant === side || ble === side);
    if (composite) this.deviceDiscoveryModel.removeDevice(composite.id);
  }

  private describeCounts(): string {
    const all = this.discoveredDevices;
    const ant = all.filter((device) => device.ant).length;
    const bluetooth = all.filter((device) => device.ble).length;
    const listed = this.deviceDiscoveryModel.discoveredDevices.length;
    return `discoveredDevices: ${all.length}, ANT+: ${ant}, Bluetooth: ${bluetooth}, discovery-model: ${listed}`;
  }
}
