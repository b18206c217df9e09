import { inject } from '@app/core/container/inject';
import { SensorType } from '@app/core/enumerations';
import { logWarningOnce } from '@app/core/logging/failures';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observable, runInAction } from 'mobx';
import { lowLevelDisconnectStates } from '../../model/deviceStates';
import { newSensorTypeIsHigherPriority } from '../../model/sensors';
import type { ANTDevice } from '../../model/sides';
import { AbstractANTConnector, type RadioObstacle } from '../../transports/connectors';
import { PAGE_LENGTH } from '../fec/fecMessage';
import { ANTDeviceSearch } from './ANTDeviceSearch';
import {
  type ChannelConfig,
  type DataMessage,
  type IncomingMessage,
  unpackANTDataMessage,
  unpackChannelEvent,
} from './antMessages';
import { antDeviceTypeIdToSensorType } from './antPlusProfiles';
import { ANTEventID, ANTMessageID } from './antProtocol';
import { type iOSANTDevice, iOSANTDeviceFactory } from './iOSANTDevice';
import { WFConnectorModuleWrapper } from './WFConnectorModuleWrapper';

const isConnectedLike = (device: iOSANTDevice) => !lowLevelDisconnectStates.includes(device.connectionState);

/**
 * The connector for hardware that passes raw ANT messages, which in a browser is a USB stick. It keeps one device for each
 * device number that it hears, and hands that device its messages.
 */
export class iOSANTConnector extends AbstractANTConnector {
  static readonly singleton = true;

  isHardwareMissed = false;

  /** By device number, in the order of discovery. */
  private readonly devices = new Map<number, iOSANTDevice>();
  /** Devices that are giving way to a better kind of sensor with their number. */
  private readonly yielding = new Set<iOSANTDevice>();
  private isStartedOnce = false;
  private isRunning = false;
  private discoveredANTDeviceListener: (device: ANTDevice) => void = () => {};

  constructor(
    private readonly wfConnector = inject(WFConnectorModuleWrapper),
    private readonly deviceFactory = inject(iOSANTDeviceFactory),
    private readonly search = inject(ANTDeviceSearch),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ANT'),
  ) {
    super();
    makeObservable(this, { isHardwareMissed: observable });
  }

  get isAvailable(): boolean {
    return this.wfConnector.isHardwareAvailable;
  }

  get obstacle(): RadioObstacle | null {
    return this.wfConnector.obstacle;
  }

  setDiscoveredANTDeviceListener(listener: (device: ANTDevice) => void): void {
    this.discoveredANTDeviceListener = listener;
  }

  /** A device on this path always notices that it is lost. */
  setDoLostDeviceDetection(): void {}

  // The hardware

  async start(): Promise<void> {
    if (this.isStartedOnce) return this.logger.log('Start called multiple times');
    this.logger.log('Starting');
    this.isStartedOnce = this.isRunning = true;
    this.wfConnector.addHardwareConnectorStateChangeEventListener(({ isHardwareAvailable }) =>
      isHardwareAvailable ? this.onHardwareConnected() : this.onHardwareDisconnected(),
    );
    this.wfConnector.addANTMessageReceivedEventListener((message) => this.onMessage(message));
    await this.wfConnector.setup();
    this.logger.log('Started');
  }

  /** The rider chooses a stick, which then finds the sensors by itself. That may happen before the radios are started. */
  async chooseDevice(): Promise<null> {
    await Promise.all([this.wfConnector.choose(), this.isStartedOnce ? null : this.start()]);
    return null;
  }

  checkAgain(): Promise<void> {
    return this.isStartedOnce ? this.wfConnector.checkAgain() : this.start();
  }

  async resume(): Promise<void> {
    // This comes before the check, so that a stick that is plugged in later is listened to.
    this.isRunning = this.isStartedOnce;
    this.requireHardware('resume');
    this.logger.log('Resuming ANT+');
    await this.startSearch();
    this.logger.log('Resumed ANT+');
  }

  async suspend(): Promise<void> {
    this.logger.log('(suspend) Suspending ANT+');
    this.isRunning = false;
    await this.stopSearch();
    this.logger.log('(suspend) Removing devices');
    await this.remove([...this.devices.values()]);
    runInAction(() => (this.isHardwareMissed = false));
    this.logger.log('(suspend) Removed devices');
    this.logger.log('(suspend) Suspended ANT+');
  }

