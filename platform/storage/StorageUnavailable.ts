/**
 * "held": another tab has the files open and does not let go of them. "silent": the browser does not answer, which only
 * a restart of it ends. "blocked": its settings forbid this site to keep data. "engine off": they switch WebAssembly off.
 * "private": it gives no site files of its own in a private window, as Firefox and Safari do.
 */
export type StorageObstacle = 'held' | 'silent' | 'blocked' | 'engine off' | 'private';

/** The browser gives the application no storage, for a reason that the rider can remove. */
export class StorageUnavailable extends Error {
  override readonly name = 'StorageUnavailable';

  constructor(readonly obstacle: StorageObstacle) {
    super(`The browser gives no storage: ${obstacle}`);
  }
}
