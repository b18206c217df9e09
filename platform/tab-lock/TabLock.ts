/** A reloading page releases its lock only after the new page has started, so we wait this many milliseconds. */
const PATIENCE = 1000;

/**
 * One tab owns the data of the application. The lock is the browser's own: it ends with the tab, however that ends.
 */
export class TabLock {
  constructor(
    private readonly name: string,
    /** Another tab took over. From here on this one must leave the data alone. */
    private readonly onLost: () => void,
  ) {}

  /** False when another tab has the lock and keeps it. */
  async acquire(): Promise<boolean> {
    // A free lock is taken first, without a time limit, because a busy device may be slow even to grant that.
    return (await this.request({ ifAvailable: true })) || this.request({ signal: AbortSignal.timeout(PATIENCE) });
  }

  /** Takes the lock away from the tab that holds it. */
  async takeOver(): Promise<void> {
    await this.request({ steal: true });
  }

  private request(options: LockOptions): Promise<boolean> {
    return new Promise((resolve, reject) => {
      let isHeld = false;
      const holdForEver = (lock: Lock | null) => {
        if (!lock) return resolve(false);
        isHeld = true;
        resolve(true);
        return new Promise<never>(() => undefined);
      };
      navigator.locks.request(this.name, options, holdForEver).catch((failure: unknown) => {
        if (isHeld) this.onLost();
        else if (options.signal?.aborted) resolve(false);
        else reject(failure);
      });
    });
  }
}
