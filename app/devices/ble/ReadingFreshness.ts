import { action, makeObservable, observable } from 'mobx';
import { SILENCE_LIMIT } from '../model/CompositeDevice';
import type { ReadingKind } from '../model/sides';

/**
 * Knows which readings a device has renewed lately. A trainer that still answers its commands, or still sends its speed,
 * may have stopped sending its power. Observable.
 */
export class ReadingFreshness {
  private readonly fresh = observable.set<ReadingKind>();
  private readonly timers = new Map<ReadingKind, ReturnType<typeof setTimeout>>();

  constructor() {
    makeObservable(this, { renew: action, clear: action });
  }

  has(kind: ReadingKind): boolean {
    return this.fresh.has(kind);
  }

  renew(kinds: readonly ReadingKind[]): void {
    for (const kind of kinds) {
      this.fresh.add(kind);
      clearTimeout(this.timers.get(kind));
      this.timers.set(
        kind,
        setTimeout(
          action(() => this.fresh.delete(kind)),
          SILENCE_LIMIT,
        ),
      );
    }
  }

  clear(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.fresh.clear();
  }
}
