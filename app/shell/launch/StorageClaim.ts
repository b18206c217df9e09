import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { reloadPage } from '@platform/page/page';
import type { SqliteHandle } from '@platform/sqlite/SqliteBinding';
import { openStorage } from '@platform/storage/openStorage';
import type { Storage } from '@platform/storage/Storage';
import { TabLock } from '@platform/tab-lock/TabLock';
import { makeAutoObservable, observableRef, runInAction, when } from 'mobx';

export const databaseFileName = 'container.sqlite';
const DATABASE = `/databases/${databaseFileName}`;

export interface OpenStorage {
  readonly storage: Storage;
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
  private storage: Storage | null = null;
  private hasLock = false;
  private readonly lock = new TabLock('velantor-data', () => this.letGo());

  constructor() {
    makeAutoObservable<this, 'opened' | 'storage' | 'hasLock' | 'lock'>(this, {
      opened: observableRef,
      storage: false,
      hasLock: false,
      lock: false,
    });
  }

  /** Runs the callback just before the state becomes "open", or at once if it already is. */
  whenOpen(use: (opened: OpenStorage) => void): void {
    when(
      () => this.opened !== null,
      () => use(this.opened!),
    );
  }

  claim(): Promise<void> {
    return this.open(async () => {
      this.hasLock ||= await this.lock.acquire();
      return this.hasLock;
    });
  }

  takeOver(): Promise<void> {
    const hadTheData = this.state === 'lost';
    return this.open(async () => {
      await this.lock.takeOver();
      this.hasLock = true;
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
      console.error('The storage could not be opened', failure);
      this.enter('failed', failure);
    }
  }

  private letGo(): void {
    this.hasLock = false;
    this.enter('lost');
    this.storage?.close().catch((failure: unknown) => console.error('The storage was not closed', failure));
    this.storage = null;
  }

  private enter(state: ClaimState, failure: unknown = null): void {
    runInAction(() => {
      this.state = state;
      this.failure = failure;
    });
  }
}
