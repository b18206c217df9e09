import { Token } from '@app/core/container/Token';

export type SidePanelVariant = 'primary' | 'slideOut' | 'slideOver';

/** What headers and footers ask of the service that holds the panels. */
export interface ISidePanelService {
  readonly isTabletPrimaryOpen: boolean;
  getSidePanelMeta(key?: string): { readonly panelType: SidePanelVariant };
  goBackVariant(variant: SidePanelVariant): void;
  closeSlideOut(): void;
  closeAll(): void;
}

export const ISidePanelServiceType = Token.for<ISidePanelService>('SidePanelService');
