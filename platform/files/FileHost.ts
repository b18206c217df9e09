import type { SqliteEngine } from '@platform/sqlite/SqliteEngine';
import { DISK_FULL, type SqliteError } from '@platform/sqlite/SqliteError';
import { FileError, type FileErrorCode } from './FileError';
import type { FileOperations } from './FileOperations';
import { FileTree } from './FileTree';

/** One call as it travels to the worker. */
export type FileCall = {
  [Name in keyof FileOperations]: { readonly operation: Name; readonly args: Parameters<FileOperations[Name]> };
}[keyof FileOperations];

export type FileOutcome =
  | { readonly value: unknown }
  | { readonly failure: { readonly code: FileErrorCode; readonly message: string } };

/** How many bytes are flushed at once. */
const FLUSHED_TOGETHER = 1_000_000;

/** Runs file calls. Those that arrive together are flushed to the disk together, and only then reported as done. */
export class FileHost {
  private readonly tree: FileTree;

  constructor(private readonly engine: SqliteEngine) {
    this.tree = new FileTree(engine);
  }

  /** Calls `giveWay` before each megabyte of a batch, so that nothing else waits for the files of a whole synchronisation. */
  async run(calls: readonly FileCall[], giveWay = async () => {}): Promise<FileOutcome[]> {
    const outcomes: FileOutcome[] = [];
    for (let start = 0, end = 0; start < calls.length; start = end) {
      if (calls.length > 1) await giveWay();
      for (let size = 0; end < calls.length && size < FLUSHED_TOGETHER; end++) size += sizeOf(calls[end]!);
      outcomes.push(...this.runTogether(calls.slice(start, end)));
    }
    return outcomes;
  }

  close(): void {
    this.engine.close();
  }

  private runTogether(calls: readonly FileCall[]): FileOutcome[] {
    try {
      this.engine.execute('BEGIN');
      const outcomes = calls.map((call) => this.runAlone(call));
      this.engine.execute('COMMIT');
      return outcomes;
    } catch (failure) {
      if (!this.engine.isAutocommit()) this.engine.execute('ROLLBACK');
      // If the batch fails, each call is retried alone, so that one oversized write does not fail the others.
      if (calls.length > 1) return calls.flatMap((call) => this.runTogether([call]));
      return [describe(failure as Error)];
    }
  }

  /** A failing call rolls back its own changes and no others. */
  private runAlone({ operation, args }: FileCall): FileOutcome {
    this.engine.execute('SAVEPOINT call');
    try {
      const value = (this.tree[operation] as (...args: unknown[]) => unknown)(...args);
      this.engine.execute('RELEASE call');
      return { value };
    } catch (failure) {
      if (!(failure instanceof FileError)) throw failure;
      this.engine.execute('ROLLBACK TO call');
      this.engine.execute('RELEASE call');
      return describe(failure);
    }
  }
}

function sizeOf({ operation, args }: FileCall): number {
  return operation === 'write' || operation === 'append' ? args[1].reduce((sum, { length }) => sum + length, 0) : 0;
}

function describe(failure: Error): FileOutcome {
  const { message } = failure;
  if (failure instanceof FileError) return { failure: { code: failure.code, message } };
  return { failure: { code: (failure as SqliteError).code === DISK_FULL ? 'ENOSPC' : 'EIO', message } };
}
