/*
 * Runs SQL on an open handle and wraps each raw result in a DbResultSet. Statements issued on the
 * connection itself go through `run`, which repeats those that failed with code 0. Statements
 * inside a transaction use the executor that the handle supplies, so they are neither repeated nor
 * logged here, and their failure goes straight to the transaction's function.
 */
import { delay } from '@app/core/tools/timing';
import type { SqliteHandle, SqlResult, SqlValue } from '@platform/sqlite/SqliteBinding';
import { DbResultSet } from './DbResultSet';
import type { IDbConnection, IDbResultSet, IDbTransaction } from './IDbConnection';

const RETRIES = 17;
const RETRY_PAUSE = 250;
/** This error code means that the statement never reached the engine, so it is safe to run again. */
const NOT_RUN = 0;

/** The connection over a database that the launch has opened. */
export class MobileDbConnection implements IDbConnection {
  readonly allowBatchSaving = true;
  private open = true;
  private transactionRuns = false;

  constructor(private readonly handle: SqliteHandle) {}

  get inTransaction(): boolean {
    return this.transactionRuns;
  }

  get isOpen(): boolean {
    return this.open;
  }

  async close(): Promise<void> {
    // Set before the wait, so `isOpen` is already false while the handle is closing.
    this.open = false;
    await this.handle.close();
  }

  async executeSql(sql: string): Promise<void> {
    await this.run(sql);
  }

  async executeStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet> {
    return new DbResultSet(await this.run(sql, params));
  }

  readStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet> {
    return this.executeStatement(sql, params);
  }

  repositoryReadStatement(sql: string, params?: readonly SqlValue[]): Promise<IDbResultSet> {
    return this.executeStatement(sql, params);
  }

  readTransaction<T>(fn: (transaction: IDbTransaction) => Promise<T> | T): Promise<T> {
    return this.transaction(fn);
  }

  transaction<T>(fn: (transaction: IDbTransaction) => Promise<T> | T): Promise<T> {
    return this.handle.transaction(async ({ executeAsync }) => {
      const execute = async (sql: string, params?: readonly SqlValue[]) =>
        new DbResultSet(await executeAsync(sql, params));
      // Set only once the handle calls back, so a transaction that still waits for its turn does
      // not count as running.
      this.transactionRuns = true;
      try {
        // Without `await` the `finally` block would clear the flag while `fn` is still working.
        return await fn({
          executeSql: async (sql) => void (await executeAsync(sql)),
          executeStatement: execute,
          readStatement: execute,
        });
      } finally {
        this.transactionRuns = false;
      }
    });
  }

  private async run(sql: string, params?: readonly SqlValue[]): Promise<SqlResult> {
    for (let retries = 0; ; retries++) {
      try {
        // `await` keeps a rejection inside this `try`; a bare return would skip the repeats.
        return await this.handle.execute(sql, params);
      } catch (failure) {
        // oxlint-disable-next-line no-console -- The caller logs the failure, unless another attempt succeeds.
        console.error('db exec caught error', failure);
        // `retries` is 17 on the 18th attempt, so that failure is thrown after 17 pauses, or 4250
        // ms. Any other code is thrown at once.
        if ((failure as { code?: unknown }).code !== NOT_RUN || retries === RETRIES) throw failure;
        await delay(RETRY_PAUSE);
      }
    }
  }
}
