/*
 * Brings the application up once its storage is open. Crashed rides are repaired and the member
 * settings loaded first, then the long-lived services start, then the followers of the sign-in,
 * and the automatic sign-in comes last. Work that depends on a signed-in member waits for
 * observable state instead of being called in turn.
 */
import { HttpClient } from '@app/api/HttpClient';
import { OnlineService } from '@app/api/OnlineService';
import { watchAvailability } from '@app/api/watchAvailability';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { ActionTracker } from '@app/core/tracking/ActionTracker';
import { ClientDeviceInfoTracking } from '@app/core/tracking/ClientDeviceInfoTracking';
import { ClientSettingsTracking } from '@app/core/tracking/ClientSettingsTracking';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { NavigationService } from '@app/navigation/NavigationService';
import { reaction, when } from 'mobx';
import { ApplicationStateService } from '../application-state/ApplicationStateService';
import { repairCrashedRidesForAllMembers } from './crashedRides';
import { DeviceLifecycle } from './DeviceLifecycle';
import { showFirstSyncProgress } from './FirstSyncBanner';
import { loadAhead } from './loadAhead';
import { setupGlobalReactions } from './setupGlobalReactions';
import { startSynchronisation, syncAtEverySignIn } from './synchronisation';

/** Starts the services that live as long as the application. */
export function startServices(container: Container): void {
  container.get(TaggedLogger, 'initializeServices').logWithIndexing('App Init started.');
  startSynchronisation(container);
  setupGlobalReactions(container);
  loadAhead(container);
  container.get(ApplicationStateService).init();
  container.get(DeviceLifecycle).init();

  watchAvailability(container.get(HttpClient), container.get(OnlineService));
  container.get(ActionTracker).init();
  container.get(ClientDeviceInfoTracking).init();
  container.get(ClientSettingsTracking).init();
}

/** Starts the services and signs the stored member in. The returned function stops following the sign-in. */
export async function initApp(container: Container): Promise<() => void> {
  // No synchronisation may run while ride files are rewritten.
  await Promise.all([repairCrashedRidesForAllMembers(container), container.get(IMemberSettingServiceType).load()]);
  // Reached only when both steps above succeed. A single ride that fails to be repaired is logged
  // there and does not stop the launch, but a failure to list the rides or load the settings
  // rejects before any service starts.
  startServices(container);

  const login = container.get(LoginService);
  syncAtEverySignIn(container);
  showFirstSyncProgress(container);
  // Not awaited, because it waits for a sign-in that autoLogIn below may bring about; awaiting it
  // here would hold up the launch for good.
  followCustomPlans(container).catch((failure: unknown) =>
    container.get(TaggedLogger, 'initializeServices').log('The custom plans are not followed:', failure),
  );
  // Without fireImmediately this runs only on a change, so the menu closes at a sign-in as well as
  // at a logout, but not at launch.
  const stopFollowing = reaction(
    () => login.isLoggedIn,
    () => container.get(NavigationService).closeMainMenu(),
  );
  await login.autoLogIn();
  // Stops only the reaction that closes the menu; the services and the other followers keep
  // running.
  return stopFollowing;
}

async function followCustomPlans(container: Container): Promise<void> {
  const [login, sync] = [container.get(LoginService), container.get(ISyncServiceType)];
  // Both must hold at the same moment, so a member who logs out before the first synchronisation
  // is complete does not start the plans.
  await when(() => login.isLoggedIn && sync.isPrimeSyncComplete);
  const { CustomPlansService } = await import('@app/domain/plans/custom/CustomPlansService');
  container.get(CustomPlansService).init();
}
