import type Database from 'libsql';
import type { History } from './History';

export type Key = string | number;

export function prepareStatements(database: Database.Database) {
  const column = (sql: string) => {
    const statement = database.prepare(sql).pluck();
    return (...parameters: string[]) => statement.all(...parameters).map(String);
  };
  const change = (sql: string) => {
    const statement = database.prepare(sql);
    return (...parameters: string[]) => void statement.run(...parameters);
  };
  return {
    readOne: column('SELECT json FROM Document WHERE collection = ? AND key = ?'),
    readAll: column('SELECT json FROM Document WHERE collection = ? ORDER BY rowid'),
    readKeys: column('SELECT key FROM Document WHERE collection = ? ORDER BY key'),
    write: change('INSERT INTO Document VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET json = excluded.json'),
    delete: change('DELETE FROM Document WHERE collection = ? AND key = ?'),
  };
}

export type Statements = ReturnType<typeof prepareStatements>;

/** Rows by key. Large things get a table of their own, which nobody reads with `all`. */
export class Table<Row> {
  constructor(
    private readonly name: string,
    private readonly statements: Statements,
    private readonly history: History,
  ) {}

  get(key: Key): Readonly<Row> | undefined {
    const [json] = this.statements.readOne(this.name, String(key));
    return json === undefined ? undefined : JSON.parse(json);
  }

  /** In the order in which they came. */
  all(): Readonly<Row>[] {
    return this.statements.readAll(this.name).map((json) => JSON.parse(json));
  }

  /** Sorted as texts. This reads no row. */
  keys(): string[] {
    return this.statements.readKeys(this.name);
  }

  set(key: Key, row: Row): void {
    this.statements.write(this.name, String(key), JSON.stringify(row));
  }

  delete(key: Key): void {
    this.statements.delete(this.name, String(key));
    this.history.noteDeletion(this.name, String(key));
  }

  /** Unlike one that was deleted, the row may come back from a device. */
  forget(key: Key): void {
    this.statements.delete(this.name, String(key));
  }

  /** True also for a row that has come back since. */
  wasDeleted(key: Key): boolean {
    return this.history.wasDeleted(this.name, String(key));
  }
}
