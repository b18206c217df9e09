/*
 * Compiles SQL text, binds the parameters, steps through the rows and gives back plain values. A
 * text with a single statement stays compiled for the next time; one with several is compiled and
 * run piece by piece in `runScript`. Both ways meet in `runPrepared`, which adds change counts and
 * the insert id for statements that write. `run` turns failures into outcomes, so the remaining
 * requests still get their turn. Strings on their way in share the one buffer of `WasmText`, so an
 * address from it must be used up before the next string is written.
 */
import type { Database, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { DISK_FULL, MISUSE, SqliteError } from './SqliteError';
import type { StatementOutcome, StatementRequest, StatementResult, StoredValue } from './statements';
import { WasmText } from './WasmText';

/**
 * A compiled statement in the engine's memory. Whoever holds it must finalize it exactly once: the
 * `prepared` map for kept ones, `runOnce` for those of a script.
 */
interface Prepared {
  readonly pointer: number;
  readonly parameterCount: number;
  readonly columnCount: number;
  readonly isReadOnly: boolean;
  /** A statement that asks for the last inserted row id must find the true one. */
  readonly readsInsertId: boolean;
  columns: readonly string[] | null;
  /** How often the engine had compiled the statement anew when `columns` was read: a changed table may change them. */
  compilations: number;
}

/** The engine's functions that return a plain number. */
type PlainFunction =
  | 'bind_blob'
  | 'bind_double'
  | 'bind_int'
  | 'bind_int64'
  | 'bind_null'
  | 'bind_parameter_count'
  | 'bind_text'
  | 'changes'
  | 'column_blob'
  | 'column_bytes'
  | 'column_count'
  | 'column_double'
  | 'column_name'
  | 'column_text'
  | 'column_type'
  | 'errmsg'
  | 'finalize'
  | 'get_autocommit'
  | 'prepare_v3'
  | 'reset'
  | 'set_last_insert_rowid'
  | 'step'
  | 'stmt_readonly'
  | 'stmt_status'
  | 'total_changes';

type EngineFunctions = {
  sqlite3_column_int64(statement: number, column: number): bigint;
  sqlite3_last_insert_rowid(database: number): bigint;
} & Record<`sqlite3_${PlainFunction}`, (...args: (number | bigint)[]) => number>;

const OK = 0;
const ERROR = 1;
const IO_ERROR = 10;
const RANGE = 25;
const ROW = 100;
const DONE = 101;
const INTEGER = 1;
const FLOAT = 2;
const BLOB = 4;
const NULL = 5;
/**
 * Tells the engine to copy bound bytes before the call returns, because their memory is reused or
 * freed right afterwards.
 */
const COPY = -1;
const KEEP_PREPARED = 1;
const COMPILATIONS = 5;

const PREPARED_LIMIT = 500;
/**
 * The smallest 64-bit integer, set as the last row id before a write. If it is still there
 * afterwards, the statement inserted no row.
 */
const NOTHING_INSERTED = -(2n ** 63n);
const NO_COLUMNS: readonly string[] = [];
/**
 * Shared by many results, so it must not be changed; `stepWriting` spreads it into a new object.
 */
const EMPTY_RESULT: StatementResult = { columns: NO_COLUMNS, values: [], rowsAffected: 0 };

/**
 * Runs statements on one open database, synchronously. It calls the engine's C functions directly: the library's
 * object layer costs several times as much for every value.
 */
export class SqliteEngine {
  private readonly c: EngineFunctions;
  private readonly text: WasmText;
  private readonly db: number;
  /** Where the engine puts the addresses of a compiled statement and of the text that follows it. */
  private readonly compiled: number;
  private readonly prepared = new Map<string, Prepared>();
  /** Why the engine gave up the open transaction by itself, as it does when the disk is full. */
  private transactionLost: SqliteError | null = null;

  constructor(
    private readonly sqlite3: Sqlite3Static,
    private readonly database: Database,
    /** SQLite reports every failed write as an I/O error. This asks the storage whether the cause is a full disk. */
    private readonly isDiskFull: () => boolean = () => false,
  ) {
    this.c = sqlite3.wasm.exports;
    this.text = new WasmText(sqlite3);
    this.db = database.pointer as number;
    // Two addresses of four bytes: the statement at 0, the rest of the text at 4.
    this.compiled = sqlite3.wasm.alloc(8);
  }

  run(requests: readonly StatementRequest[]): StatementOutcome[] {
    return requests.map((request) => {
      try {
        return this.runRequest(request);
      } catch (failure) {
        const { message, code = ERROR } = failure as SqliteError;
        return { message, code };
      }
    });
  }

  /** False while a transaction is open. */
  isAutocommit(): boolean {
    return this.c.sqlite3_get_autocommit(this.db) !== 0;
  }

  export(): Uint8Array<ArrayBuffer> {
    return this.sqlite3.capi.sqlite3_js_db_export(this.database);
  }

  close(): void {
    // These were compiled past the library's database object, so they are finalized here. One left
    // over would keep the database from closing completely.
    for (const statement of this.prepared.values()) this.c.sqlite3_finalize(statement.pointer);
    this.prepared.clear();
    this.database.close();
  }

  private runRequest({ sql, params, inTransaction }: StatementRequest): StatementResult {
    if (!inTransaction) {
      // BEGIN arrives this way too, so the cause of an earlier loss is not blamed on a new
      // transaction.
      this.transactionLost = null;
      return this.execute(sql, params);
    }
    // Without this check, a statement whose transaction is gone would run by itself and be stored
    // at once.
    if (this.isAutocommit()) throw this.noTransaction();
    try {
      return this.execute(sql, params);
    } catch (failure) {
      // Autocommit was off before the statement, so if it is on after a failure, the engine has
      // rolled back. Later statements and the COMMIT then report this cause: after a full disk
      // they fail with code 13 too, not with `MISUSE`.
      if (this.isAutocommit()) this.transactionLost = failure as SqliteError;
      throw failure;
    }
  }

  private noTransaction(): SqliteError {
    const cause = this.transactionLost;
    return cause
      ? new SqliteError(`The transaction was undone after a failure: ${cause.message}`, cause.code)
      : new SqliteError('The transaction has already ended', MISUSE);
  }

  /** Runs one statement, or all statements of a text and gives the result of the last. */
  execute(sql: string, params: readonly StoredValue[] = []): StatementResult {
    const known = this.prepared.get(sql);
    if (known) return this.runPrepared(known, params);

    const readsInsertId = /last_insert_rowid/i.test(sql);
    const start = this.text.write(sql);
    const end = start + this.text.length;
    const { statement, next } = this.prepare(start, end, readsInsertId);
    // The rest may be blanks and semicolons, as in `SELECT 1; `. A trailing comment counts as more
    // text and takes the way through `runScript`, which gives the same result but keeps nothing
    // compiled.
    if (statement && isBlank(this.text.read(next, end - next))) {
      this.keep(sql, statement);
      return this.runPrepared(statement, params);
    }
    if (statement) this.c.sqlite3_finalize(statement.pointer);
    return this.runScript(sql, params, readsInsertId);
  }

  /** If one of the statements fails, a transaction that the text began is undone. */
  private runScript(sql: string, params: readonly StoredValue[], readsInsertId: boolean): StatementResult {
    const wasOutside = this.isAutocommit();
    // The script needs memory of its own: binding a string parameter overwrites the buffer of
    // `this.text` while later statements are still to be compiled.
    const [start, length] = this.sqlite3.wasm.allocCString(sql, true);
    let result = EMPTY_RESULT;
    let used = 0;
    try {
      for (let at = start; at < start + length;) {
        // Compiled only after the statement before it has run, so that an INSERT can follow the
        // CREATE TABLE it depends on.
        const { statement, next } = this.prepare(at, start + length, readsInsertId);
        if (statement) {
          // Parameters are dealt out in order: if the first statement takes two and the second
          // one, `[a, b, c]` is split into `[a, b]` and `[c]`. Too few make `runPrepared` throw at
          // the statement that lacks them.
          result = this.runOnce(statement, params.slice(used, used + statement.parameterCount));
          used += statement.parameterCount;
        }
        // The engine reads no further than a NUL character.
        if (next === at) break;
        at = next;
      }
      if (used !== params.length) throw wrongParameterCount(used, params.length);
      return result;
    } catch (failure) {
      // A transaction that was open before the text is left to whoever began it.
      if (wasOutside && !this.isAutocommit()) this.execute('ROLLBACK');
      throw failure;
    } finally {
      this.sqlite3.wasm.dealloc(start);
    }
  }

  private runOnce(statement: Prepared, params: readonly StoredValue[]): StatementResult {
    try {
      return this.runPrepared(statement, params);
    } finally {
      this.c.sqlite3_finalize(statement.pointer);
    }
  }

  /** Compiles the first statement between two addresses. Blanks and comments compile to none. */
  private prepare(start: number, end: number, readsInsertId: boolean): { statement: Prepared | null; next: number } {
    const { c, compiled } = this;
    // The length includes the closing NUL, which spares the engine a copy of the text.
    const code = c.sqlite3_prepare_v3(this.db, start, end - start + 1, KEEP_PREPARED, compiled, compiled + 4);
    if (code !== OK) throw this.failure(code);
    const pointer = this.sqlite3.wasm.peek32(compiled) as number;
    const next = this.sqlite3.wasm.peek32(compiled + 4) as number;
    if (!pointer) return { statement: null, next };
    const statement: Prepared = {
      pointer,
      parameterCount: c.sqlite3_bind_parameter_count(pointer),
      columnCount: c.sqlite3_column_count(pointer),
      isReadOnly: c.sqlite3_stmt_readonly(pointer) !== 0,
      readsInsertId,
      columns: null,
      compilations: 0,
    };
    return { statement, next };
  }

  private keep(sql: string, statement: Prepared): void {
    if (this.prepared.size >= PREPARED_LIMIT) {
      // A map iterates in the order of insertion, so this drops the statement compiled first,
      // however often it is used.
      const [oldest, { pointer }] = this.prepared.entries().next().value!;
      this.prepared.delete(oldest);
      this.c.sqlite3_finalize(pointer);
    }
    this.prepared.set(sql, statement);
  }

  private runPrepared(statement: Prepared, params: readonly StoredValue[]): StatementResult {
    // Resetting a statement keeps its bindings, so a missing parameter would silently take the
    // value of the previous run.
    if (params.length !== statement.parameterCount) throw wrongParameterCount(statement.parameterCount, params.length);
    for (let index = 0; index < params.length; index++) this.bind(statement.pointer, index + 1, params[index]!);
    return statement.isReadOnly ? this.step(statement) : this.stepWriting(statement);
  }

  private stepWriting(statement: Prepared): StatementResult {
    const { c, db } = this;
    const changesBefore = c.sqlite3_total_changes(db);
    const previousId = c.sqlite3_last_insert_rowid(db);
    // An UPDATE of three rows leaves the marker in place and so reports `rowsAffected` 3 without
    // an `insertId`.
    if (!statement.readsInsertId) c.sqlite3_set_last_insert_rowid(db, NOTHING_INSERTED);
    let insertId = NOTHING_INSERTED;
    let result: StatementResult;
    try {
      result = this.step(statement);
    } finally {
      insertId = c.sqlite3_last_insert_rowid(db);
      // Puts the earlier id back, also after a failure, so that a later `last_insert_rowid()` does
      // not see the marker.
      if (insertId === NOTHING_INSERTED) c.sqlite3_set_last_insert_rowid(db, previousId);
    }
    // Statements that change the schema leave the count of the previous write in place.
    const rowsAffected = c.sqlite3_total_changes(db) === changesBefore ? 0 : c.sqlite3_changes(db);
    const inserted = rowsAffected > 0 && insertId !== NOTHING_INSERTED;
    return inserted ? { ...result, rowsAffected, insertId: Number(insertId) } : { ...result, rowsAffected };
  }

  private step(statement: Prepared): StatementResult {
    const { c } = this;
    const { pointer, columnCount } = statement;
    const values: StoredValue[] = [];
    try {
      let code = c.sqlite3_step(pointer);
      // Read after the first step, because that step may compile the statement anew for a changed
      // table. A query without rows still gets its column names.
      const columns = code === ROW || columnCount > 0 ? this.columnsOf(statement) : NO_COLUMNS;
      for (; code === ROW; code = c.sqlite3_step(pointer)) {
        // Rows lie flat, one after the other: with two columns, row 3 starts at index 6, counting
        // rows from 0.
        for (let column = 0; column < columns.length; column++) values.push(this.read(pointer, column));
      }
      if (code !== DONE) throw this.failure(code);
      return columns.length ? { columns, values, rowsAffected: 0 } : EMPTY_RESULT;
    } finally {
      // Needed after failures as well: a statement that is not reset cannot be bound again and may
      // keep its read lock. The error text has been fetched by then.
      c.sqlite3_reset(pointer);
    }
  }

  private columnsOf(statement: Prepared): readonly string[] {
    const { c } = this;
    const { pointer } = statement;
    const compilations = c.sqlite3_stmt_status(pointer, COMPILATIONS, 0);
    if (statement.columns && statement.compilations === compilations) return statement.columns;
    statement.compilations = compilations;
    // Counts the columns again: after an added column, a kept `SELECT *` has more than
    // `columnCount` says.
    statement.columns = Array.from({ length: c.sqlite3_column_count(pointer) }, (_, column) =>
      this.cText(c.sqlite3_column_name(pointer, column)),
    );
    return statement.columns;
  }

  private bind(statement: number, position: number, value: StoredValue): void {
    const code = this.bindValue(statement, position, value);
    if (code !== OK) throw this.failure(code);
  }

  private bindValue(statement: number, position: number, value: StoredValue): number {
    const { c, text } = this;
    if (value === null) return c.sqlite3_bind_null(statement, position);
    if (typeof value === 'string') {
      const address = text.write(value);
      // `write` has to come first, as it sets `text.length`. The length is in bytes, not in
      // characters.
      return c.sqlite3_bind_text(statement, position, address, text.length, COPY);
    }
    if (typeof value === 'number') {
      // Holds for 32-bit integers. 3,000,000,000 wraps to a negative number and goes on to the
      // 64-bit binding; 0.5 ends up as a double.
      if ((value | 0) === value) return c.sqlite3_bind_int(statement, position, value);
      if (Number.isSafeInteger(value)) return c.sqlite3_bind_int64(statement, position, BigInt(value));
      return c.sqlite3_bind_double(statement, position, value);
    }
    if (typeof value === 'bigint') {
      // `asIntN` wraps what exceeds 64 bits: 2n ** 63n becomes -(2n ** 63n), differs from the
      // value and is refused.
      if (BigInt.asIntN(64, value) !== value) throw new SqliteError(`${value} does not fit into a column`, RANGE);
      return c.sqlite3_bind_int64(statement, position, value);
    }
    if (value instanceof Uint8Array) return this.bindBytes(statement, position, value);
    throw new SqliteError(`Parameter ${position} is neither number, text nor null: ${typeof value}`, MISUSE);
  }

  private bindBytes(statement: number, position: number, bytes: Uint8Array): number {
    const { wasm } = this.sqlite3;
    const address = wasm.allocFromTypedArray(bytes);
    try {
      return this.c.sqlite3_bind_blob(statement, position, address, bytes.length, COPY);
    } finally {
      wasm.dealloc(address);
    }
  }

  private read(statement: number, column: number): StoredValue {
    const { c } = this;
    const type = c.sqlite3_column_type(statement, column);
    if (type === NULL) return null;
    if (type === FLOAT) return c.sqlite3_column_double(statement, column);
    if (type === INTEGER) {
      // Reading a double avoids a `bigint` for ordinary numbers. 2 ** 53 + 1 would be rounded to 2
      // ** 53, which is no safe integer, so it is read again exactly, as a `bigint`.
      const value = c.sqlite3_column_double(statement, column);
      return Number.isSafeInteger(value) ? value : c.sqlite3_column_int64(statement, column);
    }
    if (type === BLOB) {
      const address = c.sqlite3_column_blob(statement, column);
      // `slice` copies the bytes, since the engine may reuse their memory at the next step or
      // reset.
      return this.sqlite3.wasm.heap8u().slice(address, address + c.sqlite3_column_bytes(statement, column));
    }
    // All that is left is text. It is fetched before its size, so that the size counts the bytes
    // of the UTF-8 form.
    const address = c.sqlite3_column_text(statement, column);
    return this.text.read(address, c.sqlite3_column_bytes(statement, column));
  }

  private cText(address: number): string {
    return this.sqlite3.wasm.cstrToJs(address) ?? '';
  }

  private failure(code: number): SqliteError {
    // The low byte of an extended code is the primary one: 2067, a broken unique constraint,
    // becomes 19.
    const primaryCode = code & 0xff;
    if (primaryCode === IO_ERROR && this.isDiskFull()) return new SqliteError('The disk is full', DISK_FULL);
    return new SqliteError(this.cText(this.c.sqlite3_errmsg(this.db)), primaryCode);
  }
}

function isBlank(sql: string): boolean {
  return /^[\s;]*$/.test(sql);
}

function wrongParameterCount(expected: number, given: number): SqliteError {
  return new SqliteError(`The statement takes ${expected} parameters, ${given} were given`, RANGE);
}
