import { OnlineService } from '@app/api/OnlineService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isDiskFull } from '@platform/storage/isDiskFull';
import { isAxiosError } from 'axios';
import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import { explainFailure } from '../failures/explainFailure';
import { LoadFailed } from '../feedback/onDemand';
import type { SubmissionStatus } from '../side-panel/blocks/Footer';

export interface SidePanelState {
  readonly submissionStatus: SubmissionStatus;
  readonly error?: string;
}

const needsInternet = () => tStr('Internet connection required for submission');
const tryAgain = () => tStr('Something went wrong, please try again.');

/** Tracks the submission of a form in a side panel. */
export function useSidePanelState() {
  const online = useContainer(OnlineService);
  const [sidePanelState, setSidePanelState] = useState<SidePanelState>({ submissionStatus: 'none' });

  useEffect(
    () =>
      reaction(
        () => online.isOnline,
        (isOnline) =>
          isOnline &&
          // The connection may be back within seconds, and the rider must still learn that nothing was saved.
          setSidePanelState((last) => (last.error === needsInternet() ? { ...last, error: tryAgain() } : last)),
      ),
    [online],
  );

  const fail = (error: string) => {
    setSidePanelState({ submissionStatus: 'error', error });
    return null;
  };

  /**
   * Resolves with what was saved, or with null after a failure. The submit function returns null to say that it sent
   * nothing. If it returns no value while the device is offline, that counts as nothing sent too.
   */
  const runFormSubmitFn = async <Saved>(submit: () => Promise<Saved | null>): Promise<Saved | null> => {
    setSidePanelState({ submissionStatus: 'submitting' });
    try {
      const result = await submit();
      if (result === null || (result === undefined && !online.isOnline)) return fail(needsInternet());
      setSidePanelState({ submissionStatus: 'success' });
      return result;
    } catch (failure) {
      if (isDiskFull(failure) || failure instanceof LoadFailed) return fail(explainFailure(failure));
      // A lost connection is often noticed only by the request that fails.
      if (!online.isOnline) return fail(needsInternet());
      // Its message is the HTTP client's, in English.
      if (isAxiosError(failure)) return fail(tryAgain());
      return fail((failure instanceof Error && failure.message) || tStr('An error has occured'));
    }
  };
  return { sidePanelState, runFormSubmitFn };
}
