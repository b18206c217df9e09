import { Analytics } from '@app/components/analytics/Analytics';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useContainer } from '@app/core/container/useContainer';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';

export interface DeletionQuestion {
  readonly title: string;
  readonly text: string;
  /** Shows the rider by itself whether it succeeded. */
  readonly remove: () => Promise<unknown>;
}

/** Asks before the subject of a panel is deleted, and then closes the panels whether or not that succeeded. */
export function useDeletionQuestion(): (question: DeletionQuestion) => void {
  const overlay = useOverlayContext();
  const analytics = useContainer(Analytics);
  const closePanels = useClosePanels();
  const finish = () => {
    overlay.close();
    closePanels();
  };
  return ({ title, text, remove }) => {
    void analytics.logClickEvent('delete');
    const onConfirm = () => logFailureOf(remove().finally(finish), 'Something was not deleted');
    overlay.openConfirmation({ title, text, confirmText: tStr('Delete'), onConfirm });
  };
}
