import { isTablet } from '@platform/device/startFlags';
import { MobileSidePanels } from './MobileSidePanels';
import { TabletSidePanels } from './TabletSidePanels';

/** Draws the panels of the service. Mounted once. */
export function SidePanelHost() {
  return isTablet ? <TabletSidePanels /> : <MobileSidePanels />;
}
