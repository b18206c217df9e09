import { useContainer } from '@app/core/container/useContainer';
import { useCallback, useContext, useEffect, useRef } from 'react';
import { OpenPanel } from './PanelContent';
import { SidePanelService } from './SidePanelService';

/**
 * Tells whether the rider has left the component's panel since. On a bad line they may have gone on to another one when
 * an answer arrives, and what they are typing there must stay open.
 */
export function useHasLeft(): () => boolean {
  const panels = useContainer(SidePanelService);
  const panel = useContext(OpenPanel);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => void (isGone.current = true);
  }, []);
  // A component can go before its panel, when what it shows is deleted.
  return useCallback(() => isGone.current && !(panel && panels.isShown(panel)), [panel, panels]);
}
