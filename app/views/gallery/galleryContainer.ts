import { OnlineService } from '@app/api/OnlineService';
import { Analytics } from '@app/components/analytics/Analytics';
import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { Container } from '@app/core/container/Container';
import { MessageBus } from '@app/core/messages/MessageBus';

/** The few services that the kit's components ask for, without the rest of the application. */
export function galleryContainer(): Container {
  const container = new Container();
  // Clicks resolve without being recorded. The cast hides that logClickEvent is the only member,
  // so a component that needs another one requires it added here.
  container.bind(Analytics).toConstant({ logClickEvent: async () => undefined } as unknown as Analytics);
  container.bind(OnlineService).toConstant({ isOnline: true } as OnlineService);
  container.bind(MessageBus).toConstant(new MessageBus());
  // Code that asks for the interface gets the same service as code that asks for the class.
  container.bind(ISidePanelServiceType).toAlias(SidePanelService);
  return container;
}
