import { Analytics } from '@app/components/analytics/Analytics';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';

export interface Question {
  readonly title: string;
  readonly message: string;
  readonly primaryLabel: string;
  /** Names the confirmation for analytics. */
  readonly clickEvent: string;
  readonly onConfirm: () => void;
}

/** Asks the rider to confirm something, and reports which button was pressed. */
export function useQuestion(): (question: Question) => void {
  const modals = useContainer(ModalService);
  const analytics = useContainer(Analytics);
  const answer = (clickEvent: string, act?: () => void) => () => {
    // The buttons can still be pressed while the modal fades.
    if (!modals.isOpen) return;
    void analytics.logClickEvent(clickEvent);
    modals.close();
    act?.();
  };
  return ({ clickEvent, onConfirm, ...texts }) =>
    modals.open({
      component: BasicModal,
      props: {
        ...texts,
        onPrimary: answer(clickEvent, onConfirm),
        secondaryLabel: tStr('Cancel'),
        onSecondary: answer('cancel'),
      },
      config: { onPressOutside: modals.close },
    });
}
