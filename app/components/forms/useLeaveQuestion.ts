import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { askBeforeClosing } from '@platform/page/page';
import { useContext, useEffect } from 'react';
import { useOverlayContext } from '../overlay/OverlayProvider';
import { OpenPanel } from '../side-panel/PanelContent';
import { SidePanelService } from '../side-panel/SidePanelService';

/**
 * Before the rider leaves the panel around a form, asks whether changes that were not saved may go. The question names
 * the form by its title.
 */
export function useLeaveQuestion(title: string, isChanged: boolean): void {
  const panels = useContainer(SidePanelService);
  const panel = useContext(OpenPanel);
  const { openConfirmation, close } = useOverlayContext();

  // A reload would take them too, and only the browser can ask about that.
  useEffect(() => (isChanged ? askBeforeClosing() : undefined), [isChanged]);

  useEffect(() => {
    if (!panel || !isChanged) return undefined;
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
  }, [panel, isChanged, title, panels, openConfirmation, close]);
}
