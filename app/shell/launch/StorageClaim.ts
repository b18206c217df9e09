import { followFreezing } from '@platform/app-state/frozenPage';
import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { reloadPage } from '@platform/page/page';
import { giveWay } from '@platform/scheduling/giveWay';
import type { SqliteHandle } from '@platform/sqlite/SqliteBinding';
import type { BrowserStorage } from '@platform/storage/BrowserStorage';
import { openStorage } from '@platform/storage/openStorage';
import { StorageUnavailable } from '@platform/storage/StorageUnavailable';
import { TabLock } from '@platform/tab-lock/TabLock';
import { makeAutoObservable, runInAction, when } from 'mobx';

export const databaseFileName = 'container.sqlite';
const DATABASE = `/databases/${databaseFileName}`;

export interface OpenStorage {
  readonly storage: BrowserStorage;
  readonly database: SqliteHandle;
}

/** "taken": another tab has the data and keeps it. "lost": another tab took it from this one. */
export type ClaimState = 'opening' | 'open' | 'taken' | 'lost' | 'failed';

/**
 * Claims the rider's data for this tab before anything touches it. Two tabs on the same files would overwrite each
 * other's repairs, logs and rides.
 */
export class StorageClaim {
  state: ClaimState = 'opening';
  failure: unknown = null;
  private opened: OpenStorage | null = null;
  private storage: BrowserStorage | null = null;
  private hasLock = false;
  private readonly lock = new TabLock('velantor-data', () => this.letGo());

  constructor() {
    makeAutoObservable<this, 'storage'>(this, { storage: false }, { deep: false });
    followFreezing(
      () => this.storage?.suspend(),
      () => void this.resume(),
    );
  }

  /** Runs the callback as soon as no other tab can change the data, which then still opens. */
  whenOurs(prepare: () => void): void {
    when(() => this.hasLock, prepare);
  }

  /** Runs the callback just before the state becomes "open", or at once if it already is. */
  whenOpen(use: (opened: OpenStorage) => void): void {
    when(
      () => this.opened !== null,
      () => use(this.opened!),
    );
  }

  claim(): Promise<void> {
    return this.open(async () => this.hasLock || this.noteLock(await this.lock.acquire()));
  }

  /** Once the application has used the storage, or where the browser gives none, only a new page can open it. */
  tryAgain(): void {
    if (this.opened || this.failure instanceof StorageUnavailable) reloadPage();
    else void this.claim();
  }

  takeOver(): Promise<void> {
    const hadTheData = this.state === 'lost';
    return this.open(async () => {
      await this.lock.takeOver();
      this.noteLock(true);
      if (!hadTheData) return true;
      // The running services still hold the old storage, so the page must reload.
      reloadPage();
      return new Promise<never>(() => {});
    });
  }

  private async open(takeLock: () => Promise<boolean>): Promise<void> {
    this.enter('opening');
    try {
      if (!(await takeLock())) return this.enter('taken');
      const storage = (this.storage ??= await openStorage());
      const database = await storage.openDatabase(DATABASE, () => loadPackagedFile(`www/${databaseFileName}`));
      // Another tab may have taken over meanwhile.
      if (!this.hasLock) return this.letGo();
      runInAction(() => (this.opened = { storage, database }));
      this.enter('open');
    } catch (failure) {
      this.fail(failure);
    }
  }

  /** While this page was frozen, another tab may have taken the data, and changed it. */
  private async resume(): Promise<void> {
    const permission = this.lock.hearNews().then(() => {
      if (!this.hasLock) throw new Error('Another tab has taken the data');
    });
    await this.storage?.resume(permission).catch((failure: unknown) => {
      if (!this.hasLock) return;
      this.fail(failure);
      // A new page starts afresh where the files were deleted, and otherwise says what is wrong with them.
      reloadPage();
    });
  }

  private fail(failure: unknown): void {
    console.error('The storage could not be opened', failure);
    this.enter('failed', failure);
  }

  private letGo(): void {
    this.noteLock(false);
    this.enter('lost');
    const { storage } = this;
    this.storage = null;
    // What the services hand over as they stop, such as the last lines of the log, goes first.
    giveWay()
      .then(() => storage?.close())
      .catch((failure: unknown) => console.error('The storage was not closed', failure));
  }

  private noteLock(hasLock: boolean): boolean {
    return (this.hasLock = hasLock);
  }

  private enter(state: ClaimState, failure: unknown = null): void {
    runInAction(() => {
      this.state = state;
      this.failure = failure;
    });
  }
}
