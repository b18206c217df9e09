/*
 * Registers the overlay services in one call, then gives the side panel a second token through
 * which navigation reaches it.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { DragDropService } from '@app/components/drag-drop/DragDropService';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerService } from '@app/components/picker/PickerService';
import { ISidePanelNavigationType } from '@app/components/side-panel/blocks/ISidePanelNavigation';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';
import { bindSingletons } from './bindSingletons';

/** Everything that can be drawn over a screen. */
export function registerLayerServices(container: Container): void {
  bindSingletons(
    container,
    AccessibilityService,
    BannerService,
    ModalService,
    SidePanelService,
    PickerService,
    BottomSheetService,
    DragDropService,
  );
  // An alias instead of a second `to`, so that both tokens lead to one `SidePanelService`. With an
  // instance of its own, navigation would act on a panel that is not the one on screen.
  container.bind(ISidePanelNavigationType).toAlias(SidePanelService);
}
