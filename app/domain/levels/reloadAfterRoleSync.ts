import { inject } from '@app/core/container/inject';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { when } from 'mobx';
import { ISyncServiceType } from '../sync/ISyncService';

interface Reloadable {
  unloadService(): void;
  load(): Promise<void>;
}

/**
 * A change of the early-access role empties the tables that depend on the level model, and a synchronisation fills them
 * again. A service that calls this in its constructor then reads its table anew.
 */
export function reloadAfterRoleSync(
  service: Reloadable,
  messageBus = inject(MessageBus),
  syncService = inject.lazy(ISyncServiceType),
): void {
  let isWaiting = false;

  async function handleSyncExecuteRidegradesRole(): Promise<void> {
    // One reload serves all messages that arrive before the synchronisation ends.
    if (isWaiting) return;
    isWaiting = true;
    const sync = syncService();
    await when(() => sync.isRidegradesRoleSyncInProgress);
    await when(() => sync.isRidegradesRoleSyncComplete);
    isWaiting = false;
    service.unloadService();
    await service.load();
  }

  messageBus.subscribe(MessageTypes.SyncExecuteRidegradesRole, () => void handleSyncExecuteRidegradesRole());
}
