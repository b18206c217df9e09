import Database from 'libsql';
import { closeSync, mkdirSync, openSync } from 'node:fs';
import { dirname } from 'node:path';
import { GivenAnswers } from './GivenAnswers';
import { History } from './History';
import { prepareStatements, type Statements, Table } from './Table';

/** A full synchronous mode puts every commit on the disk before it returns. */
const SCHEMA = `
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = FULL;
  CREATE TABLE IF NOT EXISTS Document (
    collection TEXT NOT NULL,
    key TEXT NOT NULL,
    json TEXT NOT NULL,
    PRIMARY KEY (collection, key)
  );`;

/** Another program that holds the file gets this many milliseconds to finish. Meanwhile no request is answered. */
const PATIENCE = 5000;
/** So long after the last change, the file itself holds everything, and a copy of it alone is whole. */
const QUIET = 60_000;

const BEGIN_ANEW =
  "Mend that, or move the file away: Velantor then begins a new one, and the riders' devices bring their data back.";
const MAKE_ROOM = 'Make room there, and start again.';

const codeOf = (failure: unknown) => (failure as NodeJS.ErrnoException | null)?.code;

export const isFullDisk = (failure: unknown) =>
  ['SQLITE_FULL', 'SQLITE_IOERR_SHMSIZE', 'ENOSPC'].includes(codeOf(failure) ?? '');

function reasonOf(failure: unknown): string {
  if (isFullDisk(failure)) return 'the disk is full';
  return failure instanceof Error ? failure.message : String(failure);
}

/** The message tells the person at the terminal what to do. */
export class UnusableDataFile extends Error {
  constructor(path: string, cause: unknown, advice = isFullDisk(cause) ? MAKE_ROOM : BEGIN_ANEW) {
    super(`The data file ${path} cannot be used (${reasonOf(cause)}). ${advice}`, { cause });
  }
}

/** All that the web service keeps, as JSON documents in one SQLite file. Nothing is read before it is asked for. */
export class Store {
  readonly history: History;
  readonly givenAnswers: GivenAnswers;
  private readonly database: Database.Database;
  private readonly statements: Statements;
  private readonly claim: Database.Database | null = null;
  private quietTimer = 0;

  /** Without a path, nothing outlives the process. */
  constructor(path?: string) {
    try {
      if (path) {
        createPrivately(path);
        this.claim = claimFile(path);
      }
      this.database = new Database(path ?? ':memory:', { timeout: PATIENCE });
      expectWhole(this.database);
      this.database.exec(SCHEMA);
      this.history = new History(this.database);
      this.givenAnswers = new GivenAnswers(this.database);
      this.statements = prepareStatements(this.database, () => this.waitForQuiet());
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
    // Asks for the right to write at once. A statement that is refused it later stays open in the library, and then no
    // transaction ends any more.
    this.database.exec('BEGIN IMMEDIATE');
    try {
      const result = work();
      this.database.exec('COMMIT');
      return result;
    } catch (failure) {
      // SQLite has rolled back by itself when the disk is full.
      if (this.database.inTransaction) this.database.exec('ROLLBACK');
      throw failure;
    }
  }

  close(): void {
    clearTimeout(this.quietTimer);
    if (!this.database.open) return;
    // The library holds the file open for as long as a statement lives, so closing alone would leave the log behind.
    this.writeLogBack('TRUNCATE');
    this.database.close();
    this.claim?.close();
  }

  private waitForQuiet(): void {
    clearTimeout(this.quietTimer);
    // A passive checkpoint never waits for another program.
    this.quietTimer = setTimeout(() => this.writeLogBack('PASSIVE'), QUIET);
  }

  private writeLogBack(mode: 'PASSIVE' | 'TRUNCATE'): void {
    try {
      this.database.exec(`PRAGMA wal_checkpoint(${mode})`);
    } catch (failure) {
      // Nothing is lost: the log stays as it is until the next attempt.
      console.error(`The data file could not be completed (${reasonOf(failure)})`);
    }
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
  if (finding !== 'ok') throw new Error('it is damaged, or a backup whose -wal file belongs to another one');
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

/** SQLite gives its log files the permissions of the database. */
function createPrivately(path: string): void {
  mkdirSync(dirname(path), { recursive: true });
  closeSync(openSync(path, 'a', 0o600));
}
