import { layerStack } from '@app/components/layers/layerStack';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { onReturn } from '@app/core/messages/onReturn';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { lookForNewVersion, onNewVersion } from '@platform/offline/newVersions';
import { reloadPage } from '@platform/page/page';

/**
 * The browser looks for a new version only when it loads the page, but an installed application may be resumed for
 * weeks. So we look whenever the rider comes back, and load a version that was found earlier after a long absence.
 */
export function takeNewVersions(container: Container): void {
  const navigation = container.get(NavigationService);
  const rides = container.get(RidesUnderWay);
  let isOutdated = false;
  /** A reload would lose what was typed there. */
  const isFillingIn = () => layerStack.top !== undefined || navigation.currentRoute === ROUTES.BLUEPRINT;

  onNewVersion(() => (isOutdated = true));
  onReturn(container.get(MessageBus), (wasAwayLong) => {
    // Storing a new version keeps a phone busy for seconds.
    if (rides.isAny) return;
    if (isOutdated && wasAwayLong && !isFillingIn()) return reloadPage();
    lookForNewVersion().catch((failure: unknown) =>
      container.get(TaggedLogger, 'takeNewVersions').log('The look for a new version failed:', failure),
    );
  });
}
