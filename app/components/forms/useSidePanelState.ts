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

  /**
   * Resolves with what was saved, or with null after a failure. A submission says with null that it sent nothing; one
   * without a result is taken to have sent nothing if the device is offline.
   */
  const runFormSubmitFn = async <Saved>(submit: () => Promise<Saved | null>): Promise<Saved | null> => {
    setSidePanelState({ submissionStatus: 'submitting' });
    try {
      const result = await submit();
      const isUnsent = result === null || (result === undefined && !online.isOnline);
      if (isUnsent) throw new Error(tStr('Internet connection required for submission'));
      setSidePanelState({ submissionStatus: 'success' });
      return result;
    } catch (failure) {
      const message = (failure as Error | undefined)?.message;
      setSidePanelState({ submissionStatus: 'error', error: message || tStr('An error has occured') });
      return null;
    }
  };
  return { sidePanelState, runFormSubmitFn };
}
