import { inject } from '@app/core/container/inject';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { delay } from '@app/core/tools/timing';
import axios from 'axios';
import { action, computed, makeObservable, observable, reaction, runInAction } from 'mobx';
import { BaseUrlProvider } from './environment/BaseUrlProvider';
import { isForeignPage } from './transport/failureKinds';

const PING_PERIOD = 2000;
const PING_TIME_OUT = 5000;

/** Knows whether the web service can be reached, and pings it for as long as it cannot. Observable. */
export class OnlineService {
  _isOnline = false;
  _serverIsAvailable = true;
  _connectionAvailable = true;
  /** With this switch a developer simulates an unavailable web service. */
  serverIsAvailableDebugEnabled = false;

  private pinging: Promise<void> | null = null;
  private isChecking = false;

  constructor(
    private readonly baseUrlProvider = inject(BaseUrlProvider),
    private readonly messageBus = inject(MessageBus),
  ) {
    makeObservable<this, 'isLost'>(this, {
      _isOnline: observable,
      _serverIsAvailable: observable,
      _connectionAvailable: observable,
      serverIsAvailableDebugEnabled: observable,
      isOnline: computed,
      serverIsAvailable: computed,
      connectionOnline: computed,
      isLost: computed,
      setIsOnline: action,
      setServerIsAvailable: action,
      setConnectionAvailable: action,
      setServerIsAvailableDebug: action,
    });
    reaction(
      () => this.isLost,
      (isLost) => {
        if (isLost) void this.pingServerUntilAvailable();
      },
    );
  }

  get isOnline(): boolean {
    return this._isOnline && this._serverIsAvailable && this._connectionAvailable;
  }

  get serverIsAvailable(): boolean {
    return this._serverIsAvailable;
  }

  get connectionOnline(): boolean {
    return this._connectionAvailable;
  }

  setIsOnline(value: boolean): void {
    this._isOnline = value;
  }

  setServerIsAvailable(value: boolean): void {
    const { serverIsAvailableDebugEnabled } = this;
    void this.messageBus.publish(
      trackedAction('ServerIsAvailableChanged', { serverIsAvailable: value, serverIsAvailableDebugEnabled }),
    );
    this._serverIsAvailable = value;
  }

  setConnectionAvailable(value: boolean): void {
    void this.messageBus.publish(trackedAction('ConnectionStateChanged', { connectionState: value }));
    this._connectionAvailable = value;
  }

  setServerIsAvailableDebug(isEnabled: boolean): void {
    this.serverIsAvailableDebugEnabled = isEnabled;
    this.setServerIsAvailable(!isEnabled);
  }

  /**
   * Settles when the web service has answered, or when a developer stops the pinging. Concurrent calls share one loop.
   */
  pingServerUntilAvailable(): Promise<void> {
    return (this.pinging ??= this.search());
  }

  /** For a request that has long been waiting: if a ping gets no answer either, the connection counts as lost. */
  async checkConnection(): Promise<void> {
    if (this.isChecking || this.isLost || this.serverIsAvailableDebugEnabled) return;
    this.isChecking = true;
    if (!(await this.ping())) this.setConnectionAvailable(false);
    this.isChecking = false;
  }

  private get isLost(): boolean {
    return !this.serverIsAvailableDebugEnabled && !(this._serverIsAvailable && this._connectionAvailable);
  }

  private async search(): Promise<void> {
    let isFound = false;
    while (!isFound) {
      await delay(PING_PERIOD);
      if (this.serverIsAvailableDebugEnabled) break;
      isFound = await this.ping();
    }
    // This is cleared before the flags change, so that a reaction to them can start a new loop.
    this.pinging = null;
    if (isFound) runInAction(() => this.markFound());
  }

  private ping(): Promise<boolean> {
    // Pings have a client of their own, so that they carry no credentials and trigger no response listeners.
    const client = axios.create({ baseURL: this.baseUrlProvider.get(), timeout: PING_TIME_OUT });
    return client.get('v1/ping').then(
      (response) => response.status === 200 && !isForeignPage(response),
      (failure: Error) => {
        console.debug('v1/ping', failure.message);
        return false;
      },
    );
  }

  private markFound(): void {
    if (!this.serverIsAvailableDebugEnabled) this.setServerIsAvailable(true);
    this.setConnectionAvailable(true);
  }
}
