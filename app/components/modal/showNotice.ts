import type { Notice } from '@app/api/INoticeService';
import { tStr } from '@app/core/translation/tStr';
import { BasicModal } from './BasicModal';
import type { ModalService } from './ModalService';

/** A text that its button closes. So does the function that is returned, unless another modal has opened since. */
export function showNotice(modal: ModalService, { onRetry, ...notice }: Notice): () => void {
  const retry = () => {
    modal.close();
    onRetry?.();
  };
  const closing = { ...notice, onPrimary: modal.close };
  const props = onRetry
    ? {
        ...closing,
        primaryLabel: tStr('Try Again'),
        onPrimary: retry,
        secondaryLabel: notice.primaryLabel,
        onSecondary: modal.close,
      }
    : closing;
  modal.open({ component: BasicModal, props, config: { onPressOutside: modal.close } });
  return () => {
    if (modal.isOpen && modal.props === props) modal.close();
  };
}
