/*
 * Feeds the device's network state into `OnlineService`, and lets an edit check the connection
 * before it starts.
 */
import { inject } from '@app/core/container/inject';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { tStr } from '@app/core/translation/tStr';
import type { NetworkState } from '@platform/network/NetworkInfo';
import { INoticeServiceType } from './INoticeService';
import { OnlineService } from './OnlineService';

export class MobileOnlineService extends OnlineService {
  static readonly singleton = true;

  constructor(
    networkInfo = inject(NetworkInfoType),
    private readonly notices = inject.lazy(INoticeServiceType),
    ...online: ConstructorParameters<typeof OnlineService>
  ) {
    super(...online);
    // Listening starts before the fetch, so a change during the fetch is not missed.
    networkInfo.addEventListener((state) => this.networkStateChanged(state));
    void networkInfo.fetch().then((state) => this.networkStateChanged(state));
  }

  get internetError(): string {
    return tStr('No Internet - Please connect to the internet.');
  }

  networkStateChanged({ isConnected }: NetworkState): void {
    // An unknown state, null or undefined, counts as offline.
    this.setIsOnline(isConnected ?? false);
  }

  /** Call it before an edit that needs the web service, and go on only on true. */
  ensureOnline(): boolean {
    if (this.isOnline) return true;
    // The notice blames the internet, so it appears only while both of these flags are true.
    // Otherwise the caller just gets false.
    if (this.serverIsAvailable && this.connectionOnline) {
      this.notices().show({
        title: tStr('Internet Connection Required'),
        message: tStr('Internet access is needed to edit your account. Please connect to the internet and try again.'),
        primaryLabel: tStr('Got it!'),
      });
    }
    return false;
  }
}
