import { ResultRows } from '@platform/sqlite/ResultRows';
import type { StatementRequest } from '@platform/sqlite/statements';
import { openEngine } from '../openEngine';

const opening = openEngine();

/** Answers with the milliseconds that the statements take in one transaction, with a record for each row read. */
async function time(statements: readonly Pick<StatementRequest, 'sql' | 'params'>[]): Promise<number> {
  const engine = await opening;
  const start = performance.now();
  engine.execute('BEGIN');
  for (const { sql, params } of statements) {
    const { columns, values } = engine.execute(sql, params);
    const rows = new ResultRows(columns, values);
    Array.from({ length: rows.length }, (_, index) => rows.item(index));
  }
  engine.execute('COMMIT');
  return performance.now() - start;
}

self.addEventListener('message', ({ data }) => void time(data).then((taken) => self.postMessage(taken), reportError));
