import { browserAppState } from '@platform/app-state/browserAppState';
import { createFileStore } from '@platform/files/createFileStore';
import { SqliteConnection } from '@platform/sqlite/SqliteConnection';
import { isDiskFull } from './isDiskFull';
import { packStatements } from './packStatements';
import { protectFiles } from './protectFiles';
import type { LoadSeed, Storage } from './Storage';
import type { StorageCalls } from './StorageCalls';
import type { WorkerCalls } from './WorkerCalls';

/** In a private window, Chromium drops all files once nobody has looked them up for ten minutes, even if they are open. */
const LOOK_UP_INTERVAL = 4 * 60_000;

/** The storage as the page sees it: everything happens in the worker. */
export class BrowserStorage implements Storage {
  readonly files = createFileStore((calls) => this.call('runFiles', calls));
  private readonly databases = new Map<string, Promise<SqliteConnection>>();
  private readonly connections = new Map<string, SqliteConnection>();
  private stopWatching = () => {};
  private onReplaced = () => {};
  private isSuspended = false;
  /** Whoever asks meanwhile shares this look: several at once would hold up the transaction for whose end they wait. */
  private lookingUp: Promise<void> | null = null;
  /** Every call waits for this: the files are being opened again. */
  private reopening: Promise<void> = Promise.resolve();

  constructor(
    private worker: WorkerCalls,
    private readonly startWorker: () => Promise<WorkerCalls>,
  ) {}

  /** Returns the same connection when the database is open already, as when a failed launch is tried again. */
  openDatabase(path: string, loadSeed?: LoadSeed): Promise<SqliteConnection> {
    const known = this.databases.get(path);
    if (known) return known;
    const opening = this.open(path, loadSeed);
    this.databases.set(path, opening);
    opening.catch(() => this.databases.delete(path));
    return opening;
  }

  /**
   * Looks the files up from time to time, and whenever the rider returns or leaves, perhaps to end the application or to
   * open another tab. Calls back after files that the browser had deleted were replaced, whoever had them looked up.
   */
  watchFiles(onReplaced: () => void): void {
    this.onReplaced = onReplaced;
    const look = () =>
      void this.lookUpFiles().catch((failure) => console.error('The files were not replaced', failure));
    const timer = setInterval(look, LOOK_UP_INTERVAL);
    const stopFollowing = browserAppState.onChange(look);
    this.stopWatching = () => {
      clearInterval(timer);
      stopFollowing();
    };
  }

  lookUpFiles(): Promise<void> {
    this.lookingUp ??= this.replaceDeletedFiles().finally(() => (this.lookingUp = null));
    return this.lookingUp;
  }

  /**
   * Releases the files at once, so that another tab can open them while this page is frozen. What is still being written
   * would get lost, so then the page keeps them.
   */
  suspend(): void {
    const isWriting = !this.worker.isIdle || [...this.connections.values()].some((each) => each.isInTransaction);
    if (isWriting || this.isSuspended) return;
    this.worker.end('The page was frozen');
    this.isSuspended = true;
  }

  /** Opens the files again after `suspend`, once this tab has made sure that they are still its own. */
  resume(permission: Promise<void>): Promise<void> {
    if (this.isSuspended) this.reopening = permission.then(() => this.reopen());
    return this.reopening;
  }

  async close(): Promise<void> {
    this.stopWatching();
    if (this.isSuspended) return;
    await this.call('close').finally(() => this.worker.end('The storage was closed'));
  }

  private async replaceDeletedFiles(): Promise<void> {
    void protectFiles().catch(() => {});
    try {
      let outcome = await this.call('replaceDeletedFiles');
      while (outcome === 'busy') outcome = await this.call('replaceDeletedFiles');
      if (outcome === 'replaced') this.onReplaced();
    } catch (failure) {
      if (isDiskFull(failure)) throw failure;
      console.error('The files were not looked up', failure);
    }
  }

  private async reopen(): Promise<void> {
    this.isSuspended = false;
    this.worker = await this.startWorker();
    for (const path of this.connections.keys()) {
      if (!(await this.worker.call('openDatabase', path, false))) throw new Error(`${path} was deleted meanwhile`);
    }
  }

  private async call<Name extends keyof StorageCalls>(
    name: Name,
    ...args: Parameters<StorageCalls[Name]>
  ): Promise<Awaited<ReturnType<StorageCalls[Name]>>> {
    await this.reopening;
    return this.worker.call(name, ...args);
  }

  private async open(path: string, loadSeed?: LoadSeed): Promise<SqliteConnection> {
    if (!(await this.call('openDatabase', path, !loadSeed))) {
      await this.call('importDatabase', path, await loadSeed!());
      await this.call('openDatabase', path, false);
    }
    const connection = new SqliteConnection({
      run: (requests) => this.call('runStatements', path, packStatements(requests)),
      export: () => this.call('exportDatabase', path),
      close: () => {
        this.databases.delete(path);
        this.connections.delete(path);
        return this.call('closeDatabase', path);
      },
    });
    this.connections.set(path, connection);
    return connection;
  }
}
