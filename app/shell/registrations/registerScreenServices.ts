import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';

/** Which screen is shown, and everything that can be drawn over it. */
export function registerScreenServices(container: Container): void {
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
}
