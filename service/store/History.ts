import type Database from 'libsql';
import { randomUUID } from 'node:crypto';

/** The triggers count also what is written outside a transaction. */
const SCHEMA = `
  CREATE TABLE IF NOT EXISTS Progress (changes INTEGER NOT NULL);
  INSERT INTO Progress SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM Progress);
  CREATE TABLE IF NOT EXISTS Run (number INTEGER PRIMARY KEY, id TEXT NOT NULL, beginsAt INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS Deletion (collection TEXT, key TEXT, PRIMARY KEY (collection, key)) WITHOUT ROWID;
  CREATE TRIGGER IF NOT EXISTS CountInsert AFTER INSERT ON Document BEGIN
    UPDATE Progress SET changes = changes + 1;
  END;
  CREATE TRIGGER IF NOT EXISTS CountUpdate AFTER UPDATE ON Document BEGIN
    UPDATE Progress SET changes = changes + 1;
  END;
  CREATE TRIGGER IF NOT EXISTS CountDelete AFTER DELETE ON Document BEGIN
    UPDATE Progress SET changes = changes + 1;
  END;`;

/** The function tells whether the data holds all that it held when it had this mark. False for a mark of other data. */
export function prepareIncludes(database: Database.Database): (mark: string) => boolean {
  // A run ends where the next one begins.
  const readEnd = database
    .prepare(
      `SELECT coalesce((SELECT beginsAt FROM Run AS next WHERE next.number > this.number ORDER BY number LIMIT 1),
         (SELECT changes FROM Progress)) FROM Run AS this WHERE id = ?`,
    )
    .pluck();
  return (mark) => {
    const [run = '', changes] = mark.split('.');
    const [end] = readEnd.all(run);
    return end !== undefined && Number(changes) <= Number(end);
  };
}

/**
 * Names each state of the data by a mark, so that a device can tell whether this is still the data that it knows. A
 * mark holds the random id of the service's run and the number of changes so far. The number alone would not do: a
 * backup that was put back soon has more changes than a device has seen, and yet lacks some of those. The ids of all runs
 * on a data file, and on its copies, begin alike.
 */
export class History {
  /** Eight digits and a hyphen, the same in all copies of the data. */
  readonly origin: string;
  private readonly run: string;
  /** Whether the data began with this run. */
  readonly isFirstRun: boolean;
  readonly includes;
  private readonly readChanges;
  private readonly readDeletion;
  private readonly writeDeletion;

  /** If the data may lack rows, it forgets the marks of all earlier runs, so that each device brings back what it has. */
  constructor(database: Database.Database, mayLackRows = false) {
    database.exec(SCHEMA);
    if (mayLackRows) database.exec('UPDATE Run SET id = substr(id, 1, 9)');
    const [firstRun] = database.prepare('SELECT id FROM Run ORDER BY number LIMIT 1').pluck().all().map(String);
    this.origin = (firstRun ?? randomUUID()).slice(0, 9);
    this.run = this.origin + randomUUID().slice(0, 13);
    database.prepare('INSERT INTO Run (id, beginsAt) SELECT ?, changes FROM Progress').run(this.run);
    this.isFirstRun = !firstRun;
    this.includes = prepareIncludes(database);
    this.readChanges = database.prepare('SELECT changes FROM Progress').pluck();
    this.readDeletion = database.prepare('SELECT 1 FROM Deletion WHERE collection = ? AND key = ?').pluck();
    this.writeDeletion = database.prepare('INSERT OR IGNORE INTO Deletion VALUES (?, ?)');
  }

  get mark(): string {
    return `${this.run}.${Number(this.readChanges.all()[0])}`;
  }

  /** Whether the mark was given by this data, or by data of which this is a backup. */
  isRelatedTo(mark: string): boolean {
    return mark.startsWith(this.origin);
  }

  /** Also of a row that the data has lost: another device may still have it. */
  noteDeletion(collection: string, key: string): void {
    this.writeDeletion.run(collection, key);
  }

  wasDeleted(collection: string, key: string): boolean {
    return this.readDeletion.all(collection, key).length > 0;
  }
}
