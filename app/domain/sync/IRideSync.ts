import { Token } from '@app/core/container/Token';

/** What the entity services need of the synchronisation service. */
export const ISyncServiceType = Token.for<{
  readonly isRidegradesRoleSyncInProgress: boolean;
  readonly isRidegradesRoleSyncComplete: boolean;
  resyncRide(id: string): Promise<boolean>;
}>('ISyncService');
