export interface FileEntry {
  readonly path: string;
  readonly name: string;
  readonly isFolder: boolean;
  /** In bytes; 0 for a folder. */
  readonly size: number;
  readonly created: Date;
}

/** What can be done with files. Paths are absolute. A failure is a `FileError`. */
export interface FileOperations {
  /** Creates the file when it is missing. The pieces follow each other without a separator. */
  append(path: string, pieces: readonly Uint8Array[]): void;
  /** Replaces the whole file or leaves it as it was: a crash or a full disk loses nothing. */
  write(path: string, pieces: readonly Uint8Array[]): void;
  /** Fewer bytes than asked for where the file ends. */
  read(path: string, position?: number, length?: number): Uint8Array;
  copy(from: string, to: string): void;
  /** Moves a file, replacing one that is there, or a folder with its content. Either all of it moves or nothing. */
  move(from: string, to: string): void;
  /** Removes a file, or a folder with its content. */
  remove(path: string): void;
  find(path: string): FileEntry | null;
  list(folder: string): FileEntry[];
  /** Creates missing parents too; a folder that exists is fine. */
  makeFolder(path: string): void;
}

/** The asynchronous form of the operations. They run in the order in which they were called. */
export type FileStore = {
  readonly [Name in keyof FileOperations]: (
    ...args: Parameters<FileOperations[Name]>
  ) => Promise<ReturnType<FileOperations[Name]>>;
};
