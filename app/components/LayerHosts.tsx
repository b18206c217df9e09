import { BottomSheetHost } from './bottom-sheet/BottomSheetHost';
import { ModalContainer } from './modal/ModalContainer';
import { OverlayContainer } from './overlay/OverlayContainer';
import { PickerContainer } from './picker/PickerContainer';
import { SidePanelHost } from './side-panel/SidePanelHost';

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
