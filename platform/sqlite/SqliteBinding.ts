/** Whole numbers beyond 2^53 travel as BigInt, both ways. */
export type SqlValue = number | bigint | string | null;
export type SqlRow = Readonly<Record<string, SqlValue>>;

export interface SqlResult {
  readonly rows: { readonly length: number; item(index: number): SqlRow | undefined };
  readonly rowsAffected: number;
  /** Only when the statement inserted a row. */
  readonly insertId?: number;
}

export interface SqliteTransaction {
  executeAsync(sql: string, params?: readonly SqlValue[]): Promise<SqlResult>;
}

/**
 * One open database. Statements run first in, first out; a transaction runs alone, and what is issued outside it waits.
 * A failure carries the engine's numeric `code`.
 */
export interface SqliteHandle {
  /** The text may hold several statements; if one fails, no transaction that the text began stays open. */
  execute(sql: string, params?: readonly SqlValue[]): Promise<SqlResult>;
  /** Commits when `fn` resolves and all statements started on the transaction have ended; rolls back when `fn` rejects. */
  transaction<T>(fn: (transaction: SqliteTransaction) => Promise<T> | T): Promise<T>;
  close(): Promise<void>;
}
