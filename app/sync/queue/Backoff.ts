/** Work that is asked for again within this time of its end has probably caused the request itself. */
const CALM = 30_000;
const LONGEST_WAIT = 5 * 60_000;

/**
 * Runs work at once, or after the wait that is given for a first request. A request that comes soon after the last run
 * has ended waits twice as long as the one before.
 */
export class Backoff {
  private wait = 0;
  private isWaiting = false;
  private running = 0;
  private endedAt = -Infinity;

  constructor(
    private readonly work: () => Promise<void>,
    private readonly nextWait: number,
    private readonly firstWait = 0,
  ) {}

  request(): void {
    if (this.isWaiting) return;
    const isCalm = this.running === 0 && performance.now() - this.endedAt >= CALM;
    this.wait = isCalm ? this.firstWait : Math.min(2 * this.wait || this.nextWait, LONGEST_WAIT);
    this.isWaiting = true;
    setTimeout(() => void this.run(), this.wait);
  }

  private async run(): Promise<void> {
    this.isWaiting = false;
    this.running++;
    try {
      await this.work();
    } finally {
      this.running--;
      this.endedAt = performance.now();
    }
  }
}
