import { createFileStore } from '@platform/files/createFileStore';
import { SqliteConnection } from '@platform/sqlite/SqliteConnection';
import { packStatements } from './packStatements';
import type { LoadSeed, Storage } from './Storage';
import type { WorkerCalls } from './WorkerCalls';

/** The storage as the page sees it: everything happens in the worker. */
export class BrowserStorage implements Storage {
  readonly files = createFileStore((calls) => this.worker.call('runFiles', calls));
  private readonly databases = new Map<string, Promise<SqliteConnection>>();

  constructor(private readonly worker: WorkerCalls) {}

  /** Returns the same connection when the database is open already, as when a failed launch is tried again. */
  openDatabase(path: string, loadSeed?: LoadSeed): Promise<SqliteConnection> {
    const known = this.databases.get(path);
    if (known) return known;
    const opening = this.open(path, loadSeed);
    this.databases.set(path, opening);
    opening.catch(() => this.databases.delete(path));
    return opening;
  }

  async close(): Promise<void> {
    await this.worker.call('close').finally(() => this.worker.end('The storage was closed'));
  }

  private async open(path: string, loadSeed?: LoadSeed): Promise<SqliteConnection> {
    const { worker } = this;
    if (!(await worker.call('openDatabase', path, !loadSeed))) {
      await worker.call('importDatabase', path, await loadSeed!());
      await worker.call('openDatabase', path, false);
    }
    return new SqliteConnection({
      run: (requests) => worker.call('runStatements', path, packStatements(requests)),
      export: () => worker.call('exportDatabase', path),
      close: () => {
        this.databases.delete(path);
        return worker.call('closeDatabase', path);
      },
    });
  }
}
