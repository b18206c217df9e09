/*
 * Wraps the raw result of an SQL statement so that its rows can be indexed, mapped and iterated.
 */
import type { SqlResult, SqlRow } from '@platform/sqlite/SqliteBinding';
import type { IDbResultSet } from './IDbConnection';

const NOTHING_INSERTED = -1;

/** The uniform result of every statement. */
export class DbResultSet implements IDbResultSet {
  constructor(private readonly result: SqlResult) {}

  get insertId(): number {
    // `??` replaces only a missing id, so an id of 0 would still come back as 0.
    return this.result.insertId ?? NOTHING_INSERTED;
  }

  get length(): number {
    return this.result.rows.length;
  }

  get rowsAffected(): number {
    return this.result.rowsAffected;
  }

  item(index: number): SqlRow | undefined {
    return this.result.rows.item(index);
  }

  map<T>(fn: (row: SqlRow, index: number) => T): T[] {
    // Runs through the iterator below, so the rows come in index order.
    return Array.from(this, fn);
  }

  *[Symbol.iterator](): Iterator<SqlRow> {
    for (let index = 0; index < this.length; index++) yield this.item(index)!;
  }
}
