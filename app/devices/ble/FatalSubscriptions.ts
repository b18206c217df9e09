import { OneAtATime } from '@platform/scheduling/OneAtATime';

/** A link that is watched for its death gets this many milliseconds to survive each subscription. */
const TIME_TO_DIE = 500;

/**
 * Some devices end the link as soon as a certain characteristic is subscribed to, and would do so at each connection. A
 * characteristic that two links in a row have died of is left out.
 */
export class FatalSubscriptions {
  private readonly fatal = new Set<string>();
  private readonly queue = new OneAtATime();
  private isSettingUp = false;
  /** The last link died while it was set up, perhaps a moment after the step that killed it. */
  private isWatchful = false;
  private current: string | null = null;
  private lastSuspect: string | null = null;

  has(uuid: string): boolean {
    return this.fatal.has(uuid);
  }

  onConnected(): void {
    this.isSettingUp = true;
  }

  /** The subscriptions of a device are tried one by one. */
  attempt(uuid: string, subscribe: () => Promise<void>): Promise<void> {
    return this.queue.run(async () => {
      this.current = uuid;
      try {
        await subscribe();
        if (this.isWatchful) await new Promise((resolve) => setTimeout(resolve, TIME_TO_DIE));
      } finally {
        this.current = null;
      }
    });
  }

  onSetUp(): void {
    this.isSettingUp = this.isWatchful = false;
    this.lastSuspect = null;
  }

  /** Returns the characteristic that is left out from now on, if the link has died of it. */
  onLinkDied(): string | null {
    if (!this.isSettingUp) return null;
    this.isSettingUp = false;
    this.isWatchful = true;
    const suspect = this.current;
    const isProven = suspect !== null && suspect === this.lastSuspect;
    this.lastSuspect = suspect;
    if (isProven) this.fatal.add(suspect);
    return isProven ? suspect : null;
  }

  /** A link without measurements may lack just what was left out, since a weak radio link dies at any step. */
  forget(): void {
    this.fatal.clear();
  }
}
