import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import type { SqliteConnection } from '@platform/sqlite/SqliteConnection';
import type { Storage } from './Storage';

/** A storage in the memory of this thread, for tests of code that uses both files and a database. */
export async function openMemoryStorage(): Promise<Storage> {
  const databases = new Map<string, SqliteConnection>();
  return {
    files: await openMemoryFiles(),
    async openDatabase(path, loadSeed) {
      const database = databases.get(path) ?? (await openMemoryDatabase(await loadSeed?.()));
      databases.set(path, database);
      return database;
    },
    lookUpFiles: async () => undefined,
    close: async () => undefined,
  };
}
