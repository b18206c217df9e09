import { type FileCall, FileHost, type FileOutcome } from '@platform/files/FileHost';
import { SqliteEngine } from '@platform/sqlite/SqliteEngine';
import type { StatementOutcome } from '@platform/sqlite/statements';
import initialize, { type SAHPoolUtil, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { answerOfBrowser } from './answerOfBrowser';
import { type PackedStatements, unpackStatements } from './packStatements';
import type { StorageCalls } from './StorageCalls';
import { StorageUnavailable } from './StorageUnavailable';

const FILES = '/files.sqlite';
/** Two databases, each with its journal, and what the engine sets aside during large statements. */
const POOL_SIZE = 12;
const OPEN_PATIENCE = 10_000;
const OPEN_PAUSE = 100;
/** Where the pool keeps its files. */
const FOLDER = '.opfs-sahpool';

/**
 * Runs in the worker and holds the browser's private files, which only one place can have open at a time. SQLite keeps
 * a pool of such files; both the application's database and the database of its files are in it.
 */
export class StorageHost implements StorageCalls {
  /** Loading starts at once, although the page may open the storage only later, when no other tab has it. */
  private readonly loading: Promise<Sqlite3Static>;
  private sqlite3!: Sqlite3Static;
  private pool!: SAHPoolUtil;
  private files!: FileHost;
  private readonly databases = new Map<string, SqliteEngine>();
  private diskWasFull = false;

  /** `giveWay` lets waiting statements run in the middle of many files. */
  constructor(private readonly giveWay: () => Promise<void>) {
    // The pool reports the cause of a failed write only to its log, so we listen there.
    Object.assign(globalThis, { sqlite3ApiConfig: { error: (...details: unknown[]) => this.noteFailure(details) } });
    this.loading = initialize();
  }

  get isInTransaction(): boolean {
    return [...this.databases.values()].some((database) => !database.isAutocommit());
  }

  async open(): Promise<void> {
    this.sqlite3 = await this.loading;
    this.pool = await this.openPool('opfs-sahpool');
    this.files = new FileHost(this.openEngine(FILES));
  }

  openDatabase(path: string, canCreate: boolean): boolean {
    if (!canCreate && !this.pool.getFileNames().includes(path)) return false;
    this.databases.set(path, this.openEngine(path));
    return true;
  }

  async importDatabase(path: string, content: Uint8Array): Promise<void> {
    if (this.pool.getFileNames().includes(path)) throw new Error(`There is already a database at ${path}`);
    await this.pool.importDb(path, content);
  }

  exportDatabase(path: string): Uint8Array {
    return this.database(path).export();
  }

  closeDatabase(path: string): void {
    this.database(path).close();
    this.databases.delete(path);
  }

  runStatements(path: string, statements: PackedStatements): readonly StatementOutcome[] {
    return this.database(path).run(unpackStatements(statements));
  }

  runFiles(calls: readonly FileCall[]): Promise<readonly FileOutcome[]> {
    return this.files.run(calls, this.giveWay);
  }

  async replaceDeletedFiles(): Promise<'there' | 'replaced' | 'busy'> {
    if (await isFolderThere()) return 'there';
    await this.giveWay();
    if (this.isInTransaction) return 'busy';
    const deleted = this.pool;
    let pool: SAHPoolUtil | undefined;
    try {
      pool = await this.openPool(`opfs-sahpool-${Date.now()}`);
      for (const path of deleted.getFileNames()) await pool.importDb(path, deleted.exportFile(path));
    } catch (failure) {
      // The next look or start would take what is there for everything. Later, it may be what another tab has saved.
      await pool?.removeVfs();
      if (await isFolderThere())
        await (await navigator.storage.getDirectory()).removeEntry(FOLDER, { recursive: true });
      throw failure;
    }
    this.pool = pool;
    this.files.close();
    this.files = new FileHost(this.openEngine(FILES));
    for (const [path, database] of this.databases) {
      database.close();
      this.databases.set(path, this.openEngine(path));
    }
    // The deleted files stay open: in Chromium, closing one of them never returns.
    return 'replaced';
  }

  close(): void {
    for (const path of this.databases.keys()) this.closeDatabase(path);
    this.files.close();
    this.pool.pauseVfs();
  }

  private database(path: string): SqliteEngine {
    const database = this.databases.get(path);
    if (!database) throw new Error(`The database ${path} is not open`);
    return database;
  }

  private openEngine(path: string): SqliteEngine {
    const engine = new SqliteEngine(this.sqlite3, new this.pool.OpfsSAHPoolDb(path), () => this.isDiskFull());
    engine.execute('PRAGMA temp_store = MEMORY');
    return engine;
  }

  private noteFailure(details: readonly unknown[]): void {
    if (details.some(isQuotaExceeded)) this.diskWasFull = true;
    // `openPool` waits for files that are still held, and tells when they never come free.
    else if (!details.some((detail) => String(detail).includes('NoModificationAllowedError')))
      console.error(...details);
  }

  private isDiskFull(): boolean {
    const wasFull = this.diskWasFull;
    this.diskWasFull = false;
    return wasFull;
  }

  /** A page that was just closed or reloaded lets go of its files a little later. */
  private async openPool(name: string): Promise<SAHPoolUtil> {
    const deadline = Date.now() + OPEN_PATIENCE;
    for (;;) {
      try {
        const pool = await answerOfBrowser(
          this.sqlite3.installOpfsSAHPoolVfs({
            name,
            directory: FOLDER,
            initialCapacity: POOL_SIZE,
            preserveOnInitFailure: true,
            forceReinitIfPreviouslyFailed: true,
          } as Parameters<Sqlite3Static['installOpfsSAHPoolVfs']>[0]),
        );
        await pool.reserveMinimumCapacity(POOL_SIZE);
        return pool;
      } catch (failure) {
        if ((failure as Error).name !== 'NoModificationAllowedError') throw failure;
        if (Date.now() > deadline) throw new StorageUnavailable('held');
        await new Promise((resolve) => setTimeout(resolve, OPEN_PAUSE));
      }
    }
  }
}

async function isFolderThere(): Promise<boolean> {
  const root = await navigator.storage.getDirectory();
  for await (const name of root.keys()) if (name === FOLDER) return true;
  return false;
}

/** Not every full disk raises a quota error. The write is cut short instead, which the pool reports with these messages. */
export function isQuotaExceeded(failure: unknown): boolean {
  return (
    failure instanceof Error &&
    (failure.name === 'QuotaExceededError' || /^(Unknown write\(\) failure|Expected to write )/.test(failure.message))
  );
}
