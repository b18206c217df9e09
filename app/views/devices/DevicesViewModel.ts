/*
 * Derives what the screens show from the devices model and the member, and turns presses into
 * calls to the services. It holds no state of its own, so its getters change when the observables
 * beneath them do. Pairing goes through `DeviceSearch`, which explains a failure in a dialog,
 * while cancelling goes straight to the connector with `DeviceFailures` watching.
 */
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import type { Device } from '@app/devices/model/Device';
import { deviceListSort } from '@app/devices/model/sensors';
import { MemberService } from '@app/domain/member/MemberService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { computed, makeObservable } from 'mobx';
import { DeviceFailures } from './DeviceFailures';
import { DeviceSearch } from './DeviceSearch';
import { DeviceSettingsView } from './settings/DeviceSettingsView';

/** What the devices screen and the quick actions of a ride know of the devices in range. Observable. */
export class DevicesViewModel {
  constructor(
    private readonly model = inject(Devices).model,
    private readonly connector = inject(DeviceConnector),
    private readonly panels = inject(SidePanelService),
    private readonly search = inject(DeviceSearch),
    private readonly members = inject(MemberService),
    private readonly navigation = inject(NavigationService),
    private readonly failures = inject(DeviceFailures),
  ) {
    // Only the list is cached, because it filters and sorts and has several readers. The other
    // getters are cheap and are tracked through what they read.
    makeObservable(this, { sortedDisplayedDevices: computed });
  }

  get sortedDisplayedDevices(): readonly Device[] {
    const toChooseAgain = this.search.devicesToChooseAgain.map(({ id }) => id);
    // `filter` returns a new array, so the in-place `sort` leaves the model's own order alone.
    return this.model.discoveredDevices.filter(({ id }) => !toChooseAgain.includes(id)).sort(deviceListSort);
  }

  get isBluetoothConnected(): boolean {
    return this.model.bluetoothAvailable;
  }

  get isAntConnected(): boolean {
    return this.model.antAvailable;
  }

  get isMetric(): boolean {
    return this.members.member?.isMetric ?? false;
  }

  get isPowerDeviceConnected(): boolean {
    return this.model.hasPowerDeviceConnected;
  }

  get isSpeedwattActive(): boolean {
    // A connected power device rules this out, so the bar is never active and disabled at once.
    return !!this.members.member?.trainerId && this.model.hasSpeedDeviceConnected && !this.isPowerDeviceConnected;
  }

  get trainer(): Device | undefined {
    const { lastActiveTrainer: trainer } = this.model;
    // The last active trainer may have lost its connection since, and then counts as none.
    return trainer?.isConnected ? trainer : undefined;
  }

  get powerMeter(): Device | undefined {
    // Trainers are excluded even when they report power, as `trainer` covers them.
    return this.firstConnected((device) => device.supportsPower && !device.isTrainer);
  }

  get heartRateDevice(): Device | undefined {
    return this.firstConnected((device) => device.supportsHeartRate);
  }

  onPressed(device: Device): void {
    // Once the state shows that the rider wants the device, a further press opens its settings
    // instead of pairing again.
    if (device.stateShowsUserIntentToConnect) {
      return this.panels.openPrimary(DeviceSettingsView, { deviceId: device.id });
    }
    this.search.pair(device);
  }

  cancelPairing(device: Device): void {
    // `watch` logs a rejection and shows a banner, so the promise can be dropped here.
    void this.failures.watch(this.connector.userWantsDeviceDisconnected(device));
  }

  goBack(): void {
    const { navigation } = this;
    // On the first route the index is 0, so the lookup at -1 gives undefined and the rider goes to
    // the career screen.
    if (navigation.routes[navigation.index - 1] === ROUTES.WORKOUT_PLAYER) navigation.goBack();
    else navigation.navigateToRootRoute(ROUTES.CAREER);
  }

  private firstConnected(matches: (device: Device) => boolean): Device | undefined {
    // Searches in display order, so the first match on screen wins when several devices qualify.
    return this.sortedDisplayedDevices.find((device) => device.isConnected && matches(device));
  }
}
