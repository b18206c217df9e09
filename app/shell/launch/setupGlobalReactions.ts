import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import { ApplePlatformType } from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { LoginService } from '@app/domain/session/LoginService';
import { SyncService } from '@app/sync/SyncService';
import { reaction } from 'mobx';
import { ApplicationStateService } from '../application-state/ApplicationStateService';

/** Sets up the reactions between services that have no reference to each other. It runs once, at launch. */
export function setupGlobalReactions(container: Container): void {
  showConnectivity(container);
  followWatch(container);
  const login = container.get(LoginService);
  const messageBus = container.get(MessageBus);
  messageBus.subscribe(MessageTypes.RequestLogout, () => login.logout());
  messageBus.subscribe(MessageTypes.ArchiveLogs, () => void container.get(SyncService).archiveLogs());
  messageBus.subscribe(MessageTypes.ArchiveUpload, () => void container.get(SyncService).uploadArchivedLogs());
  reaction(
    () => container.get(ApplicationStateService).isDormant,
    (isDormant) => {
      if (!isDormant) void messageBus.publish(trackedAction('AppWake'));
    },
  );
}

/** Only iOS loads the code of the watch. */
function followWatch(container: Container): void {
  if (!container.get(ApplePlatformType)) return;
  import('@app/domain/watch/AppleWorkoutEventManager')
    .then(({ AppleWorkoutEventManager }) => container.get(AppleWorkoutEventManager).init())
    .catch((failure: unknown) => container.get(TaggedLogger, 'AppleWorkoutEventManager').log('not started:', failure));
}

/**
 * While a ride is loaded, or nobody is signed in, no new banner appears, but an open one is still removed when its
 * cause has gone.
 */
function showConnectivity(container: Container): void {
  const login = container.get(LoginService);
  const systemInfo = container.get(SystemInfoProvider);
  const online = container.get(OnlineService);
  const { connectionError, serverUnavailable, offline } = container.get(BannerService);
  const chooseBanner = () => {
    if (online.isOnline) return () => offline.hide();
    if (!login.isLoggedIn || systemInfo.workoutInProgress) return null;
    if (!online.connectionOnline) return () => connectionError.show();
    return online.serverIsAvailable ? () => offline.show() : () => serverUnavailable.show();
  };
  reaction(chooseBanner, (change) => change?.(), { fireImmediately: true });
}
