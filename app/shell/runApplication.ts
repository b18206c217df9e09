/*
 * Starts the application: it configures MobX and the container, hangs sign-in and storage work on
 * the claim's callbacks, and mounts the root component without awaiting them. `App` therefore
 * receives the claim along with the container, since the storage may not be open when it first
 * renders. If the claim is lost to another tab, `leaveToOtherTab` brings this one to rest.
 */
import type { Container } from '@app/core/container/Container';
import { getContainer } from '@app/core/container/getContainer';
import { restoreClock } from '@app/core/dates/clock';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { activeLanguage, showLanguage } from '@app/core/translation/activeLanguage';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { SyncService } from '@app/sync/SyncService';
import { backPress } from '@platform/back-press/BackPress';
import { connectBrowserBack } from '@platform/back-press/connectBrowserBack';
import { keepForOffline } from '@platform/offline/keepForOffline';
import { pageRoot, setPageLanguage } from '@platform/page/page';
import { autorun, configure, runInAction } from 'mobx';
import { AppRegistry } from 'react-native';
import { ApplicationStateService } from './application-state/ApplicationStateService';
import { App, type AppProps } from './launch/App';
import { onDataDeleted } from './launch/deletedData';
import { prepareSignIn } from './launch/prepareSignIn';
import type { StorageClaim } from './launch/StorageClaim';
import { takeNewVersions } from './launch/takeNewVersions';
import { LoggingFromMessageBus } from './logging/LoggingFromMessageBus';
import { bindSlots } from './registrations/bindSlots';
import { bindStorage } from './registrations/bindStorage';
import { configureContainer } from './registrations/configureContainer';

const NAME = 'Velantor';

export function runApplication(claim: StorageClaim): void {
  // From here on MobX warns about observable state that is changed outside an action, which is why
  // `leaveToOtherTab` uses `runInAction`.
  configure({ enforceActions: 'always' });
  restoreClock();
  // Must come before the callbacks below and before the first `container.get`, which rely on these
  // bindings.
  const container = configureContainer(getContainer());
  bindSlots();
  claim.whenOurs(() => void prepareSignIn(container).catch(() => {}));
  claim.whenOpen(({ storage, database }) => {
    // Bound first, so that whatever the next steps resolve can already find the storage.
    bindStorage(container, storage, database);
    storage.watchFiles(() => void onDataDeleted(container));
    takeNewVersions(container);
    // Runs once immediately, so a claim that was lost before this point is handled too.
    autorun(() => {
      if (claim.state === 'lost') leaveToOtherTab(container);
    });
  });
  // Nobody is signed in yet, so the launch screens use the device's language.
  void showLanguage(container.get(SystemInfoProvider).systemLocale).catch(() => {});
  // The first run sets the page's language, and later runs follow each change of the active one.
  autorun(() => setPageLanguage(activeLanguage().locale));
  connectBrowserBack(backPress);
  // React Native finds the component by this key, so registration has to precede `runApplication`
  // and use the same name.
  AppRegistry.registerComponent(NAME, () => App);
  AppRegistry.runApplication(NAME, { rootTag: pageRoot(), initialProps: { claim, container } satisfies AppProps });
  void keepForOffline();
}

/**
 * The tab that took over has the data now, and needs the trainer and the ANT+ stick, which a dormant application lets
 * go. It also offers to resume a ride, so this one may close without a question.
 */
function leaveToOtherTab(container: Container): void {
  const { unsaved } = container.get(RidesUnderWay);
  runInAction(() => unsaved.clear());
  container.get(SyncService).stop();
  container.get(LoggingFromMessageBus).stop();
  const applicationState = container.get(ApplicationStateService);
  // The check spares an application that is already dormant a second transition, for instance when
  // the autorun runs again.
  if (!applicationState.isDormant) applicationState.setIsDormant(true);
}
