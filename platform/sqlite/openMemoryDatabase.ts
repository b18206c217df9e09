import initialize, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { SqliteConnection } from './SqliteConnection';
import { SqliteEngine } from './SqliteEngine';

/** In bytes. The engine can take eight times as much, and gives nothing back while one of its databases is in use. */
const FULL = 2 ** 28;

let loading: Promise<Sqlite3Static> | null = null;

/** One engine serves many databases. A full one is left to them, and goes away with the last. */
async function engineWithSpace(): Promise<Sqlite3Static> {
  const sqlite3 = await (loading ??= initialize());
  return sqlite3.wasm.heap8u().length < FULL ? sqlite3 : (loading = initialize());
}

/**
 * A database of its own in the memory of this thread, for tests and for the build: the engine that the worker runs,
 * without the worker. It starts empty, or with the content of an exported one.
 */
export async function openMemoryDatabase(content?: Uint8Array): Promise<SqliteConnection> {
  const engine = await openMemoryEngine(content);
  return new SqliteConnection({
    run: async (requests) => engine.run(requests),
    export: async () => engine.export(),
    close: async () => engine.close(),
  });
}

export async function openMemoryEngine(content?: Uint8Array): Promise<SqliteEngine> {
  const sqlite3 = await engineWithSpace();
  const database = new sqlite3.oo1.DB(':memory:');
  if (content) {
    const { SQLITE_DESERIALIZE_FREEONCLOSE, SQLITE_DESERIALIZE_RESIZEABLE } = sqlite3.capi;
    const code = sqlite3.capi.sqlite3_deserialize(
      database.pointer!,
      'main',
      sqlite3.wasm.allocFromTypedArray(content),
      content.length,
      content.length,
      SQLITE_DESERIALIZE_FREEONCLOSE | SQLITE_DESERIALIZE_RESIZEABLE,
    );
    database.checkRc(code);
  }
  return new SqliteEngine(sqlite3, database);
}
