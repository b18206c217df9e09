import type { FileStore } from '@platform/files/FileOperations';
import type { SqliteConnection } from '@platform/sqlite/SqliteConnection';

/** Gives the content of a new database: the bytes of an exported one. */
export type LoadSeed = () => Promise<Uint8Array>;

/** All that the application keeps on this device: its files and its databases. */
export interface Storage {
  readonly files: FileStore;
  /**
   * Opens the database at an absolute path. Where there is none yet, it starts with the content of the seed, or empty
   * without one; an existing database is never replaced.
   */
  openDatabase(path: string, loadSeed?: LoadSeed): Promise<SqliteConnection>;
  /**
   * Resolves once everything is in files that are still there: a browser can delete them while they are open. Fails while
   * the disk has no room for new ones. Any other failure is only logged, because a ride can still be uploaded then.
   */
  lookUpFiles(): Promise<void>;
  /** Releases all files, so that another tab can open them. An open transaction is rolled back. */
  close(): Promise<void>;
}
