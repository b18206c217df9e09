import type { SqlValue } from './SqliteBinding';

/** The tables of the application hold no bytes; the file store does. */
export type StoredValue = SqlValue | Uint8Array;

/** How statements travel to the engine and what comes back: plain values only, so that they can cross into a worker. */
export interface StatementRequest {
  readonly sql: string;
  readonly params: readonly SqlValue[];
  /** Belongs to the open transaction, and must not run on its own if the engine has given that transaction up. */
  readonly inTransaction: boolean;
}

export interface StatementResult {
  readonly columns: readonly string[];
  /** All rows, one after the other. */
  readonly values: readonly StoredValue[];
  readonly rowsAffected: number;
  readonly insertId?: number;
}

export interface StatementFailure {
  readonly message: string;
  readonly code: number;
}

export type StatementOutcome = StatementResult | StatementFailure;

/** Runs statements in order. One that fails gives its failure as its outcome; the others still run. */
export interface StatementRunner {
  run(requests: readonly StatementRequest[]): Promise<readonly StatementOutcome[]>;
  /** The database as the bytes of its file. */
  export(): Promise<Uint8Array>;
  close(): Promise<void>;
}
