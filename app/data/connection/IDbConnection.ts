import { Token } from '@app/core/container/Token';
import type { SqlRow, SqlValue } from '@platform/sqlite/SqliteBinding';

export type { SqlRow, SqlValue };

export interface IDbResultSet extends Iterable<SqlRow> {
  /** -1 when the statement inserted nothing. */
  readonly insertId: number;
  readonly length: number;
  readonly rowsAffected: number;
  item(index: number): SqlRow | undefined;
  map<T>(fn: (row: SqlRow, index: number) => T): T[];
}

export interface IDbTransaction {
  executeSql(sql: string): Promise<void>;
  executeStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet>;
  readStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet>;
}

/**
 * The only way into the local database. Statements run in the order in which they were issued. A transaction runs
 * alone: a write from outside waits for it, so no function inside a transaction awaits a write outside it.
 */
export interface IDbConnection extends IDbTransaction {
  readonly inTransaction: boolean;
  readonly isOpen: boolean;
  /** Whether repositories may wrap a batch of writes in one transaction. */
  readonly allowBatchSaving: boolean;
  close(): Promise<void>;
  repositoryReadStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet>;
  readTransaction<T>(fn: (transaction: IDbTransaction) => Promise<T> | T): Promise<T>;
  transaction<T>(fn: (transaction: IDbTransaction) => Promise<T> | T): Promise<T>;
}

export const IDbConnectionType = Token.for<IDbConnection>('IDbConnection');
