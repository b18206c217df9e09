import { layerStack } from '@app/components/layers/layerStack';
import type { Container } from '@app/core/container/Container';
import { deviceTime } from '@app/core/dates/clock';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { lookForNewVersion, onNewVersion } from '@platform/offline/newVersions';
import { reloadPage } from '@platform/page/page';
import { DORMANCY_THRESHOLD } from '../application-state/ApplicationStateService';

/**
 * The browser looks for a new version only when it loads the page, but an installed application may be resumed for
 * weeks. So we look whenever the rider comes back, and load a version that was found earlier after a long absence.
 */
export function takeNewVersions(container: Container): void {
  const messageBus = container.get(MessageBus);
  const navigation = container.get(NavigationService);
  const rides = container.get(RidesUnderWay);
  let isOutdated = false;
  let leftAt = Infinity;
  /** A reload would lose what was typed there. */
  const isFillingIn = () => layerStack.top !== undefined || navigation.currentRoute === ROUTES.BLUEPRINT;

  onNewVersion(() => (isOutdated = true));
  messageBus.subscribe(MessageTypes.AppDeactivated, () => (leftAt = deviceTime()));
  messageBus.subscribe(MessageTypes.AppActivated, () => {
    // Storing a new version keeps a phone busy for seconds.
    if (rides.isAny) return;
    const wasAwayLong = deviceTime() - leftAt >= DORMANCY_THRESHOLD;
    if (isOutdated && wasAwayLong && !isFillingIn()) return reloadPage();
    lookForNewVersion().catch((failure: unknown) =>
      container.get(TaggedLogger, 'takeNewVersions').log('The look for a new version failed:', failure),
    );
  });
}
