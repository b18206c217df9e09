/*
 * Takes the close functions of the side panels, modal, bottom sheet, picker and overlay, and calls
 * them in an effect once the calling component has rendered.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { PickerService } from '@app/components/picker/PickerService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { useEffect } from 'react';

/** Closes whatever lies over the screen when it first appears. A session can end under an open panel. */
export function useClosedLayers(): void {
  const sidePanels = useContainer(SidePanelService);
  const modal = useContainer(ModalService);
  const bottomSheet = useContainer(BottomSheetService);
  const picker = useContainer(PickerService);
  const { close: closeOverlay } = useOverlayContext();
  // The effect runs again when one of its dependencies changes identity, so closeOverlay has to
  // stay the same function for this to happen once.
  useEffect(() => {
    sidePanels.closeAll();
    for (const layer of [modal, bottomSheet, picker]) layer.close();
    closeOverlay();
  }, [sidePanels, modal, bottomSheet, picker, closeOverlay]);
}
