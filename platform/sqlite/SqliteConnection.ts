/*
 * Every call passes through `inTurn`, which starts it at once, queues it behind an open
 * transaction, or refuses it after `close`. Statements go through one batcher to the runner, and
 * outcomes that carry a message become rejected promises. A transaction sends BEGIN, runs the
 * callback, then sends COMMIT or ROLLBACK, and `endTransaction` lets the queue go on.
 */
import { CallBatcher } from './CallBatcher';
import { ResultRows } from './ResultRows';
import type { SqliteHandle, SqliteTransaction, SqlResult, SqlValue } from './SqliteBinding';
import { MISUSE, SqliteError } from './SqliteError';
import type { StatementOutcome, StatementRequest, StatementRunner } from './statements';

const LONG_WAIT = 10_000;

/** Runs statements in the order in which they were issued, on top of any `StatementRunner`. */
export class SqliteConnection implements SqliteHandle {
  private readonly statements: CallBatcher<StatementRequest, StatementOutcome>;
  private transactionIsOpen = false;
  /** Statements that were issued outside the open transaction wait here until it ends. */
  private readonly held: (() => void)[] = [];
  private closing: Promise<void> | null = null;

  constructor(private readonly runner: StatementRunner) {
    this.statements = new CallBatcher((requests) => runner.run(requests));
  }

  get isInTransaction(): boolean {
    return this.transactionIsOpen;
  }

  execute(sql: string, params: readonly SqlValue[] = []): Promise<SqlResult> {
    return this.inTurn(() => this.send(sql, params, false));
  }

  transaction<T>(fn: (transaction: SqliteTransaction) => Promise<T> | T): Promise<T> {
    return this.inTurn(() => {
      // Set before anything is awaited, so that a call made right after this one is already held
      // back.
      this.transactionIsOpen = true;
      const watch = setTimeout(() => this.warnOfDeadlock(), LONG_WAIT);
      return this.runTransaction(fn).finally(() => {
        clearTimeout(watch);
        this.endTransaction();
      });
    });
  }

  /** The database as the bytes of its file: a seed, or a copy to open under another name. */
  export(): Promise<Uint8Array> {
    return this.inTurn(async () => {
      // The export goes straight to the runner, past the batcher, so statements issued earlier
      // have to be through first.
      await this.statements.idle();
      return this.runner.export();
    });
  }

  close(): Promise<void> {
    // A second call shares this promise. Calls already in `held` still run, since they no longer
    // pass the check in `inTurn`.
    this.closing ??= this.inTurn(async () => {
      await this.statements.idle();
      await this.runner.close();
    });
    return this.closing;
  }

  private inTurn<T>(start: () => Promise<T>): Promise<T> {
    if (this.closing) return Promise.reject(new SqliteError('The database is closed', MISUSE));
    if (!this.transactionIsOpen) return start();
    return new Promise((resolve) => {
      this.held.push(() => resolve(start()));
    });
  }

  private endTransaction(): void {
    this.transactionIsOpen = false;
    // A held transaction raises the flag again as it starts, which stops the loop. With A,
    // transaction B and C waiting, A and B start now, and C when B ends.
    while (!this.transactionIsOpen && this.held.length) this.held.shift()!();
  }

  private warnOfDeadlock(): void {
    if (this.held.length)
      console.warn('Others wait long for a transaction. Does it await a statement from outside itself?');
  }

  private async runTransaction<T>(fn: (transaction: SqliteTransaction) => Promise<T> | T): Promise<T> {
    // Sent as an outside statement: the engine refuses those marked `inTransaction` while none is
    // open.
    await this.send('BEGIN', [], false);
    let hasEnded = false;
    const transaction: SqliteTransaction = {
      executeAsync: (sql, params = []) =>
        hasEnded
          ? Promise.reject(new SqliteError(`The transaction has already ended: ${sql}`, MISUSE))
          : this.send(sql, params, true),
    };
    try {
      const value = await Promise.resolve(transaction).then(fn);
      // Set before COMMIT is sent, so that a statement the callback left for later is rejected
      // instead of running on its own after the commit.
      hasEnded = true;
      await this.send('COMMIT', [], true);
      return value;
    } catch (failure) {
      hasEnded = true;
      // It fails only when the engine has undone the transaction by itself.
      await this.send('ROLLBACK', [], true).catch(() => undefined);
      throw failure;
    }
  }

  private async send(sql: string, params: readonly SqlValue[], inTransaction: boolean): Promise<SqlResult> {
    refuseUnstorable(params);
    const outcome = await this.statements.call({ sql, params, inTransaction });
    // Failures arrive as plain values, told apart by their `message`, and become errors again
    // here.
    if ('message' in outcome) throw new SqliteError(outcome.message, outcome.code);
    const { columns, values, rowsAffected, insertId } = outcome;
    const rows = columns.length ? new ResultRows(columns, values) : ResultRows.none;
    return insertId === undefined ? { rows, rowsAffected } : { rows, rowsAffected, insertId };
  }
}

/** A value that cannot be posted to the worker would fail its whole batch, so it is refused up front. */
function refuseUnstorable(params: readonly unknown[]): void {
  for (const value of params) {
    const type = typeof value;
    if (type !== 'number' && type !== 'string' && type !== 'bigint' && value !== null) {
      throw new SqliteError(`A parameter is neither number, text nor null: ${type}`, MISUSE);
    }
  }
}
