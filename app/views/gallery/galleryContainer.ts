import { OnlineService } from '@app/api/OnlineService';
import { Analytics } from '@app/components/analytics/Analytics';
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerService } from '@app/components/picker/PickerService';
import { UIStore } from '@app/components/screen-info/UIStore';
import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { bindSingletons } from '@app/core/container/bindSingletons';
import { Container } from '@app/core/container/Container';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MobileMessageBus } from '@app/core/messages/MobileMessageBus';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';

/** The few services that the kit's components ask for, without the rest of the application. */
export function galleryContainer(): Container {
  const container = new Container();
  bindSingletons(container, UIStore);
  container.bind(Analytics).toConstant({ logClickEvent: async () => undefined } as unknown as Analytics);
  container.bind(OnlineService).toConstant({ isOnline: true } as OnlineService);
  container.bind(MessageBus).toConstant(new MobileMessageBus(null));
  bindSingletons(container, WorkoutsNavigationStateService, NavigationService);
  bindSingletons(container, BannerService, BottomSheetService, ModalService, PickerService, SidePanelService);
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
  return container;
}
