import { IAnalyticsType } from '@app/components/analytics/IAnalytics';
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerService } from '@app/components/picker/PickerService';
import { UIStore } from '@app/components/screen-info/UIStore';
import { ISidePanelNavigationType } from '@app/components/side-panel/blocks/ISidePanelNavigation';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { Container } from '@app/core/container/Container';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MobileMessageBus } from '@app/core/messages/MobileMessageBus';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';

/** The few services that the kit's pieces ask for, without the rest of the application. */
export function galleryContainer(): Container {
  const container = new Container();
  container.bind(UIStore).toSelf().asSingleton();
  container.bind(IAnalyticsType).toConstant({ logClickEvent: async () => undefined });
  container.bind(MessageBus).toConstant(new MobileMessageBus(null));
  const services = [
    WorkoutsNavigationStateService, NavigationService, BannerService, BottomSheetService, ModalService, PickerService, SidePanelService,
  ];
  for (const service of services) container.bind<object>(service).toSelf().asSingleton();
  container.bind(ISidePanelNavigationType).toAlias(SidePanelService);
  return container;
}
