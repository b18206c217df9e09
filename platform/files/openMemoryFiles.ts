import { openMemoryEngine } from '@platform/sqlite/openMemoryDatabase';
import { createFileStore } from './createFileStore';
import { FileHost } from './FileHost';
import type { FileStore } from './FileOperations';

/** Files in the memory of this thread, for tests: the code that the worker runs, without the worker. */
export async function openMemoryFiles(): Promise<FileStore> {
  const host = new FileHost(await openMemoryEngine());
  return createFileStore(async (calls) => host.run(calls));
}
