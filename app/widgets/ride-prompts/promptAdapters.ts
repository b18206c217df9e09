/*
 * Carries a ride's prompt requests over to the app's modal and bottom sheet services. The modal
 * side maps fields and keeps no state. The sheet side holds one release callback for as long as
 * its sheet counts as open, and both opening and closing go through it, so the watcher and the
 * actions of one sheet are gone before the next is shown.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { inject } from '@app/core/container/inject';
import type {
  IRideBottomSheetService,
  IRideModalService,
  NoPowerActions,
  RideModalRequest,
} from '@app/player/prompts/promptServices';
import { NewFTP, NoPowerDataSheet } from '@app/slots/ridePrompts';
import { when } from 'mobx';

/** Shows the prompts of a ride in the kit's modal. */
export class WorkoutControllerModalServiceAdapter implements IRideModalService {
  constructor(private readonly modals = inject(ModalService)) {}

  openModal(request: RideModalRequest): void {
    const { onPressOutside, onBack } = request;
    // The FTP result brings its own component and takes its props as they are; other requests are
    // renamed field by field for BasicModal.
    if (request.component === 'NewFTP') {
      const config = { fullscreen: true, onPressOutside, onBack };
      return this.modals.open({ component: NewFTP, props: request.props, config });
    }
    this.modals.open({
      component: BasicModal,
      props: {
        stackVertically: true,
        title: request.title,
        message: request.text,
        primaryLabel: request.primaryActionText,
        onPrimary: request.primaryAction,
        secondaryLabel: request.secondaryActionText,
        onSecondary: request.secondaryAction,
        cancelButtonText: request.cancelButtonText,
        onClose: request.onClose,
      },
      config: { onPressOutside, onBack },
    });
  }

  closeModal(): void {
    this.modals.close();
  }
}

/** Shows the no-power warning in the kit's bottom sheet. */
export class WorkoutControllerBottomSheetServiceAdapter implements IRideBottomSheetService {
  private release: (() => void) | null = null;

  constructor(private readonly sheets = inject(BottomSheetService)) {}

  open({ primaryAction, secondaryAction }: NoPowerActions): void {
    const { sheets } = this;
    // An earlier sheet's watcher is dropped first, or it would go on holding the old
    // secondaryAction.
    this.close();
    const unregister = sheets.registerComponentActions({
      primaryAction,
      secondaryAction,
      onPressOutside: secondaryAction,
    });
    sheets.open(NoPowerDataSheet);
    // Back closes a sheet without any of its actions, and the controller would wait for an answer for ever.
    const stopWatching = when(() => !sheets.isOpen, secondaryAction);
    this.release = () => {
      stopWatching();
      unregister();
    };
  }

  close(): void {
    // A second call finds nothing to release and leaves the sheet service alone.
    if (!this.release) return;
    // The release must come before sheets.close(): a watcher still alive when isOpen turns false
    // would add the secondary answer to the primary one.
    this.release();
    this.release = null;
    this.sheets.close();
  }
}
