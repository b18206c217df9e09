import { isTablet } from '@platform/device/startFlags';
import { BottomSheetHost } from './bottom-sheet/BottomSheetHost';
import { ModalContainer } from './modal/ModalContainer';
import { OverlayContainer } from './overlay/OverlayContainer';
import { PickerContainer } from './picker/PickerContainer';
import { MobileSidePanels } from './side-panel/MobileSidePanels';
import { TabletSidePanels } from './side-panel/TabletSidePanels';

/** Draws whatever lies over the screens, the later above the earlier. Mounted once, after them. */
export function LayerHosts() {
  return (
    <>
      <SidePanelHost />
      <PickerContainer />
      <BottomSheetHost />
      <ModalContainer />
      <OverlayContainer />
    </>
  );
}

/** Draws the panels of the service. Mounted once. */
export function SidePanelHost() {
  return isTablet ? <TabletSidePanels /> : <MobileSidePanels />;
}