  /** Unlike a suspension, this keeps the devices. */
  async shutdown(): Promise<void> {
    if (!this.isStartedOnce) return;
    this.logger.log('Shutting down');
    this.isRunning = false;
    await this.stopSearch();
    this.logger.log('Finished shutting down');
  }

  async startSearch(): Promise<void> {
    this.requireHardware('startSearch');
    await this.search.start();
  }

  async stopSearch(): Promise<void> {
    if (this.isStartedOnce) this.inBackground('Stopping the search', this.search.stop());
  }

  private requireHardware(operation: string): void {
    if (!this.isAvailable) throw new Error(`Can't ${operation} because hardware is not available`);
    if (!this.isStartedOnce) throw new Error(`Can't ${operation} because not started`);
  }

  private onHardwareDisconnected(): void {
    const devices = [...this.devices.values()];
    this.isHardwareMissed ||= devices.some(isConnectedLike);
    this.logger.log('(hardware disconnected) Removing devices');
    void this.remove(devices);
    this.logger.log('(hardware disconnected) Removed devices');
  }

  /**
   * Late in a ride no search is running, so without this the sensors would not come back after the stick was unplugged
   * for a moment.
   */
  private onHardwareConnected(): void {
    if (this.isHardwareMissed && this.isRunning) this.inBackground('Searching again', this.search.start());
    this.isHardwareMissed = false;
  }

  // The devices

  async removeDisconnectedLikeDevices(): Promise<void> {
    const label = '(removeDisconnectedLikeDevices)';
    this.logger.log(`${label} Removing ANT+ devices, currently`, this.devices.size, 'devices');
    const unused = [...this.devices.values()].filter((device) => !isConnectedLike(device));
    await this.remove(unused);
    this.logger.log(`${label} Removed ANT+ devices. Removed:`, unused.length, ', Remaining:', this.devices.size);
  }

  /** Forgets the devices at once, and resolves when their channels are back in the pool. Never rejects. */
  private async remove(devices: readonly iOSANTDevice[]): Promise<void> {
    runInAction(() => {
      for (const device of devices) {
        this.devices.delete(device.deviceNumber);
        this.onRemovedDevice?.(device);
      }
    });
    await Promise.all(devices.map((device) => device.dispose()));
  }

  private onMessage(message: IncomingMessage): void {
    if (!this.isRunning) return;
    const event = unpackChannelEvent(message);
    if (event?.messageId === ANTMessageID.EVENT_0x01 && event.code === ANTEventID.EVENT_RX_FAIL_GO_TO_SEARCH_0x08) {
      this.logger.log('ANT channel entered search mode', event.channel);
    }
    const data = unpackANTDataMessage(message);
    if (data && data.payload.length >= PAGE_LENGTH) this.onData(data);
  }

  private onData(message: DataMessage): void {
    const { deviceNumber, deviceTypeId, transmissionTypeId } = message;
    const sensorType = antDeviceTypeIdToSensorType(deviceTypeId);
    if (sensorType === SensorType.None || deviceTypeId === undefined || transmissionTypeId === undefined) return;
    if (deviceNumber === undefined) return logWarningOnce('Received data message with no device number field', message);

    const sender = { deviceNumber, deviceTypeId, transmissionTypeId };
    const device = this.devices.get(deviceNumber);
    if (!device) this.discover(sender, message);
    else if (!newSensorTypeIsHigherPriority(device.sensorType, sensorType)) device.onANTMessageReceived(message);
    else if (!this.yielding.has(device)) this.inBackground('Replacing a device', this.replace(device, message));
  }

  private discover(sender: ChannelConfig, message: DataMessage): void {
    this.logger.log('Discovering device', sender);
    const device = this.deviceFactory.create(sender);
    device.onANTMessageReceived(message);
    this.devices.set(sender.deviceNumber, device);
    this.discoveredANTDeviceListener(device);
    this.logger.log('Discovered device', sender);
  }

  /** A trainer also broadcasts as a power meter or a speed sensor under its number, and may be heard as that first. */
  private async replace(device: iOSANTDevice, message: DataMessage): Promise<void> {
    this.logger.log('Removing lower priority variant of', device.deviceNumber);
    this.yielding.add(device);
    await device.disconnect().finally(() => this.yielding.delete(device));
    if (this.devices.get(device.deviceNumber) !== device) return;
    void this.remove([device]);
    this.onData(message);
  }

  private inBackground(label: string, work: Promise<void>): void {
    work.catch((failure: unknown) => this.logger.log(`${label} failed:`, failure));
  }
}
