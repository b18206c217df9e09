import { isTablet } from '@platform/device/startFlags';
import { followPresses } from '@platform/touch/secondPress';
import { useEffect } from 'react';
import { BottomSheetHost } from './bottom-sheet/BottomSheetHost';
import { ModalContainer } from './modal/ModalContainer';
import { OverlayContainer } from './overlay/OverlayContainer';
import { PickerContainer } from './picker/PickerContainer';
import { MobileSidePanels } from './side-panel/MobileSidePanels';
import { TabletSidePanels } from './side-panel/TabletSidePanels';

/** Renders all layers over the screens. Mount it once, after the screens. */
export function LayerHosts() {
  useEffect(followPresses, []);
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
