import type Database from 'libsql';

interface GivenAnswer {
  readonly status?: number;
  /** JSON. */
  readonly body?: Buffer;
}

/** In milliseconds. A device asks again within a minute, unless it has slept meanwhile. */
const LIFETIME = 86_400_000;

const SCHEMA = `
  CREATE TABLE IF NOT EXISTS ChangeAnswer (
    memberId INTEGER NOT NULL,
    changeId TEXT NOT NULL,
    givenAt INTEGER NOT NULL,
    status INTEGER,
    json TEXT,
    PRIMARY KEY (memberId, changeId)
  );
  CREATE INDEX IF NOT EXISTS ChangeAnswerByTime ON ChangeAnswer (givenAt);`;

/** The answers to the changes of the last day. A device that has lost one sends its change again, and gets it from here. */
export class GivenAnswers {
  private readonly read;
  private readonly write;
  private readonly forgetOld;

  constructor(database: Database.Database) {
    database.exec(SCHEMA);
    this.read = database.prepare('SELECT status, json FROM ChangeAnswer WHERE memberId = ? AND changeId = ?');
    this.write = database.prepare('INSERT INTO ChangeAnswer VALUES (?, ?, ?, ?, ?)');
    this.forgetOld = database.prepare('DELETE FROM ChangeAnswer WHERE givenAt < ?');
  }

  find(memberId: number, changeId: string): GivenAnswer | undefined {
    const [row] = this.read.all(memberId, changeId) as { status: number | null; json: string | null }[];
    return row && { status: row.status ?? undefined, body: row.json === null ? undefined : Buffer.from(row.json) };
  }

  keep(memberId: number, changeId: string, { status, body }: GivenAnswer): void {
    const now = Date.now();
    this.forgetOld.run(now - LIFETIME);
    this.write.run(memberId, changeId, now, status ?? null, body?.toString() ?? null);
  }
}
