import type { FileCall, FileOutcome } from '@platform/files/FileHost';
import type { StatementOutcome } from '@platform/sqlite/statements';
import type { PackedStatements } from './packStatements';
import type { StorageObstacle } from './StorageUnavailable';

/** What the page asks of the storage worker. */
export interface StorageCalls {
  open(): Promise<void>;
  /** False when there is no such database and none is to be created. */
  openDatabase(path: string, canCreate: boolean): boolean;
  importDatabase(path: string, content: Uint8Array): Promise<void>;
  exportDatabase(path: string): Uint8Array;
  closeDatabase(path: string): void;
  runStatements(path: string, statements: PackedStatements): readonly StatementOutcome[];
  runFiles(calls: readonly FileCall[]): Promise<readonly FileOutcome[]>;
  /**
   * Looks up whether the browser has deleted the files, as it does when the rider deletes browsing data. Open ones can
   * still be read, so what is in them is then saved in new files. An open transaction prevents that: ask again.
   */
  replaceDeletedFiles(): Promise<'there' | 'replaced' | 'busy'>;
  close(): void;
}

export interface CallMessage {
  readonly id: number;
  readonly name: keyof StorageCalls;
  readonly args: readonly unknown[];
}

export interface CallFailure {
  readonly message: string;
  readonly code?: number;
  readonly obstacle?: StorageObstacle;
}

export type AnswerMessage =
  | { readonly id: number; readonly value: unknown }
  | { readonly id: number; readonly failure: CallFailure };
