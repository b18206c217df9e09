/*
 * Keeps the ANT+ devices that Android's plug-in search reports and decides when that search has to
 * be repeated. Search events arrive through listeners set up in the constructor: a find creates or
 * extends a device, and a signal strength is passed on by way of the result's device number.
 * Events of the devices themselves go through `PluginEventRouter`, which looks devices up in the
 * same map, so removing a device from the map also cuts it off from them. A reaction on
 * availability, signal strength support and lost device detection turns the periodic restart on
 * and off.
 */
import type { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import type { TimerHandle } from '@platform/timers/Timers';
import { action, makeObservable, observable, reaction, runInAction } from 'mobx';
import { lowLevelDisconnectStates } from '../../model/deviceStates';
import type { ANTDevice } from '../../model/sides';
import { AbstractANTConnector } from '../../transports/connectors';
import { NativeAndroidANTDeviceFactory, type NativeANTDevice } from './NativeANTDevice';
import { PluginEventRouter } from './PluginEventRouter';
import {
  type AntPluginModules,
  AntPluginModulesType,
  type IAntAvailabilityChecker,
  IAntAvailabilityCheckerType,
  type SearchEvents,
  type SearchResult,
} from './pluginModules';

/** A host that has the plug-in services calls this before the devices are loaded. They then take the place of a USB stick. */
export function bindAntPlugin(container: Container, modules: AntPluginModules, checker: IAntAvailabilityChecker): void {
  container.bind(AntPluginModulesType).toConstant(modules);
  container.bind(IAntAvailabilityCheckerType).toConstant(checker);
  // Factory and connector are singletons, so everyone who asks the container for the connector
  // shares one map of devices.
  container.bind(NativeAndroidANTDeviceFactory).toSelf().asSingleton();
  container.bind(AbstractANTConnector).to(AndroidANTConnector).asSingleton();
}

/** Milliseconds. */
const SEARCH_RESTART_PERIOD = 4000;

/** The connector for Android's ANT+ plug-in services. It keeps one device for each number that their search reports. */
export class AndroidANTConnector extends AbstractANTConnector {
  private readonly devices = new Map<number, NativeANTDevice>();
  /** The device number of each result of the search. */
  private readonly multiDeviceSearchResultIds = new Map<number, number>();
  private isStarted = false;
  /**
   * Changes only after the plug-in has confirmed a start or stop. If the call fails, the flag
   * keeps its old value and the same request can be made again.
   */
  private isSearching = false;
  private supportsRssi = false;
  private doLostDeviceDetection = false;
  private disconnectedDevicesInRangeInterval: TimerHandle | null = null;
  /**
   * Does nothing until a listener is set. A device found before then is kept in the map but is not
   * announced later.
   */
  private discoveredDeviceListener: (device: ANTDevice) => void = () => {};

  constructor(
    private readonly checker = inject(IAntAvailabilityCheckerType),
    private readonly deviceFactory = inject(NativeAndroidANTDeviceFactory),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'AndroidANTConnector'),
    private readonly modules = inject(AntPluginModulesType),
    private readonly timers = inject(TimerFactoryType),
  ) {
    super();
    makeObservable<this, 'isStarted' | 'supportsRssi' | 'doLostDeviceDetection'>(this, {
      isStarted: observable,
      supportsRssi: observable,
      doLostDeviceDetection: observable,
      start: action,
      setDoLostDeviceDetection: action,
    });
    // Until this event arrives, `supportsRssi` is false and the search counts as one without
    // signal strength.
    this.listenToSearch('SEARCH_STARTED', (supportsRssi) => (this.supportsRssi = supportsRssi));
    this.listenToSearch('RSSI_UPDATE', (event) => this.onRssiDataEvent(event));
    this.listenToSearch('DEVICE_FOUND', (result) => this.onFound(result));
    // A handle is the device number as text. One that matches no device in the map yields
    // undefined.
    new PluginEventRouter(modules, (handle) => this.devices.get(parseInt(handle, 10)), logger).listen();
    // The effect runs only when the combined condition flips, not at creation and not on each
    // change of a part. An unrelated change therefore does not reset the interval.
    reaction(
      () => this.isAvailable && !this.supportsRssi && this.doLostDeviceDetection,
      (isNeeded) => this.repeatSearch(isNeeded),
    );
  }

  get isAvailable(): boolean {
    return this.isStarted && this.checker.isAvailable;
  }

  setDiscoveredANTDeviceListener(listener: (device: ANTDevice) => void): void {
    this.discoveredDeviceListener = listener;
  }

  setDoLostDeviceDetection(isOn: boolean): void {
    this.doLostDeviceDetection = isOn;
  }

  async start(): Promise<void> {
    if (this.isStarted) return this.logger.log('AndroidANTPlus.start called multiple times');
    // Set before the first await, so a second call during `init` already returns early. An action
    // also covers only the code up to that await.
    this.isStarted = true;
    await this.checker.init();
  }

  async resume(): Promise<void> {
    this.logger.log('Resuming ANT+');
    await this.checker.init();
    this.logger.log('Resumed ANT+');
  }

  checkAgain(): Promise<void> {
    return this.checker.init();
  }

  /** The devices are forgotten before they are closed, so that their last events change nothing. */
  async suspend(): Promise<void> {
    this.logger.log('Suspending ANT+');
    this.checker.suspend();
    this.logCount('Shutting down');
    // The copy is needed because the map is emptied before the devices are closed.
    const devices = [...this.devices.values()];
    this.devices.clear();
    await Promise.all(devices.map((device) => device.close()));
    this.logCount('Shut down');
    this.logger.log('Suspended ANT+');
  }

  async removeDisconnectedLikeDevices(): Promise<void> {
    this.logCount('Pruning');
    // Devices are picked into an array first, so deleting from the map below does not disturb the
    // selection.
    const unused = [...this.devices.values()].filter((device) =>
      lowLevelDisconnectStates.includes(device.connectionState),
    );
    for (const device of unused) {
      this.devices.delete(device.deviceNumber);
      // Listeners hear of the removal after the device has left the map but before it is closed.
      // Each call is an action of its own, because the method as a whole is not one.
      runInAction(() => this.onRemovedDevice?.(device));
    }
    await Promise.all(unused.map((device) => device.close()));
    this.logCount('Removed');
  }

  async startSearch(): Promise<void> {
    if (this.isSearching) return;
    this.logger.log('Starting ANT+ MultiDeviceSearch');
    await this.modules.MultiDeviceSearch.start();
    this.isSearching = true;
    this.logger.log('Started ANT+ MultiDeviceSearch');
  }

  async stopSearch(): Promise<void> {
    this.logger.log('Stopping ANT+ MultiDeviceSearch');
    await this.modules.MultiDeviceSearch.stop();
    this.isSearching = false;
    this.logger.log('Stopped ANT+ MultiDeviceSearch');
  }

  private listenToSearch<Name extends keyof SearchEvents>(
    name: Name,
    handler: (event: SearchEvents[Name]) => void,
  ): void {
    // The action wrapper lets a handler change observable state and delivers its changes as one
    // batch. The name fixes the type of the event that the handler receives.
    this.modules.MultiDeviceSearch.addListener(name, action(`MultiDeviceSearch.${name} callback`, handler));
  }

  /** A new device is announced with its first profile in place, because that decides its sensor type. */
  private onFound(result: SearchResult): void {
    const { resultId, deviceNumber } = result;
    // Several results can name one device. If results 1 and 2 both carry number 1234, the second
    // adds its profile to the existing device, and the signal strength of either reaches it.
    const known = this.devices.get(deviceNumber);
    const device = known ?? this.deviceFactory.create(deviceNumber);
    if (!this.multiDeviceSearchResultIds.has(resultId)) this.multiDeviceSearchResultIds.set(resultId, deviceNumber);
    device.onMultiDeviceSearchFoundProfile(result);
    if (known) return;
    // The device enters the map before it is announced, so a lookup made by the listener already
    // finds it.
    this.devices.set(deviceNumber, device);
    this.discoveredDeviceListener(device);
  }

  private onRssiDataEvent({ resultId, rssi }: SearchEvents['RSSI_UPDATE']): void {
    const deviceNumber = this.multiDeviceSearchResultIds.get(resultId);
    // A result's number stays on record after its device is removed, so either lookup may come up
    // empty, and the event is then dropped.
    if (deviceNumber !== undefined) this.devices.get(deviceNumber)?.onDetails({ rssi });
  }

  /** A search without signal strength reports a device only once. Only a new search shows that it is still in range. */
  private repeatSearch(isNeeded: boolean): void {
    const search = this.modules.MultiDeviceSearch;
    // The start waits for the stop to finish. A failure is caught and logged here, so it does not
    // end the interval, and the next tick tries again.
    const restart = () =>
      void search
        .stop()
        .then(() => search.start())
        .catch((failure: unknown) => console.debug('The ANT+ search did not restart', failure));
    // The old interval goes first, so at most one runs at a time. When no restart is needed, null
    // remains.
    this.disconnectedDevicesInRangeInterval?.dispose();
    this.disconnectedDevicesInRangeInterval = isNeeded
      ? this.timers.setInterval('restart ANT+ search', SEARCH_RESTART_PERIOD, SEARCH_RESTART_PERIOD, restart)
      : null;
  }

  private logCount(activity: string): void {
    this.logger.log(`${activity} ANT+ devices, currently ${this.devices.size} devices`);
  }
}
