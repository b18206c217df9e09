import type { Notice } from '@app/api/INoticeService';
import { BasicModal } from './BasicModal';
import type { ModalService } from './ModalService';

/** A text that its one button closes. */
export function showNotice(modal: ModalService, notice: Notice): void {
  modal.open({
    component: BasicModal,
    props: { ...notice, onPrimary: modal.close },
    config: { onPressOutside: modal.close },
  });
}
