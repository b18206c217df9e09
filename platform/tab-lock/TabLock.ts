import { answerOfBrowser } from '../storage/answerOfBrowser';
import { StorageUnavailable } from '../storage/StorageUnavailable';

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
    // A free lock is taken first, with much more time, because a busy device may be slow even to grant that.
    return (await this.request({ ifAvailable: true })) || this.request({ signal: AbortSignal.timeout(PATIENCE) });
  }

  /** Takes the lock away from the tab that holds it. */
  async takeOver(): Promise<void> {
    await this.request({ steal: true });
  }

  /** Resolves once this page has heard whether it lost the lock, which a frozen page does not hear. */
  async hearNews(): Promise<void> {
    await navigator.locks.query();
  }

  private request(options: LockOptions): Promise<boolean> {
    const answer = new Promise<boolean>((resolve, reject) => {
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
        // The lock is the first thing that a browser denies to a site that may not keep data.
        else reject((failure as Error).name === 'SecurityError' ? new StorageUnavailable('blocked') : failure);
      });
    });
    return answerOfBrowser(answer);
  }
}
