import type { Notice } from '@app/api/INoticeService';
import { BasicModal } from './BasicModal';
import type { ModalService } from './ModalService';

/** A text that its one button closes. So does the function that is returned, unless another modal has opened since. */
export function showNotice(modal: ModalService, notice: Notice): () => void {
  const props = { ...notice, onPrimary: modal.close };
  modal.open({ component: BasicModal, props, config: { onPressOutside: modal.close } });
  return () => {
    if (modal.isOpen && modal.props === props) modal.close();
  };
}
