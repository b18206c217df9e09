import type { ActionSettings } from '../commands/Settings';
import type { SyncAction } from '../commands/SyncAction';

export interface QueueEntry {
  /** Names the kind of action, in the logs too. */
  readonly debugName: string;
  /** The code of an action is loaded when its turn comes. */
  readonly loadAction: () => Promise<new () => SyncAction>;
  readonly settings: ActionSettings;
  readonly callback: (executed: boolean) => void;
}

/** Entries with priority come first; otherwise the order is that of arrival. */
export class SyncActionQueue {
  private readonly urgent: QueueEntry[] = [];
  private readonly ordinary: QueueEntry[] = [];

  get length(): number {
    return this.urgent.length + this.ordinary.length;
  }

  /** An entry that equals a waiting one shares its run: that run has not read anything yet. */
  enqueue(entry: QueueEntry, priority: boolean): void {
    const entries = priority ? this.urgent : this.ordinary;
    const twin = entries.find((other) => identityOf(other) === identityOf(entry));
    if (!twin) {
      entries.push(entry);
      return;
    }
    const callback = (executed: boolean) => [twin, entry].forEach((caller) => caller.callback(executed));
    entries[entries.indexOf(twin)] = { ...twin, callback };
  }

  dequeue(): QueueEntry | undefined {
    return this.urgent.shift() ?? this.ordinary.shift();
  }

  /** The callers of the dropped entries learn that their actions did not run. */
  clear(): void {
    for (let entry = this.dequeue(); entry; entry = this.dequeue()) entry.callback(false);
  }
}

function identityOf({ debugName, settings }: QueueEntry): string {
  return JSON.stringify([debugName, settings]);
}
