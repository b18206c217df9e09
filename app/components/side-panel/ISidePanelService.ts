import { Token } from '@app/core/container/Token';

export type SidePanelVariant = 'primary' | 'slideOut' | 'slideOver';

/** What is asked of the service that holds the panels. */
export interface ISidePanelService {
  readonly isTabletPrimaryOpen: boolean;
  getSidePanelMeta(key?: string): { readonly panelType: SidePanelVariant };
  leave(variant: SidePanelVariant): void;
  leaveAll(variant?: SidePanelVariant): void;
  leaveFor(openScreen: () => void): void;
}

export const ISidePanelServiceType = Token.for<ISidePanelService>('SidePanelService');
