/*
 * Keeps a search for trainers going on the local network and turns each usable address it resolves
 * into a composite device with a Kickr behaviour. A search runs only while one is wanted and there
 * is an auth token; `browse` alone begins and ends it, whether the wish changes, the token changes
 * or a search stops by itself. A resolved trainer updates its port, is registered if its address
 * is new, and goes to the listener. The TCP connection is opened later, when the device calls the
 * function it was given.
 */
import { inject } from '@app/core/container/inject';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { LocalNetworkType } from '@app/core/system/platformTokens';
import type { AnnouncedTrainer, ConnectionEvents, TcpConnection } from '@platform/local-network/LocalNetwork';
import { action, makeObservable, observable, reaction } from 'mobx';
import { type Clock, DateClock } from '../../model/Clock';
import { CompositeDevice } from '../../model/CompositeDevice';
import { lowLevelDisconnectStates } from '../../model/deviceStates';
import type { BLEDevice } from '../../model/sides';
import { AbstractWFTNPConnector } from '../../transports/connectors';
import { WahooKickrBLEBehaviorFactory } from '../wahoo/WahooKickrBLEBehavior';
import { WFTNPBleDevice } from './WFTNPBleDevice';

/** A search that has ended by itself, as when the bridge is restarted, begins again after this many milliseconds. */
export const SEARCH_RETRY_DELAY = 15_000;

/** Finds KICKR trainers on the local network. Where there is no bridge, it finds nothing. Observable. */
export class MobileWFTNPConnector extends AbstractWFTNPConnector {
  static readonly singleton = true;

  /** By IP address. */
  private readonly devicesMap = observable.map<string, CompositeDevice>({}, { deep: false });
  /** The port that each address has announced last. */
  private readonly ports = new Map<string, number>();
  /**
   * There is one listener at a time. A trainer resolved before it is set is registered all the
   * same, and is announced when it is resolved again.
   */
  private discoveredListener: ((device: BLEDevice) => void) | null = null;
  private isSearchWanted = false;
  /** Ends the search, or the wait for the next one. */
  private stopBrowsing: (() => void) | null = null;

  constructor(
    private readonly network = inject(LocalNetworkType),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly clock: Clock = inject(DateClock),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MobileWFTNPConnector'),
  ) {
    super();
    makeObservable<this, 'onResolved' | 'remove'>(this, { onResolved: action, remove: action });
    // The reaction runs when the token changes, not for the value it has now, so the first search
    // needs the call to `startSearch` below. A new token also replaces a running search.
    reaction(
      () => credentials.authToken,
      () => this.browse(),
    );
    void this.startSearch();
  }

  get isAvailable(): boolean {
    return this.devicesMap.size > 0;
  }

  setListener(listener: (device: BLEDevice) => void): void {
    this.discoveredListener = listener;
  }

  createFromBLEDevice(device: BLEDevice): CompositeDevice | undefined {
    // The key fits because `register` gives the address to the device as its identifier.
    return this.devicesMap.get(device.deviceIdentifier);
  }

  start(): Promise<void> {
    return this.startSearch();
  }

  resume(): Promise<void> {
    return this.startSearch();
  }

  async suspend(): Promise<void> {
    // The search ends before the devices go, because a trainer resolved in between would be
    // registered again.
    await this.stopSearch();
    this.remove(() => true);
  }

  async startSearch(): Promise<void> {
    // The flag says that a search is wanted, not that one runs. It stays set without a token and
    // during the wait for a retry, so a second call changes nothing.
    if (this.isSearchWanted) return console.debug('WFTNP start called multiple times');
    this.logger.log('Starting WFTNP device scanning');
    this.isSearchWanted = true;
    this.browse();
  }

  async stopSearch(): Promise<void> {
    if (!this.isSearchWanted) return;
    this.logger.log('Stopping WFTNP device scanning');
    this.isSearchWanted = false;
    this.browse();
    this.logger.log('Stopped WFTNP device scanning');
  }

  async removeDisconnectedLikeDevices(): Promise<void> {
    console.debug(`Pruning WFTNP devices, currently ${this.devicesMap.size} devices`);
    this.remove(({ state }) => lowLevelDisconnectStates.includes(state));
    console.debug(`Removed WFTNP devices, currently ${this.devicesMap.size} devices`);
  }

  /** Ends the present search, and begins another if one is wanted and a rider is signed in. */
  private browse(): void {
    const { authToken } = this.credentials;
    // This function ends either a running search or the wait for a retry, so a call at either time
    // does not leave two searches side by side.
    this.stopBrowsing?.();
    this.stopBrowsing = null;
    if (!this.isSearchWanted || !authToken) return;
    this.stopBrowsing = this.network.browse(authToken, {
      onStart: () => this.logger.log('Started WFTNP device scanning'),
      onResolved: (trainer) => this.onResolved(trainer),
      onStop: (reason) => {
        console.debug('WFTNP zeroconf error', reason);
        const retry = setTimeout(() => this.browse(), SEARCH_RETRY_DELAY);
        // From here on, stopping means cancelling the timer. A `stopSearch` five seconds into the
        // wait thus prevents the search that was due after fifteen.
        this.stopBrowsing = () => clearTimeout(retry);
      },
    });
  }

  private onResolved({ name, address, port }: AnnouncedTrainer): void {
    // The port is stored even for a known address. A trainer announced with port 4000 and later
    // with 4001 keeps its device, and its next connection goes to 4001.
    this.ports.set(address, port);
    const device = this.devicesMap.get(address)?.ble ?? this.register(name, address);
    if (device) this.discoveredListener?.(device);
  }

  private register(name: string, address: string): BLEDevice | null {
    const { loggerFactory, clock } = this;
    // Only the address is bound here; the port is looked up at each connection.
    const connect = (events: ConnectionEvents) => this.connect(address, events);
    const device = new WFTNPBleDevice(
      `${name} DIRCON`,
      address,
      connect,
      clock,
      loggerFactory.makeTaggedLogger('WFTNPBleDevice'),
    );
    const behavior = WahooKickrBLEBehaviorFactory.create(device, loggerFactory);
    // Nothing has been stored yet, so the next announcement of this address tries again.
    if (!behavior) {
      console.debug('Failed to create KickrBehavior for WFTNP Device', name);
      return null;
    }
    const composite = new CompositeDevice(loggerFactory.makeTaggedLogger('CompositeDevice'), clock);
    composite.setBle(device);
    composite.addBleBehavior(behavior);
    this.devicesMap.set(address, composite);
    console.debug('new WFTNP device', composite.name, address);
    return device;
  }

  private connect(address: string, events: ConnectionEvents): TcpConnection {
    // The action is published at each successful connection, hence also after a reconnection.
    const onConnect = () => {
      void this.messageBus.publish(trackedAction('KickrDIRCONPaired'));
      events.onConnect();
    };
    const trainer = { address, port: this.ports.get(address) ?? 0 };
    return this.network.connect(this.credentials.authToken ?? '', trainer, { ...events, onConnect });
  }

  private remove(isUnwanted: (device: CompositeDevice) => boolean): void {
    // The list is complete before the first device is disconnected, so the changes of state that
    // follow cannot alter which ones are removed.
    for (const [address, composite] of [...this.devicesMap].filter(([, each]) => isUnwanted(each))) {
      void composite.disconnect();
      composite.unsetBLE();
      this.devicesMap.delete(address);
    }
  }
}
