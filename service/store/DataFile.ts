import { mkdir, open, readFile, rename, writeFile, type FileHandle } from 'node:fs/promises';
import { dirname } from 'node:path';
import { Table } from './Table';

interface Entry {
  readonly table: string;
  readonly key: string;
  /** Absent when the row was deleted. */
  readonly row?: unknown;
}

/**
 * Keeps all tables in memory and in one file of JSON lines. Each change is appended; when most lines are outdated, the
 * file is replaced as a whole at the next start. Without a path nothing outlives the process.
 */
export class DataFile {
  private readonly tables = new Map<string, Table<unknown>>();
  private pending: Entry[] = [];
  private writing: Promise<void> = Promise.resolve();
  private file: FileHandle | null = null;
  private mustRewrite = false;

  private constructor(private readonly path: string | null) {}

  static async open(path: string | null): Promise<DataFile> {
    const data = new DataFile(path);
    if (path) {
      await mkdir(dirname(path), { recursive: true });
      await data.read(path);
      await data.save();
    }
    return data;
  }

  table<Row>(name: string): Table<Row> {
    let table = this.tables.get(name);
    if (!table) {
      table = new Table((key, row) => this.pending.push({ table: name, key, row }));
      this.tables.set(name, table);
    }
    return table as Table<Row>;
  }

  /** Settles when everything changed so far is in the file. After a failure the next call writes all of it again. */
  save(): Promise<void> {
    this.writing = this.writing.then(
      () => this.write(),
      () => this.write(),
    );
    return this.writing;
  }

  async close(): Promise<void> {
    await this.save();
    await this.file?.close();
    this.file = null;
  }

  private async read(path: string): Promise<void> {
    const text = await readFile(path, 'utf8').catch((failure: NodeJS.ErrnoException) => {
      if (failure.code === 'ENOENT') return '';
      throw failure;
    });
    const lines = text.split('\n');
    // What follows the last line end is a change that was cut off while it was written: nobody was told that it is kept.
    const isCutOff = lines.pop() !== '';
    for (const [position, line] of lines.entries()) {
      const { table, key, row } = readEntry(line, `${path}, line ${position + 1}`);
      if (row === undefined) this.table(table).delete(key);
      else this.table(table).set(key, row);
    }
    this.pending = [];
    this.mustRewrite = isCutOff || lines.length > 2 * [...this.allEntries()].length + 100;
  }

  private async write(): Promise<void> {
    const changes = this.pending;
    this.pending = [];
    if (!this.path || (changes.length === 0 && !this.mustRewrite)) return;
    const rewrites = this.mustRewrite;
    this.mustRewrite = true;
    if (rewrites) await this.replace(this.path);
    else await this.append(this.path, changes);
    this.mustRewrite = false;
  }

  private async append(path: string, changes: readonly Entry[]): Promise<void> {
    this.file ??= await open(path, 'a', 0o600);
    await this.file.appendFile([...toLines(changes)].join(''));
  }

  private async replace(path: string): Promise<void> {
    const fresh = await open(`${path}.new`, 'w', 0o600);
    try {
      await writeFile(fresh, toLines(this.allEntries()));
      await fresh.sync();
    } finally {
      await fresh.close();
    }
    await this.file?.close();
    this.file = null;
    await rename(`${path}.new`, path);
  }

  private *allEntries(): Iterable<Entry> {
    for (const [name, table] of this.tables) {
      for (const [key, row] of table.entries()) yield { table: name, key, row };
    }
  }
}

function* toLines(entries: Iterable<Entry>): Iterable<string> {
  for (const entry of entries) yield `${JSON.stringify(entry)}\n`;
}

function readEntry(line: string, place: string): Entry {
  try {
    return JSON.parse(line) as Entry;
  } catch {
    throw new Error(`The data is damaged (${place}). Repair the file, or move it away to begin afresh.`);
  }
}
