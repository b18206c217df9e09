/*
 * Keeps a tree of folders and files in two SQLite tables: a row for each node, linked to its
 * parent by id, and the content of files as adjoining pieces, keyed by the byte at which each
 * starts. Operations walk a path from the root, name by name, and then work on rows by id. Several
 * of them need more than one statement but open no transaction themselves: `FileHost` puts a
 * savepoint round each call, which undoes one that fails halfway.
 */
import type { SqliteEngine } from '@platform/sqlite/SqliteEngine';
import type { StoredValue } from '@platform/sqlite/statements';
import { FileError } from './FileError';
import type { FileEntry, FileOperations } from './FileOperations';
import { foldPath } from './foldPath';

/**
 * A snapshot of a row, which later updates do not reach. An empty file has size 0, so test for
 * null and not for a falsy size.
 */
interface Node {
  readonly id: number;
  /** Null for a folder. */
  readonly size: number | null;
}

const ROOT: Node = { id: 0, size: null };
/** Lines appended one by one share a piece until it is about as large as a page of the database. */
const SMALL_PIECE = 3500;

const SCHEMA = `
  PRAGMA foreign_keys = ON;
  CREATE TABLE IF NOT EXISTS Node (
    id INTEGER PRIMARY KEY,
    parent INTEGER REFERENCES Node (id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    size INTEGER,
    created INTEGER NOT NULL,
    UNIQUE (parent, name)
  );
  CREATE TABLE IF NOT EXISTS Piece (
    file INTEGER NOT NULL REFERENCES Node (id) ON DELETE CASCADE,
    position INTEGER NOT NULL,
    content BLOB NOT NULL,
    PRIMARY KEY (file, position)
  );
  INSERT OR IGNORE INTO Node VALUES (0, NULL, '', NULL, 0);`;

/**
 * Folders and files, kept in a database of their own. The browser's private files know no creation time, cannot rename
 * a folder and may be left half written; here every change happens as a whole or not at all.
 */
export class FileTree implements FileOperations {
  constructor(private readonly engine: SqliteEngine) {
    engine.execute(SCHEMA);
  }

  append(path: string, pieces: readonly Uint8Array[]): void {
    const file = this.fileAt(path) ?? this.create(path, 0);
    let size = file.size!;
    for (const piece of pieces) {
      // An empty piece would not advance `size`, so the next piece could claim the same position
      // and break the primary key.
      if (piece.length === 0) continue;
      if (!this.extendLastPiece(file.id, size, piece)) {
        this.run('INSERT INTO Piece VALUES (?, ?, ?)', file.id, size, piece);
      }
      size += piece.length;
    }
    this.run('UPDATE Node SET size = ? WHERE id = ?', size, file.id);
  }

  write(path: string, pieces: readonly Uint8Array[]): void {
    const file = this.fileAt(path);
    if (file) {
      this.run('DELETE FROM Piece WHERE file = ?', file.id);
      this.run('UPDATE Node SET size = 0 WHERE id = ?', file.id);
    }
    // `append` looks the file up again and so starts from size 0. The row itself stays, and with
    // it the id and creation time.
    this.append(path, pieces);
  }

  read(path: string, position = 0, length = Infinity): Uint8Array {
    const file = this.existingFile(path);
    const end = Math.min(file.size!, position + length);
    const content = new Uint8Array(Math.max(0, end - position));
    // The subquery finds the piece that covers `position`: the last one starting at or before it.
    // For a file without pieces it gives null, which matches no row.
    const found = this.run(
      `SELECT position, content FROM Piece WHERE file = ?1 AND position < ?2
        AND position >= (SELECT max(position) FROM Piece WHERE file = ?1 AND position <= ?3) ORDER BY position`,
      file.id,
      end,
      position,
    );
    for (let index = 0; index < found.length; index += 2) {
      const start = found[index] as number;
      // With pieces at 0 and 3000, reading 1000 bytes from 2500 takes bytes 2500 to 2999 of the
      // first and puts them at 0, then the first 500 of the second and puts them at 500.
      // `subarray` clamps bounds that lie beyond a piece.
      const piece = (found[index + 1] as Uint8Array).subarray(Math.max(0, position - start), end - start);
      content.set(piece, Math.max(0, start - position));
    }
    return content;
  }

  copy(from: string, to: string): void {
    const source = this.existingFile(from);
    // Without this, copying a file onto itself would empty it before its pieces are read.
    if (this.fileAt(to)?.id === source.id) return;
    this.write(to, []);
    const target = this.existingFile(to);
    this.run('INSERT INTO Piece SELECT ?, position, content FROM Piece WHERE file = ?', target.id, source.id);
    this.run('UPDATE Node SET size = ? WHERE id = ?', source.size, target.id);
  }

