/**
 * Every file of the application lies below this folder. It is not the root, so that "../databases/" leads to a folder
 * beside it.
 */
export const ROOT_DIRECTORY = '/documents';

export type FileEncoding = 'utf8' | 'base64';

/** Text in the encoding that is passed with it, or bytes, which are kept as they are. */
export type FileChunk = string | Uint8Array;

export interface FileListing {
  /** Absolute. */
  readonly path: string;
  readonly name: string;
  readonly ctime: Date;
  isFile(): boolean;
}

/**
 * The files of the application. A path is absolute or relative to `ROOT_DIRECTORY`. Operations run in the order in
 * which they were called, and each happens as a whole or not at all. What fails rejects with an error whose `code`
 * says why: 'ENOENT' when nothing is there, 'ENOSPC' when the disk is full.
 */
export abstract class FileSystem {
  static readonly encoding = 'utf8';
  readonly encoding = FileSystem.encoding;

  abstract append(path: string, content: FileChunk | Iterable<FileChunk>, encoding?: FileEncoding): Promise<void>;
  abstract copyFile(from: string, to: string): Promise<void>;
  abstract delete(path: string): Promise<void>;
  abstract exists(path: string): Promise<boolean>;
  abstract getFiles(folder: string): Promise<string[]>;
  abstract readDirRecursivly(folder: string): Promise<FileListing[]>;
  abstract getFilesWithDate(folder: string): Promise<{ path: string; date: Date }[]>;
  abstract isFile(path: string): Promise<boolean>;
  abstract mkdir(path: string): Promise<void>;
  abstract readRaw(path: string, encoding?: FileEncoding): Promise<Uint8Array>;
  abstract readOffset(path: string, length: number, position: number, encoding?: FileEncoding): Promise<string>;
  abstract read(path: string, encoding?: FileEncoding): Promise<string>;
  abstract rename(from: string, to: string): Promise<void>;
  abstract unlink(path: string): Promise<void>;
  abstract write(path: string, content: FileChunk | Iterable<FileChunk>, encoding?: FileEncoding): Promise<void>;
  abstract getLength(path: string): Promise<number>;
  abstract resolve(path?: string | null): string;
}
