/*
 * Stands in for the two services through which a ride opens prompts. `recordPrompts` rebinds both
 * to functions that write to one `ScriptedPrompts`, from which a test reads what is open and whose
 * buttons it presses.
 */
import type { Container } from '@app/core/container/Container';
import {
  IRideBottomSheetServiceType,
  IRideModalServiceType,
  type NewFtpProps,
  type NoPowerActions,
  type RideModalRequest,
} from '@app/player/prompts/promptServices';

/** Takes the screen's place for a ride's prompts: a test reads what is open and presses its buttons. */
export class ScriptedPrompts {
  modal: RideModalRequest | null = null;
  noPowerWarning: NoPowerActions | null = null;

  /** The open modal's title, "NewFTP" for the result of a test, or null. */
  get title(): string | null {
    return this.modal && (this.modal.component === 'NewFTP' ? 'NewFTP' : this.modal.title);
  }

  get newFtp(): NewFtpProps {
    if (this.modal?.component !== 'NewFTP') throw new Error(`No FTP is offered. Open: ${this.title}`);
    return this.modal.props;
  }

  /**
   * Tries the primary, secondary and cancel labels in that order. It does not clear `modal`
   * itself: that happens when the ride calls `closeModal`.
   */
  press(label: string): void {
    // With an FTP result open, `question` is null and no label can match, so pressing throws. Such
    // a result is answered through `newFtp`.
    const question = this.modal?.component === 'NewFTP' ? null : this.modal;
    if (label === question?.primaryActionText) question.primaryAction?.();
    else if (label === question?.secondaryActionText) question.secondaryAction?.();
    else if (label === question?.cancelButtonText) question.onClose?.();
    else throw new Error(`No button reads "${label}". Open: ${this.title}`);
  }
}

export function recordPrompts(container: Container): ScriptedPrompts {
  const prompts = new ScriptedPrompts();
  // Holds one request at a time: opening another replaces the first.
  container.rebind(IRideModalServiceType).toConstant({
    openModal: (request) => void (prompts.modal = request),
    closeModal: () => void (prompts.modal = null),
  });
  container.rebind(IRideBottomSheetServiceType).toConstant({
    open: (actions) => void (prompts.noPowerWarning = actions),
    close: () => void (prompts.noPowerWarning = null),
  });
  return prompts;
}
