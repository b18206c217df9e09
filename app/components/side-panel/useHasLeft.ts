import { useContainer } from '@app/core/container/useContainer';
import { useCallback, useContext } from 'react';
import { OpenPanel } from './PanelContent';
import { SidePanelService } from './SidePanelService';

/**
 * Tells whether the rider has gone on since: out of the component's panel or, if it stands in none, into one. On a bad
 * line this happens before an answer arrives, and what they are typing there must stay open.
 */
export function useHasLeft(): () => boolean {
  const panels = useContainer(SidePanelService);
  const panel = useContext(OpenPanel);
  return useCallback(() => !panels.isAt(panel), [panel, panels]);
}
