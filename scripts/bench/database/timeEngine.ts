/*
 * Times a write of all rows and a read of them directly on the engine, as the baseline that the
 * data layer's times are divided by.
 */
import { ResultRows } from '@platform/sqlite/ResultRows';
import type { SqliteEngine } from '@platform/sqlite/SqliteEngine';
import type { StoredValue } from '@platform/sqlite/statements';

export interface EngineTask {
  readonly clear: string;
  readonly insert: string;
  readonly rows: readonly (readonly StoredValue[])[];
  readonly select: string;
}

/** Milliseconds. */
export interface EngineTimes {
  readonly save: number;
  readonly read: number;
}

/** What the engine itself takes: one prepared statement for all rows, in one transaction, and a record for each row read. */
export function timeEngine(engine: SqliteEngine, { clear, insert, rows, select }: EngineTask): EngineTimes {
  // Clearing comes before the clock starts, so the timing covers the inserts and their commit.
  engine.execute(clear);
  const start = performance.now();
  engine.execute('BEGIN');
  for (const row of rows) engine.execute(insert, row);
  engine.execute('COMMIT');
  const saved = performance.now();
  const { columns, values } = engine.execute(select);
  const found = new ResultRows(columns, values);
  // Calling item for every row puts the building of records into the read time, instead of
  // stopping at the raw values.
  const records = Array.from({ length: found.length }, (_, index) => found.item(index));
  const read = performance.now();
  if (records.length !== rows.length) throw new Error(`The engine gave ${records.length} rows`);
  return { save: saved - start, read: read - saved };
}
