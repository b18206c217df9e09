import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { SqliteEngine } from '@platform/sqlite/SqliteEngine';
import initialize from '@sqlite.org/sqlite-wasm';

/** Opens a bare engine on the same kind of storage as the application's, in files of its own. */
export async function openEngine(): Promise<SqliteEngine> {
  const sqlite3 = await initialize();
  const pool = await sqlite3.installOpfsSAHPoolVfs({ name: 'engine-alone', directory: '/engine-alone' });
  // The worker's own address lies in the folder of the scripts.
  await pool.importDb('/engine.sqlite', await loadPackagedFile('../www/container.sqlite'));
  const engine = new SqliteEngine(sqlite3, new pool.OpfsSAHPoolDb('/engine.sqlite'));
  engine.execute('PRAGMA temp_store = MEMORY');
  return engine;
}
