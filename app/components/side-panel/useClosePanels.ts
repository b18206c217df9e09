import { useContainer } from '@app/core/container/useContainer';
import { useCallback } from 'react';
import { SidePanelService } from './SidePanelService';
import { useHasLeft } from './useHasLeft';

/** Closes all panels once an answer has arrived, unless the rider has gone on to another meanwhile. */
export function useClosePanels(): () => void {
  const panels = useContainer(SidePanelService);
  const hasLeft = useHasLeft();
  return useCallback(() => {
    if (!hasLeft()) panels.closeAll();
  }, [hasLeft, panels]);
}
