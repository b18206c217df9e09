/*
 * Runs a countdown on a one-second interval and exposes it as MobX state. The interval ends itself
 * at zero: with 3 seconds it shows 3, 2, 1, 0 and then stays finished.
 */
import { makeAutoObservable } from 'mobx';

/** Counts whole seconds down. Observable. */
export class BasicTimer {
  secondsLeft: number;
  isCountingDown = false;

  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly seconds = 20) {
    this.secondsLeft = seconds;
    makeAutoObservable(this);
  }

  /** Stays true until the timer is reset or started again. */
  get finished(): boolean {
    return this.secondsLeft <= 0;
  }

  startCountdown(): void {
    // Clears an interval that is still running; two at once would count twice as fast.
    this.reset();
    this.isCountingDown = true;
    this.timer = setInterval(() => this.step(), 1000);
  }

  reset(): void {
    this.stop();
    this.secondsLeft = this.seconds;
  }

  private step(): void {
    this.secondsLeft -= 1;
    if (this.finished) this.stop();
  }

  private stop(): void {
    clearInterval(this.timer);
    this.isCountingDown = false;
  }
}
