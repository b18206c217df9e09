import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { DevicePairingService } from '@app/domain/devices/DevicePairingService';
import { MemberService } from '@app/domain/member/MemberService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { TimerHandle } from '@platform/timers/Timers';
import { reaction, when } from 'mobx';
import { DeviceService } from '../DeviceService';
import type { Device } from '../model/Device';
import { DeviceState } from '../model/deviceStates';
import { DeviceDiscoveryModel, type IDeviceDiscoveryAction } from './DeviceDiscoveryModel';

/** A device that is connected to another application refuses at once. The last delay is repeated. */
const RETRY_DELAYS = [1000, 2000, 4000, 8000];

/** Connects and forgets devices for the rider. A device that the rider connected once connects by itself from then on. */
export class DeviceConnector implements IDeviceDiscoveryAction {
  static readonly singleton = true;

  /** For each device that the rider asked for, the function that stops waiting for its connection. */
  private readonly requests = new Map<string, () => void>();

  constructor(
    private readonly model = inject(DeviceDiscoveryModel),
    private readonly messageBus = inject(MessageBus),
    private readonly deviceService = inject(DeviceService),
    private readonly pairings = inject(DevicePairingService),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly timers = inject(TimerFactoryType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceConnector'),
  ) {}

  canExecute(): boolean {
    return true;
  }

  execute(device: Device): void {
    let attempts = 0;
    let retry: TimerHandle | undefined;
    const attempt = (memberId: number) => {
      const delay = RETRY_DELAYS[Math.min(attempts++, RETRY_DELAYS.length) - 1];
      const reconnect = () => this.inBackground(this.reconnect(memberId, device), device);
      if (delay) retry = this.timers.setTimeout('reconnect', delay, reconnect);
      else reconnect();
    };
    device.registerDisposer(() => retry?.dispose());
    device.registerDisposer(
      reaction(
        () => device.isConnected || !this.model.isDeviceDiscovered(device.id),
        () => (attempts = 0),
      ),
    );
    device.registerDisposer(
      reaction(
        () => (this.model.isDeviceDiscoveredAndDisconnected(device.id) ? this.members.member?.id : undefined),
        (memberId) => {
          retry?.dispose();
          if (memberId !== undefined) attempt(memberId);
        },
        { fireImmediately: true },
      ),
    );
    device.registerDisposer(
      reaction(
        () => this.members.member?.id,
        (memberId) => memberId !== undefined && this.inBackground(this.releaseUnlessPaired(memberId, device), device),
      ),
    );
  }

  /** `onFailed` is called if this attempt ends without a connection, unless the rider has cancelled it. */
  userWantsDeviceConnected(device: Device, onFailed?: () => void): void {
    this.requests.get(device.id)?.();
    const stopWatching = reaction(
      () => device.state,
      (state, before) => {
        if (before !== DeviceState.Connecting) return;
        stopWatching();
        if (state === DeviceState.Disconnected) onFailed?.();
      },
    );
    this.logger.logWithoutIndexing(`Device connector userWantsDeviceConnected, connecting device ${device.id}`);
    this.deviceService.connectDevice(device.id);
    const stopWaiting = when(
      () => device.isConnected || !this.model.isDeviceDiscovered(device.id),
      () => device.isConnected && this.inBackground(this.recordPairing(device), device),
    );
    this.requests.set(device.id, () => {
      stopWatching();
      stopWaiting();
    });
  }

  /** The pairing is cleared first, because the device would reconnect as soon as it is disconnected. */
  async userWantsDeviceDisconnected(device: Device): Promise<void> {
    this.requests.get(device.id)?.();
    const { member } = this.members;
    if (member) await this.pairings.setShouldAutoconnect(member.id, device.id, false);
    this.deviceService.disconnectDevice(device.id);
  }

  private async reconnect(memberId: number, { id, name }: Device): Promise<void> {
    const { autoconnect } = await this.pairings.getDeviceSetting(memberId, id);
    if (!autoconnect || !this.model.isDeviceDiscoveredAndDisconnected(id)) return;
    this.logger.logWithoutIndexing(
      `Device is discovered and disconnected and set to autopair, attempting reconnection ${id} ${name}`,
    );
    this.deviceService.connectDevice(id);
  }

  /** A strap that the rider before still wears would otherwise send that rider's heart rate into this one's ride. */
  private async releaseUnlessPaired(memberId: number, device: Device): Promise<void> {
    const wasHeld = device.stateShowsUserIntentToConnect;
    const { autoconnect } = await this.pairings.getDeviceSetting(memberId, device.id);
    if (autoconnect) return;
    // The pairing may have to wait for the first synchronisation, and what this rider connects meanwhile stays.
    if (wasHeld) this.deviceService.disconnectDevice(device.id);
    else if (device.isMissed) device.release();
  }

  private async recordPairing(device: Device): Promise<void> {
    const { member } = this.members;
    if (member) await this.pairings.setShouldAutoconnect(member.id, device.id, true);
    if (!this.settings.value(MemberSettingKey.HasPairedDevices)) {
      await this.settings.addOrUpdate(MemberSettingKey.HasPairedDevices, true);
    }
    await this.messageBus.publish(trackedAction('DeviceConnected', device.name));
  }

  private inBackground(work: Promise<void>, device: Device): void {
    work.catch((failure: unknown) => this.logger.log(`The pairing of device ${device.id} failed:`, failure));
  }
}
