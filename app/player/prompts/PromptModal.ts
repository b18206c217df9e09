import { action } from 'mobx';
import type { Observable, Subscription } from 'rxjs';
import { type PlayPauseProposal, PlayPauseReason } from '../messages';
import type { IRideModalService, NewFtpProps, QuestionRequest } from './promptServices';

/** The ride's one open prompt. Pedalling can answer it, but never a prompt that has been closed or replaced. */
export class PromptModal {
  private isOpen = false;
  private isDisposed = false;
  private pedalAnswer: (() => void) | undefined;

  constructor(private readonly modalService: IRideModalService) {}

  ask(question: QuestionRequest, onPedal?: () => void): void {
    if (this.isDisposed) return;
    this.isOpen = true;
    this.pedalAnswer = onPedal && this.answer(onPedal);
    this.modalService.openModal({
      ...question,
      primaryAction: this.answer(question.primaryAction),
      secondaryAction: this.answer(question.secondaryAction),
      onClose: question.onClose && this.answer(question.onClose),
      onPressOutside: question.onPressOutside && this.answer(question.onPressOutside),
      onBack: this.answer(question.onBack),
    });
  }

  /** The ride cannot go on without an answer, so Back leaves this prompt open. */
  revealNewFtp({ acceptNewFtp, rejectNewFtp, ...ftps }: NewFtpProps): void {
    if (this.isDisposed) return;
    this.isOpen = true;
    this.pedalAnswer = undefined;
    const props = { ...ftps, acceptNewFtp: this.answer(acceptNewFtp), rejectNewFtp: this.answer(rejectNewFtp) };
    this.modalService.openModal({ component: 'NewFTP', props, onBack: () => {} });
  }

  close(): void {
    if (this.isOpen) this.modalService.closeModal();
    this.isOpen = false;
    this.pedalAnswer = undefined;
  }

  answerByPedaling(proposals$: Observable<PlayPauseProposal>): Subscription {
    return proposals$.subscribe(({ playPause, reason }) => {
      if (playPause && reason === PlayPauseReason.Pedaling) this.pedalAnswer?.();
    });
  }

  dispose(): void {
    this.close();
    this.isDisposed = true;
  }

  /** A modal stays on the screen while it fades, so a second press has to be ignored. */
  private answer(respond?: () => void): () => void {
    return action(() => {
      if (!this.isOpen) return;
      this.close();
      respond?.();
    });
  }
}
