/** A page that reloads lets go of its lock only after the new one has begun. */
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
    // A busy device may take longer than our patience even to grant a free lock.
    return (await this.request({ ifAvailable: true })) || this.request({ signal: AbortSignal.timeout(PATIENCE) });
  }

  /** Takes the lock from whoever has it. */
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
