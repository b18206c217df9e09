import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { ActionTracker } from '@app/core/tracking/ActionTracker';
import { tStr } from '@app/core/translation/tStr';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import type { Device } from '@app/devices/model/Device';
import { DeviceNameService } from '@app/devices/naming/DeviceNameService';
import type { IConnector, RadioObstacle, RememberedDevice } from '@app/devices/transports/connectors';
import { DevicePairingService } from '@app/domain/devices/DevicePairingService';
import { MemberService } from '@app/domain/member/MemberService';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { compareStructural, makeObservable, observable, observableRef, reaction, runInAction, when } from 'mobx';

export type Radio = 'ant' | 'bluetooth';

/** A chosen sensor gets this many milliseconds to tell what it is. */
export const RECOGNITION_LIMIT = 15_000;

/**
 * A web page cannot scan for devices, so the rider adds each Bluetooth sensor and each ANT+ stick through the browser's
 * chooser. Observable.
 */
export class DeviceSearch {
  static readonly singleton = true;

  /** The radio whose chooser is open, or whose chosen sensor is being recognised. */
  busyRadio: Radio | null = null;
  private pairedBefore: readonly RememberedDevice[] = [];
  private readonly lookups = new LatestOnly();

  constructor(
    private readonly devices = inject(Devices),
    private readonly connector = inject(DeviceConnector),
    private readonly pairings = inject(DevicePairingService),
    private readonly names = inject(DeviceNameService),
    private readonly members = inject(MemberService),
    private readonly tracker = inject(ActionTracker),
    private readonly modal = inject(ModalService),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceSearch'),
  ) {
    makeObservable<this, 'pairedBefore'>(this, { busyRadio: observable, pairedBefore: observableRef });
    reaction(
      () => [members.member?.id, this.remembered.map(({ id }) => id)],
      () => void this.lookUpPairings(),
      { equals: compareStructural, fireImmediately: true },
    );
  }

  /** The member's paired devices that cannot connect until they are chosen again, under the member's names for them. */
  get devicesToChooseAgain(): readonly RememberedDevice[] {
    return this.pairedBefore.filter(({ id }) => !this.devices.model.isDeviceDiscoveredAndConnected(id));
  }

  /** Those that have dropped out. */
  get devicesMissed(): readonly RememberedDevice[] {
    return this.devicesToChooseAgain.filter(({ id }) => this.devices.model.getDevice(id)?.isMissed);
  }

  /** Those that have dropped out and are being connected again without the rider. */
  get devicesReturning(): readonly RememberedDevice[] {
    const toChoose = this.devicesToChooseAgain;
    return [...this.devices.model.discoveredAndLostDevices.values()].filter(
      ({ id, isMissed }) => isMissed && !toChoose.some((device) => device.id === id),
    );
  }

  get trainerRefusingControl(): Device | null {
    const { lastActiveTrainer: trainer } = this.devices.model;
    return trainer?.refusesControl ? trainer : null;
  }

  get isDongleMissed(): boolean {
    return this.connectorOf('ant')?.isHardwareMissed ?? false;
  }

  get hasConnectedDevices(): boolean {
    return this.devices.model.numberOfConnectedDevices > 0;
  }

  obstacleOf(radio: Radio): RadioObstacle | null {
    const connector = this.connectorOf(radio);
    return connector ? (connector.obstacle ?? null) : 'unsupported-browser';
  }

  /** One ANT+ stick finds every sensor by itself, but none without the network key. */
  canSearch(radio: Radio): boolean {
    const connector = this.connectorOf(radio);
    if (!connector?.chooseDevice || connector.obstacle === 'unsupported-browser') return false;
    return radio === 'bluetooth' || (!connector.isAvailable && connector.obstacle !== 'no-network-key');
  }

