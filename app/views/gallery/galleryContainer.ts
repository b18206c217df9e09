import { IAnalyticsType } from '@app/components/analytics/IAnalytics';
import { UIStore } from '@app/components/screen-info/UIStore';
import { ISidePanelNavigationType } from '@app/components/side-panel/blocks/ISidePanelNavigation';
import { Container } from '@app/core/container/Container';

/** The few services that the kit's pieces ask for, without the rest of the application. */
export function galleryContainer(): Container {
  const container = new Container();
  container.bind(UIStore).toSelf().asSingleton();
  container.bind(IAnalyticsType).toConstant({ logClickEvent: async () => undefined });
  container.bind(ISidePanelNavigationType).toConstant({
    getSidePanelMeta: () => ({ panelType: 'primary' }),
    goBackVariant: () => undefined,
    closeSlideOut: () => undefined,
    closeAll: () => undefined,
  });
  return container;
}
