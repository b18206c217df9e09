import type { SqlRow } from './SqliteBinding';
import type { StoredValue } from './statements';

/**
 * Result rows as the worker sent them, in one flat list of values. A row is turned into a record only when it is read.
 */
export class ResultRows {
  static readonly none = new ResultRows([], []);

  constructor(
    private readonly columns: readonly string[],
    private readonly values: readonly StoredValue[],
  ) {}

  get length(): number {
    return this.columns.length ? this.values.length / this.columns.length : 0;
  }

  item(index: number): SqlRow | undefined {
    if (!(index >= 0 && index < this.length)) return undefined;
    const row: Record<string, StoredValue> = {};
    let at = index * this.columns.length;
    for (const column of this.columns) row[column] = this.values[at++]!;
    return row as SqlRow;
  }
}