  /** The browser opens its chooser only during a press. The chosen sensor is paired without a further one. */
  async search(radio: Radio): Promise<void> {
    if (this.busyRadio) return;
    runInAction(() => (this.busyRadio = radio));
    try {
      // A ride stops the search after a while, and a radio that is not searching reports nothing.
      const [id] = await Promise.all([this.connectorOf(radio)?.chooseDevice?.(), this.devices.service.resume()]);
      if (id) await this.pairChosen(id);
    } catch (failure) {
      this.logger.log(`The ${radio} search failed:`, failure);
      showNotice(this.modal, { ...describeFailure(radio), primaryLabel: tStr('OK') });
    } finally {
      runInAction(() => (this.busyRadio = null));
    }
  }

  pair(device: Device): void {
    this.tracker.track('PairDeviceClicked');
    this.connector.userWantsDeviceConnected(device, () => {
      if (this.remembered.some(({ id }) => id === device.id)) this.offerToChooseAgain();
      else showNotice(this.modal, { ...describePairingFailure(device), primaryLabel: tStr('OK') });
    });
  }

  checkAgain(radio: Radio): void {
    const check = this.connectorOf(radio)?.checkAgain?.();
    check?.catch((failure: unknown) => this.logger.log(`The ${radio} check failed:`, failure));
  }

  async forget(id: string): Promise<void> {
    // One that has dropped out is still being connected again, and would be missed in every ride.
    const device = this.devices.model.getDevice(id);
    if (device) await this.connector.userWantsDeviceDisconnected(device);
    else await this.pairings.setShouldAutoconnect(this.members.loggedInMember.id, id, false);
    await this.lookUpPairings();
  }

  private get remembered(): readonly RememberedDevice[] {
    return this.connectorOf('bluetooth')?.devicesToChooseAgain ?? [];
  }

  private connectorOf(radio: Radio): IConnector | null {
    return radio === 'ant' ? this.devices.service.ant : this.devices.service.ble;
  }

  private offerToChooseAgain(): void {
    this.modal.basic({
      title: tStr('Could Not Pair the Device'),
      message: tStr('Your browser needs you to choose this device again. Its name and settings are kept.'),
      primaryLabel: tStr('Choose Again'),
      onPrimary: () => {
        this.modal.close();
        void this.search('bluetooth');
      },
    });
  }

  private async pairChosen(id: string): Promise<void> {
    const { model } = this.devices;
    await when(() => model.isDeviceDiscovered(id), { timeout: RECOGNITION_LIMIT });
    const device = model.getDevice(id);
    if (device) this.pair(device);
  }

  private async lookUpPairings(): Promise<void> {
    const isWanted = this.lookups.begin();
    const memberId = this.members.member?.id;
    const paired: RememberedDevice[] = [];
    try {
      for (const { id, name } of this.remembered) {
        const isPaired = memberId !== undefined && (await this.pairings.getDeviceSetting(memberId, id)).autoconnect;
        if (isPaired) paired.push({ id, name: (await this.names.find(id))?.name ?? name });
      }
    } catch (failure) {
      this.logger.log('The earlier pairings could not be read:', failure);
    }
    if (isWanted()) runInAction(() => (this.pairedBefore = paired));
  }
}

function describeFailure(radio: Radio) {
  if (radio === 'ant') {
    return {
      title: tStr('Could Not Use the ANT+ Dongle'),
      message: tStr('Close other training apps, plug the dongle in again and retry.'),
    };
  }
  return {
    title: tStr('Could Not Add the Device'),
    message: tStr(
      'Check that Bluetooth is on, and that the device is an awake trainer or sensor that no other app is using.',
    ),
  };
}

function describePairingFailure({ isAnt }: Device) {
  return {
    title: tStr('Could Not Pair the Device'),
    message: isAnt
      ? tStr(
          'An ANT+ dongle has room for seven devices at most. Forget one that you are not using, or plug the dongle in again.',
        )
      : tStr('Check that the device is awake and in range, and that no other app is using it.'),
  };
}
