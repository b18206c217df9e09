import type { FileSystem } from '@app/data/files/FileSystem';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { createFileStore } from '@platform/files/createFileStore';
import { FileHost } from '@platform/files/FileHost';
import { openMemoryDatabase, openMemoryEngine } from '@platform/sqlite/openMemoryDatabase';
import type { SqliteConnection } from '@platform/sqlite/SqliteConnection';
import type { Page } from 'playwright-core';

/** SQLite's pool writes the path of each database before its content. */
const PATH_LENGTH = 512;
const HEADER_LENGTH = 4096;

/** A copy of the rider's database as it is on the device now. */
export async function copyDatabase(page: Page): Promise<SqliteConnection> {
  return openMemoryDatabase(await readFromPool(page, '/databases/container.sqlite'));
}

/** A copy of the files that the application keeps. */
export async function copyFiles(page: Page): Promise<FileSystem> {
  const host = new FileHost(await openMemoryEngine(await readFromPool(page, '/files.sqlite')));
  return new MobileFileSystem(createFileStore(async (calls) => host.run(calls)));
}

/** The application may be writing meanwhile, and half a transaction is no database. Two equal copies are whole. */
async function readFromPool(page: Page, path: string): Promise<Uint8Array> {
  for (let earlier: string | null = null; ;) {
    const content = await readOnce(page, path);
    if (content !== null && content === earlier) return new Uint8Array(Buffer.from(content, 'base64'));
    earlier = content;
  }
}

/** Gives null if the file changed in the meantime. */
function readOnce(page: Page, path: string): Promise<string | null> {
  const reading = page.evaluate(
    async ({ path, pathLength, headerLength }) => {
      const findFile = async (folder: FileSystemDirectoryHandle): Promise<File | null> => {
        for await (const entry of folder.values()) {
          const found =
            entry.kind === 'file'
              ? await (entry as FileSystemFileHandle).getFile()
              : await findFile(entry as FileSystemDirectoryHandle);
          if (!found) continue;
          const [name] = (await found.slice(0, pathLength).text()).split('\0');
          if (name === path || entry.kind === 'directory') return found;
        }
        return null;
      };
      const file = await findFile(await navigator.storage.getDirectory());
      if (!file) throw new Error(`${path} is not on the device`);
      const reader = new FileReader();
      const read = new Promise((resolve) => reader.addEventListener('loadend', resolve));
      reader.readAsDataURL(file.slice(headerLength));
      await read;
      if (reader.error) throw reader.error;
      return (reader.result as string).split(',')[1]!;
    },
    { path, pathLength: PATH_LENGTH, headerLength: HEADER_LENGTH },
  );
  return reading.catch((failure: unknown) => {
    if (String(failure).includes('NotReadableError')) return null;
    throw failure;
  });
}
