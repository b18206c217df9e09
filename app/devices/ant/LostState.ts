import type { TimerHandle, Timers } from '@platform/timers/Timers';
import { action, makeObservable, observable } from 'mobx';

/** A device that is not heard for this many milliseconds is lost. */
export const LOST_AFTER = 15_000;

/** Whether a device was heard lately. Observable. */
export class LostState {
  private timer: TimerHandle | null = null;

  constructor(
    private readonly timers: Timers,
    public isLost: boolean,
    private readonly onChange: (isLost: boolean) => void = () => {},
  ) {
    makeObservable<this, 'change'>(this, { isLost: observable, change: action });
  }

  onSeen(): void {
    this.timer?.dispose();
    this.timer = this.timers.setTimeout('ANT device lost', LOST_AFTER, () => this.change(true));
    if (this.isLost) this.change(false);
  }

  dispose(): void {
    this.timer?.dispose();
  }

  private change(isLost: boolean): void {
    this.isLost = isLost;
    this.onChange(isLost);
  }
}