  move(from: string, to: string): void {
    const source = this.existing(from);
    const replaced = this.nodeAt(to);
    // This must precede the next check, which would refuse a move onto the same path.
    if (replaced?.id === source.id) return;
    // The added slashes compare whole names: `/ab/` does not start with `/a/`, so `/a` may move to
    // `/ab`.
    if (`${foldPath(to)}/`.startsWith(`${foldPath(from)}/`))
      throw new FileError('EINVAL', `A folder cannot move into itself: ${to}`);
    if (replaced) {
      if (replaced.size === null || source.size === null) throw new FileError('EEXIST', `There is something at ${to}`);
      // The old row must go first, because a parent cannot hold two nodes of one name.
      this.run('DELETE FROM Node WHERE id = ?', replaced.id);
    }
    const { parent, name } = this.placeFor(to);
    // Descendants refer to their parent by id, so a folder's content moves along without being
    // touched.
    this.run('UPDATE Node SET parent = ?, name = ? WHERE id = ?', parent.id, name, source.id);
  }

  remove(path: string): void {
    const node = this.existing(path);
    if (node.id === ROOT.id) throw new FileError('EINVAL', 'The root cannot be removed');
    this.run('DELETE FROM Node WHERE id = ?', node.id);
  }

  find(path: string): FileEntry | null {
    const node = this.nodeAt(path);
    return node && this.entries('id', node.id, path.slice(0, path.lastIndexOf('/')))[0]!;
  }

  list(folder: string): FileEntry[] {
    const node = this.existing(folder);
    if (node.size !== null) throw new FileError('ENOTDIR', `Not a folder: ${folder}`);
    return this.entries('parent', node.id, folder.replace(/\/$/, ''));
  }

  makeFolder(path: string): void {
    let parent = ROOT;
    for (const name of namesIn(path)) {
      const child = this.childOf(parent, name) ?? this.insert(parent, name, null);
      if (child.size !== null) throw new FileError('ENOTDIR', `There is a file in the way of ${path}`);
      parent = child;
    }
  }

  private extendLastPiece(file: number, size: number, piece: Uint8Array): boolean {
    if (piece.length >= SMALL_PIECE) return false;
    // The last piece ends at `size`, so this bound keeps the joined piece within 3500 bytes. With
    // size 5000 and 100 new bytes, the last piece must start at 1600 or later.
    const [position, last] = this.run(
      'SELECT position, content FROM Piece WHERE file = ? AND position >= ? ORDER BY position DESC LIMIT 1',
      file,
      size + piece.length - SMALL_PIECE,
    ) as [number?, Uint8Array?];
    if (!last) return false;
    const content = new Uint8Array(last.length + piece.length);
    content.set(last);
    content.set(piece, last.length);
    this.run('UPDATE Piece SET content = ? WHERE file = ? AND position = ?', content, file, position!);
    return true;
  }

  private entries(column: 'id' | 'parent', id: number, folder: string): FileEntry[] {
    const found = this.run(`SELECT name, size, created FROM Node WHERE ${column} = ? ORDER BY name`, id);
    return Array.from({ length: found.length / 3 }, (_, index) => {
      const [name, size, created] = found.slice(index * 3) as [string, number | null, number];
      return { path: `${folder}/${name}`, name, isFolder: size === null, size: size ?? 0, created: new Date(created) };
    });
  }

  private existing(path: string): Node {
    const node = this.nodeAt(path);
    if (!node) throw new FileError('ENOENT', `There is nothing at ${path}`);
    return node;
  }

  private existingFile(path: string): Node {
    this.existing(path);
    // `existing` has ruled out a missing node, and `fileAt` throws for a folder, so null cannot
    // occur here.
    return this.fileAt(path)!;
  }

  private fileAt(path: string): Node | null {
    const node = this.nodeAt(path);
    if (node && node.size === null) throw new FileError('EISDIR', `Not a file but a folder: ${path}`);
    return node;
  }

  private nodeAt(path: string): Node | null {
    let node: Node | null = ROOT;
    // After a missing name, `node` stays null and the remaining names cause no more queries.
    for (const name of namesIn(path)) node = node && this.childOf(node, name);
    return node;
  }

  private childOf(parent: Node, name: string): Node | null {
    const [id, size] = this.run('SELECT id, size FROM Node WHERE parent = ? AND name = ?', parent.id, name);
    return id === undefined ? null : { id: id as number, size: size as number | null };
  }

  private create(path: string, size: number): Node {
    const { parent, name } = this.placeFor(path);
    return this.insert(parent, name, size);
  }

  private insert(parent: Node, name: string, size: number | null): Node {
    const sql = 'INSERT INTO Node (parent, name, size, created) VALUES (?, ?, ?, ?)';
    const { insertId } = this.engine.execute(sql, [parent.id, name, size, Date.now()]);
    return { id: insertId!, size };
  }

  private placeFor(path: string): { parent: Node; name: string } {
    const names = namesIn(path);
    const name = names.pop();
    const parent = this.nodeAt(names.join('/'));
    // Parents are not created here. A path without any name, such as the root's, is refused too.
    if (!name || !parent || parent.size !== null) throw new FileError('ENOENT', `There is no folder for ${path}`);
    return { parent, name };
  }

  /**
   * The values of all rows come in one flat array, so callers step by the number of selected
   * columns: two in `read`, three in `entries`.
   */
  private run(sql: string, ...params: StoredValue[]): readonly StoredValue[] {
    return this.engine.execute(sql, params).values;
  }
}

function namesIn(path: string): string[] {
  return foldPath(path).split('/').filter(Boolean);
}
