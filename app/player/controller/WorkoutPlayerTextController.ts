import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { action, computed, makeObservable, observable, observableRef, reaction } from 'mobx';

const STATUS_MILLISECONDS = 3000;

export interface PlayerText {
  readonly text: string;
  /** The text is the workout's own. Any other is a status of the player. */
  readonly isInstructionalText: boolean;
  readonly type?: 'pause';
}

/** Chooses the one line of text over the chart: an instruction of the workout, or a passing status. Observable. */
export class WorkoutPlayerTextController {
  private current: PlayerText | null = null;
  private isInstructionalTextEnabled = false;
  private disappearTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly stopPublishing: () => void;

  constructor(messageBus: Pick<MessageBus, 'publish'>) {
    makeObservable<this, 'current' | 'isInstructionalTextEnabled' | 'show'>(this, {
      current: observableRef,
      isInstructionalTextEnabled: observable,
      workoutText: computed,
      setInstructionalTextEnabled: action,
      show: action,
    });
    this.stopPublishing = reaction(
      () => this.workoutText,
      (text) => void messageBus.publish({ type: MessageTypes.FloatingText, text }),
      { fireImmediately: true },
    );
  }

  get workoutText(): PlayerText | null {
    return this.current?.isInstructionalText && !this.isInstructionalTextEnabled ? null : this.current;
  }

  get nonInstructionalTextIsAwaitingTimeout(): boolean {
    return this.current?.isInstructionalText === false;
  }

  setInstructionalTextEnabled(isEnabled: boolean): void {
    this.isInstructionalTextEnabled = isEnabled;
  }

  /** An instruction replaces a status at once, but a tick without one lets the status finish. */
  setInstructionalTextForCurrentTick(text: string | null): void {
    if (!this.isInstructionalTextEnabled) return;
    if (text !== null) this.show({ text, isInstructionalText: true });
    else if (!this.nonInstructionalTextIsAwaitingTimeout) this.show(null);
  }

  showNonInstructionalText(text: string, type?: PlayerText['type']): void {
    this.show({ text, isInstructionalText: false, type });
    this.disappearTimer = setTimeout(() => this.show(null), STATUS_MILLISECONDS);
  }

  clearNonInstructionalText(): void {
    if (this.nonInstructionalTextIsAwaitingTimeout) this.show(null);
  }

  dispose(): void {
    this.stopPublishing();
    clearTimeout(this.disappearTimer);
  }

  private show(text: PlayerText | null): void {
    clearTimeout(this.disappearTimer);
    this.current = text;
  }
}
