import type { FileCall, FileOutcome } from '@platform/files/FileHost';
import type { StatementOutcome } from '@platform/sqlite/statements';
import type { PackedStatements } from './packStatements';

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
  close(): void;
}

export interface CallMessage {
  readonly id: number;
  readonly name: keyof StorageCalls;
  readonly args: readonly unknown[];
}

export type AnswerMessage =
  | { readonly id: number; readonly value: unknown }
  | { readonly id: number; readonly failure: { readonly message: string; readonly code?: number } };
