import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { DragDropService } from '@app/components/drag-drop/DragDropService';
import { StatusBarService } from '@app/components/headers/StatusBarService';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerService } from '@app/components/picker/PickerService';
import { UIStore } from '@app/components/screen-info/UIStore';
import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { bindSingletons } from '@app/core/container/bindSingletons';
import type { Container } from '@app/core/container/Container';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';

/** Which screen is shown, and everything that can be drawn over it. */
export function registerScreenServices(container: Container): void {
  bindSingletons(
    container,
    UIStore,
    NavigationService,
    AccessibilityService,
    StatusBarService,
    BannerService,
    ModalService,
    SidePanelService,
    PickerService,
    BottomSheetService,
    WorkoutsNavigationStateService,
    DragDropService,
  );
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
}
