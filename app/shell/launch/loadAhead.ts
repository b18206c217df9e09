import { OnlineService } from '@app/api/OnlineService';
import { preloadAll } from '@app/components/feedback/onDemand';
import type { Container } from '@app/core/container/Container';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { needsNetwork } from '@platform/offline/keepForOffline';
import { reaction } from 'mobx';

/**
 * Loads all screens ahead while the service worker has not copied the application onto the device. Otherwise those that
 * were never opened would be missing after a ride in which the network is lost, or the web service gets a new version.
 */
export function loadAhead(container: Container): void {
  const online = container.get(OnlineService);
  const sync = container.get(ISyncServiceType);
  const systemInfo = container.get(SystemInfoProvider);
  reaction(
    () => online.isOnline && (sync.isPrimeSyncComplete || systemInfo.workoutInProgress !== null),
    (isTime) => isTime && needsNetwork() && void preloadAll(),
    { fireImmediately: true },
  );
}
