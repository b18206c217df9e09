import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useContext, useEffect, useRef, useState } from 'react';
import { useOverlayContext } from '../overlay/OverlayProvider';
import type { SubmissionStatus } from '../side-panel/blocks/Footer';
import { OpenPanel } from '../side-panel/PanelContent';
import { SidePanelService } from '../side-panel/SidePanelService';
import { sameValues } from './sameValues';

export interface FormInPanel {
  /** Names the form in the question. */
  readonly title: string;
  readonly values: unknown;
  /** The values differ from those that the form began with. */
  readonly isChanged: boolean;
  readonly submissionStatus: SubmissionStatus;
}

/** Before the rider leaves the panel around a form, asks whether changes that were not saved may go. */
export function useLeaveQuestion({ title, values, isChanged, submissionStatus }: FormInPanel): void {
  const panels = useContainer(SidePanelService);
  const panel = useContext(OpenPanel);
  const { openConfirmation, close } = useOverlayContext();

  // The rider may go on typing while the form is submitted, and after that.
  const submitted = useRef<unknown>(undefined);
  const [saved, setSaved] = useState<unknown>(undefined);
  const latest = useRef(values);
  latest.current = values;
  useEffect(() => {
    if (submissionStatus === 'submitting') submitted.current = latest.current;
    if (submissionStatus !== 'success') return;
    setSaved(submitted.current ?? latest.current);
    submitted.current = undefined;
  }, [submissionStatus]);

  const hasUnsaved = isChanged && !sameValues(values, saved);
  useEffect(() => {
    if (!panel || !hasUnsaved) return undefined;
    let isAsking = false;
    const endQuestion = () => {
      if (isAsking) close();
      isAsking = false;
    };
    const stop = panels.askBeforeLeaving(panel, (leave) => {
      isAsking = true;
      openConfirmation({
        title: tStr('Discard Changes?'),
        text: tStr({ id: 'What you changed in “{form}” has not been saved.', values: { form: title } }),
        cancelText: tStr('Keep Editing'),
        confirmText: tStr('Discard Changes'),
        onCancel: endQuestion,
        onConfirm: () => {
          endQuestion();
          leave();
        },
      });
    });
    // A save that was under way may end while the rider is asked, and then nothing is left to discard.
    return () => {
      stop();
      endQuestion();
    };
  }, [panel, hasUnsaved, title, panels, openConfirmation, close]);
}
