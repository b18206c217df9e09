import { OnlineService } from '@app/api/OnlineService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useState } from 'react';
import type { SubmissionStatus } from '../side-panel/blocks/Footer';

export interface SidePanelState {
  readonly submissionStatus: SubmissionStatus;
  readonly error?: string;
}

/** How the submission of a form in a side panel stands. */
export function useSidePanelState() {
  const online = useContainer(OnlineService);
  const [sidePanelState, setSidePanelState] = useState<SidePanelState>({ submissionStatus: 'none' });

  const runFormSubmitFn = async (submit: () => Promise<unknown>): Promise<void> => {
    setSidePanelState({ submissionStatus: 'submitting' });
    try {
      const result = await submit();
      if (!online.isOnline && result !== false) throw new Error(tStr('Internet connection required for submission'));
      setSidePanelState({ submissionStatus: 'success' });
    } catch (failure) {
      const message = (failure as Error | undefined)?.message;
      setSidePanelState({ submissionStatus: 'error', error: message || tStr('An error has occured') });
    }
  };
  return { sidePanelState, runFormSubmitFn };
}
