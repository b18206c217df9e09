/*
 * Implements the application's file operations on top of a `FileStore`, which knows only absolute
 * paths and bytes. Paths pass through `resolve` before they reach the store, and text is converted
 * on the way in by `piecesOf` and on the way out by `toText`. Errors of the store are passed on
 * unchanged, except for that of creating the root.
 */
import { FileError } from '@platform/files/FileError';
import type { FileEntry, FileStore } from '@platform/files/FileOperations';
import { foldPath } from '@platform/files/foldPath';
import { type FileChunk, type FileEncoding, type FileListing, FileSystem, ROOT_DIRECTORY } from './FileSystem';
import { toBytes, toText } from './textEncoding';

/** A long sequence of lines reaches the disk in pieces of about this many characters. */
const PIECE_LENGTH = 100_000;

export class MobileFileSystem extends FileSystem {
  constructor(private readonly store: FileStore) {
    super();
    // Calls run in order, so the root exists before the first one. If this fails, that call reports the error.
    store.makeFolder(ROOT_DIRECTORY).catch(() => undefined);
  }

  async append(path: string, content: FileChunk | Iterable<FileChunk>, encoding: FileEncoding = 'utf8'): Promise<void> {
    // The spread runs the whole sequence before the store is called. If the sequence throws or a
    // chunk cannot be decoded, the file is therefore untouched, but all the content is in memory
    // at once.
    await this.store.append(this.resolve(path), [...piecesOf(content, encoding)]);
  }

  async copyFile(from: string, to: string): Promise<void> {
    await this.store.copy(this.resolve(from), this.resolve(to));
  }

  delete(path: string): Promise<void> {
    return this.unlink(path);
  }

  async exists(path: string): Promise<boolean> {
    return (await this.store.find(this.resolve(path))) !== null;
  }

  /**
   * Names direct children only, folders included.
   */
  async getFiles(folder: string): Promise<string[]> {
    return (await this.store.list(this.resolve(folder))).map(({ path }) => path);
  }

  /**
   * Goes down into each folder and puts its files where the folder stood in the listing. Folders
   * themselves do not appear, so an empty one leaves no trace.
   */
  async readDirRecursivly(folder: string): Promise<FileListing[]> {
    const entries = await this.store.list(this.resolve(folder));
    // The entry's path is already absolute, so `resolve` leaves it alone in the nested call. The
    // folders are read side by side, and `Promise.all` keeps the order of the entries whichever
    // finishes first.
    const files = entries.map(async (entry) =>
      entry.isFolder ? this.readDirRecursivly(entry.path) : [listing(entry)],
    );
    return (await Promise.all(files)).flat();
  }

  async getFilesWithDate(folder: string): Promise<{ path: string; date: Date }[]> {
    return (await this.readDirRecursivly(folder)).map(({ path, ctime }) => ({ path, date: ctime }));
  }

  async isFile(path: string): Promise<boolean> {
    // The comparison with false matters: for a missing path the left side is undefined, and the
    // answer must be false rather than true.
    return (await this.store.find(this.resolve(path)))?.isFolder === false;
  }

  async mkdir(path: string): Promise<void> {
    await this.store.makeFolder(this.resolve(path));
  }

  async readRaw(path: string, encoding: FileEncoding = 'utf8'): Promise<Uint8Array> {
    const bytes = await this.store.read(this.resolve(path));
    // With 'base64' the result is the bytes of the Base64 text, not the file's own bytes.
    return encoding === 'utf8' ? bytes : toBytes(toText(bytes, encoding), 'utf8');
  }

  /**
   * Position and length count bytes in the file, whatever the encoding of the result.
   */
  async readOffset(path: string, length: number, position: number, encoding: FileEncoding = 'utf8'): Promise<string> {
    return toText(await this.store.read(this.resolve(path), position, length), encoding);
  }

  async read(path: string, encoding: FileEncoding = 'utf8'): Promise<string> {
    return toText(await this.store.read(this.resolve(path)), encoding);
  }

  async rename(from: string, to: string): Promise<void> {
    await this.store.move(this.resolve(from), this.resolve(to));
  }

  async unlink(path: string): Promise<void> {
    await this.store.remove(this.resolve(path));
  }

  async write(path: string, content: FileChunk | Iterable<FileChunk>, encoding: FileEncoding = 'utf8'): Promise<void> {
    await this.store.write(this.resolve(path), [...piecesOf(content, encoding)]);
  }

  async getLength(path: string): Promise<number> {
    const entry = await this.store.find(this.resolve(path));
    // `find` answers null for a missing path, so the error that other operations get from the
    // store has to be made here.
    if (!entry) throw new FileError('ENOENT', `There is nothing at ${path}`);
    return entry.size;
  }

  /**
   * Nothing given means the root. "./a//b/../c" becomes "/documents/a/c", and "../databases/x"
   * becomes "/databases/x".
   */
  resolve(path?: string | null): string {
    if (!path) return ROOT_DIRECTORY;
    return path.startsWith('/') ? path : foldPath(`${ROOT_DIRECTORY}/${path}`);
  }
}

/**
 * Groups a sequence into larger pieces, so that many short lines do not become as many separate
 * buffers for the store. A single string or array is passed as one piece of any size.
 */
function* piecesOf(content: FileChunk | Iterable<FileChunk>, encoding: FileEncoding): Iterable<Uint8Array> {
  if (typeof content === 'string' || content instanceof Uint8Array) {
    yield toBytes(content, encoding);
    return;
  }
  let chunks: Uint8Array[] = [];
  let length = 0;
  for (const chunk of content) {
    chunks.push(toBytes(chunk, encoding));
    // Counts the chunk as given, so characters for text and bytes for arrays. A piece ends only
    // after a whole chunk: 100 lines of 1,000 characters fill one exactly.
    length += chunk.length;
    if (length < PIECE_LENGTH) continue;
    yield joined(chunks);
    chunks = [];
    length = 0;
  }
  // What is left over is below the limit. An empty sequence yields nothing at all.
  if (chunks.length) yield joined(chunks);
}

function joined(chunks: readonly Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(chunks.reduce((length, chunk) => length + chunk.length, 0));
  let position = 0;
  for (const chunk of chunks) {
    whole.set(chunk, position);
    position += chunk.length;
  }
  return whole;
}

function listing({ path, name, isFolder, created }: FileEntry): FileListing {
  return { path, name, ctime: created, isFile: () => !isFolder };
}
