/*
 * Counts down to the first start, either with a local interval or by copying the status that a
 * group's master sends, and publishes the seconds on countdownSubject. Both share one timer field,
 * so a remote status replaces a running interval. Once hasCompletedOnce is true, starting and
 * cancelling do nothing.
 */
import { makeAutoObservable } from 'mobx';
import { Subject } from 'rxjs';

const COUNTDOWN_SECONDS = 6;

export interface CountdownEvent {
  readonly second: number;
  readonly source: 'local' | 'remote';
}

export interface CountdownStatus {
  readonly isCountingDown: boolean;
  readonly countdownSeconds: number;
  readonly hasCountdownCompletedOnce: boolean;
}

/** The seconds before the first start of a ride. Later starts have no countdown. Observable. */
export class RideCountdown {
  readonly countdownSubject = new Subject<CountdownEvent>();
  seconds = COUNTDOWN_SECONDS;
  hasCompletedOnce = false;

  /** "remote" while the master of a group ride counts down. */
  private timer: ReturnType<typeof setInterval> | 'remote' | null = null;

  constructor() {
    makeAutoObservable(this, {}, { deep: false });
  }

  get isCountingDown(): boolean {
    return this.timer !== null;
  }

  startCountdown(): void {
    if (this.hasCompletedOnce) return;
    this.cancelCountdown();
    this.timer = setInterval(() => this.countdown(), 1000);
  }

  cancelCountdown(): void {
    if (this.hasCompletedOnce) return;
    this.stop();
    this.seconds = COUNTDOWN_SECONDS;
  }

  skipCountdown(): void {
    this.stop();
    this.seconds = 0;
    this.hasCompletedOnce = true;
  }

  onRemoteMasterStatusEvent({ isCountingDown, countdownSeconds, hasCountdownCompletedOnce }: CountdownStatus): void {
    // Compared before seconds is overwritten: a status repeated at 4 gives 4 < 4 and sends no
    // second event.
    const isNewSecond = isCountingDown && countdownSeconds < this.seconds;
    this.stop();
    this.seconds = countdownSeconds;
    this.hasCompletedOnce = hasCountdownCompletedOnce;
    if (isCountingDown) this.timer = 'remote';
    if (isNewSecond) this.countdownSubject.next({ second: countdownSeconds, source: 'remote' });
  }

  private countdown(): void {
    this.seconds -= 1;
    // Completion comes before the event, because the listener for second 0 proposes to play and
    // would be turned away while isCountingDown is still true. A full local run sends 5, 4, 3, 2,
    // 1, 0.
    if (this.seconds === 0) this.skipCountdown();
    this.countdownSubject.next({ second: this.seconds, source: 'local' });
  }

  private stop(): void {
    if (this.timer !== null && this.timer !== 'remote') clearInterval(this.timer);
    this.timer = null;
  }
}
