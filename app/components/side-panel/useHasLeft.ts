import { useContainer } from '@app/core/container/useContainer';
import { useCallback, useContext } from 'react';
import { OpenPanel } from './PanelContent';
import { SidePanelService } from './SidePanelService';

/**
 * Tells whether the rider has left the component's panel since, or the screen around it for a panel. On a bad line they
 * may have gone on when an answer arrives, and what they are typing there must stay open.
 */
export function useHasLeft(): () => boolean {
  const panels = useContainer(SidePanelService);
  const panel = useContext(OpenPanel);
  return useCallback(() => !panels.isAt(panel), [panel, panels]);
}
