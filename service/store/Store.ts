import Database from 'libsql';
import { closeSync, existsSync, mkdirSync, openSync, readFileSync, readSync, rmSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { GivenAnswers } from './GivenAnswers';
import { History, prepareIncludes } from './History';
import { prepareStatements, type Statements, Table } from './Table';

/**
 * A full synchronous mode puts every commit on the disk before it returns. Without spilling, no page reaches the file
 * before the commit, on which `dropForeignJournal` relies.
 */
const SCHEMA = `
  PRAGMA synchronous = FULL;
  PRAGMA cache_spill = OFF;
  CREATE TABLE IF NOT EXISTS Document (
    collection TEXT NOT NULL,
    key TEXT NOT NULL,
    json TEXT NOT NULL,
    PRIMARY KEY (collection, key)
  );`;

/** SQLite would write what a killed service had left in a write-ahead log into a backup that takes the file's place. */
const WITHOUT_LOG = 'PRAGMA journal_mode = TRUNCATE';

/** Another program that holds the file gets this many milliseconds to finish. Meanwhile no request is answered. */
const PATIENCE = 5000;

const BEGIN_ANEW =
  "Mend that, or move the file away: Velantor then begins a new one, and the riders' devices bring their data back.";
const DAMAGED = 'it is damaged, or a backup whose -wal file belongs to another one';
const MAKE_ROOM = 'Make room there, and start again.';
const EXCHANGED = 'it was replaced, moved or damaged while Velantor was running';
const START_AGAIN = "Start Velantor again: then the riders' devices bring back what the file lacks.";

const codeOf = (failure: unknown) => (failure as NodeJS.ErrnoException | null)?.code;

export const isFullDisk = (failure: unknown) =>
  ['SQLITE_FULL', 'SQLITE_IOERR_SHMSIZE', 'ENOSPC'].includes(codeOf(failure) ?? '');

/** `DBMOVED` tells that the file has lost its name, perhaps to another one. SQLite then writes nothing to it. */
const isExchanged = (failure: unknown) =>
  ['SQLITE_READONLY_DBMOVED', 'SQLITE_CORRUPT', 'SQLITE_NOTADB'].includes(codeOf(failure) ?? '');

function reasonOf(failure: unknown): string {
  if (isFullDisk(failure)) return 'the disk is full';
  if (codeOf(failure) === 'SQLITE_CORRUPT') return DAMAGED;
  return failure instanceof Error ? failure.message : String(failure);
}

/** The message tells the person at the terminal what to do. */
export class UnusableDataFile extends Error {
  constructor(path: string, cause: unknown, advice = isFullDisk(cause) ? MAKE_ROOM : BEGIN_ANEW) {
    super(`The data file ${path} cannot be used (${reasonOf(cause)}). ${advice}`, { cause });
  }
}

/**
 * All that the web service keeps, as JSON documents in one SQLite file. A start checks the whole file. After that,
 * nothing is read before it is asked for.
 */
export class Store {
  readonly history: History;
  readonly givenAnswers: GivenAnswers;
  private readonly database: Database.Database;
  private readonly statements: Statements;
  private readonly claim: Database.Database | null = null;
  /** Sees what is on the disk, while `database` sees its own transaction. */
  private readonly witness: Database.Database;
  private readonly isOnDisk: (mark: string) => boolean;
  /** What the last transaction has left. */
  private mark: string;

  /** Without a path, nothing outlives the process. `onExchange` is called when another file has taken its place. */
  constructor(
    private readonly path?: string,
    private readonly onExchange?: (reason: UnusableDataFile) => void,
  ) {
    // Earlier versions left a log when they were killed. If a backup has taken the file's place since, it is a foreign one.
    const hasLog = !!path && !!statSync(`${path}-wal`, { throwIfNoEntry: false })?.size;
    try {
      if (path) {
        createPrivately(path);
        this.claim = claimFile(path);
        dropForeignJournal(path);
      }
      this.database = new Database(path ?? ':memory:', { timeout: PATIENCE });
      expectWhole(this.database);
      this.database.exec(SCHEMA);
      this.history = new History(this.database, hasLog);
      // Not before the history knows of the log, because a start that is killed in between finds none the next time.
      this.database.exec(WITHOUT_LOG);
      this.witness = path ? new Database(path, { timeout: PATIENCE }) : this.database;
      this.isOnDisk = prepareIncludes(this.witness);
      this.mark = this.history.mark;
      this.givenAnswers = new GivenAnswers(this.database);
      this.statements = prepareStatements(this.database);
    } catch (failure) {
      this.claim?.close();
      throw path && !(failure instanceof UnusableDataFile) ? new UnusableDataFile(path, failure) : failure;
    }
  }

  table<Row>(name: string): Table<Row> {
    return new Table(name, this.statements, this.history);
  }

  /** Keeps all that `work` changes, or nothing if it throws. The work is synchronous, so no other gets between. */
  transaction<Result>(work: () => Result): Result {
    try {
      // Asks for the right to write at once. A statement that is refused it later stays open in the library, and then no
      // transaction ends any more.
      this.database.exec('BEGIN IMMEDIATE');
      this.expectOwnFile();
      const result = work();
      const { mark } = this.history;
      // Changes written into a backup that has come meanwhile would make it look like the latest data.
      this.expectOwnFile();
      this.database.exec('COMMIT');
      this.mark = mark;
      return result;
    } catch (failure) {
      // SQLite has rolled back by itself when the disk is full. Asked about a closed database, the library ends the process.
      if (this.database.open && this.database.inTransaction) this.database.exec('ROLLBACK');
      // A file that is only out of reach, as on another disk, may come back.
      if (isExchanged(failure) && this.path && existsSync(this.path)) this.giveUp();
      throw failure;
    }
  }

  /** Other programs may write to the file. But a backup that was copied over it lacks what devices have seen here. */
  private expectOwnFile(): void {
    if (!this.isOnDisk(this.mark)) this.giveUp();
  }

  private giveUp(): never {
    const reason = new UnusableDataFile(this.path!, EXCHANGED, START_AGAIN);
    this.onExchange?.(reason);
    throw reason;
  }

  close(): void {
    if (!this.database.open) return;
    if (this.witness !== this.database) this.witness.close();
    this.database.close();
    this.claim?.close();
  }
}

/** The member whose rows are read or written. A request can be used as an owner. */
export interface Owner {
  readonly data: Store;
  readonly memberId: number;
}

/** Every member has a table of this name, so no request can reach the rows of another. */
export function tablePerMember<Row>(name: string): (owner: Owner) => Table<Row> {
  return ({ data, memberId }) => data.table(`${name}/${memberId}`);
}

/**
 * Rows that a damaged file no longer finds would look deleted, and the devices would delete theirs. Nothing may be
 * written before this: the log of a killed service would end up in a backup that was put beside it.
 */
function expectWhole(database: Database.Database): void {
  const [finding] = database.prepare('PRAGMA integrity_check(1)').pluck().all();
  if (finding !== 'ok') throw new Error(DAMAGED);
}

/**
 * Two services on one file would take each other's changes for lost data, and let a replaced password in. The lock is on
 * a file of its own, so that other programs can read the data. It ends with the process.
 */
function claimFile(path: string): Database.Database {
  const claim = new Database(`${path}-lock`);
  try {
    claim.exec('BEGIN EXCLUSIVE');
    return claim;
  } catch (failure) {
    claim.close();
    if (codeOf(failure) !== 'SQLITE_BUSY') throw failure;
    throw new UnusableDataFile(path, 'another Velantor is using it', 'Stop that one first.');
  }
}

/** How a journal holds the first page: behind its number. */
const FIRST_PAGE = Buffer.from('\0\0\0\x01SQLite format 3\0');
/** Where the first page tells how many commits there were. */
const COMMITS = 24;
/** Where the journal tells how many pages the file had. */
const PAGES = 16;

/**
 * A service that is killed in the middle of a commit leaves a journal of the pages as they were before. SQLite puts them
 * back at the next start, and would do so in a backup that has taken the file's place. The file to which they belong is at
 * most that one commit ahead of them.
 */
function dropForeignJournal(path: string): void {
  const journalPath = `${path}-journal`;
  if (!existsSync(journalPath)) return;
  const journal = readFileSync(journalPath);
  const page = journal.indexOf(FIRST_PAGE);
  const isOfNewFile = journal.subarray(PAGES, PAGES + 4).equals(Buffer.alloc(4));
  if (page < 0 && !isOfNewFile) return;
  const start = Buffer.alloc(COMMITS + 4);
  const file = openSync(path, 'r');
  readSync(file, start);
  closeSync(file);
  const commits = isOfNewFile ? 0 : journal.readUInt32BE(page + 4 + COMMITS);
  const ahead = start.readUInt32BE(COMMITS) - commits;
  if (ahead !== 0 && ahead !== 1) rmSync(journalPath);
}

/** SQLite gives its journal the permissions of the database. */
function createPrivately(path: string): void {
  mkdirSync(dirname(path), { recursive: true });
  closeSync(openSync(path, 'a', 0o600));
}
