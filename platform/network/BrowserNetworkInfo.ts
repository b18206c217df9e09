import type { NetworkInfo, NetworkListener, NetworkState } from './NetworkInfo';

const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/;

export class BrowserNetworkInfo implements NetworkInfo {
  async fetch(): Promise<NetworkState> {
    return this.state;
  }

  addEventListener(listener: NetworkListener): () => void {
    const report = () => listener(this.state);
    window.addEventListener('online', report);
    window.addEventListener('offline', report);
    return () => {
      window.removeEventListener('online', report);
      window.removeEventListener('offline', report);
    };
  }

  /** A service on this machine is reachable even while the browser reports that it is offline. */
  private get state(): NetworkState {
    return { isConnected: navigator.onLine || LOOPBACK.test(location.hostname) };
  }
}
