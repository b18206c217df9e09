import { layerStack } from '@app/components/layers/layerStack';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { lookForNewVersion, onNewVersion } from '@platform/offline/newVersions';
import { reloadPage } from '@platform/page/page';
import { observable, runInAction, when } from 'mobx';
import { ApplicationStateService } from '../application-state/ApplicationStateService';

/**
 * The browser looks for a new version only when it loads the page, but an installed application may be resumed for
 * weeks. So we look whenever the rider comes back, and load the new version once the application has long been out of
 * sight.
 */
export function takeNewVersions(container: Container): void {
  const applicationState = container.get(ApplicationStateService);
  const navigation = container.get(NavigationService);
  const rides = container.get(RidesUnderWay);
  const isReady = observable.box(false);
  onNewVersion(() => runInAction(() => isReady.set(true)));

  container.get(MessageBus).subscribe(MessageTypes.AppActivated, () => {
    // Storing a new version keeps a phone busy for seconds.
    if (rides.isAny) return;
    lookForNewVersion().catch((failure: unknown) =>
      container.get(TaggedLogger, 'takeNewVersions').log('The look for a new version failed:', failure),
    );
  });

  /** A reload would lose what was typed there. */
  const isFillingIn = () => layerStack.top !== undefined || navigation.currentRoute === ROUTES.BLUEPRINT;
  when(() => isReady.get() && applicationState.isDormant && !rides.isAny && !isFillingIn(), reloadPage);
}
