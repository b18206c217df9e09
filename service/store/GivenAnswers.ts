import type Database from 'libsql';

interface GivenAnswer {
  readonly status?: number;
  /** JSON. */
  readonly body?: Buffer;
}

/** For each member. A device asks again within seconds. */
const KEPT = 20;

const SCHEMA = `
  CREATE TABLE IF NOT EXISTS GivenAnswer (
    number INTEGER PRIMARY KEY,
    memberId INTEGER NOT NULL,
    changeId TEXT NOT NULL,
    status INTEGER,
    json TEXT,
    UNIQUE (memberId, changeId)
  );`;

/** The last answers to each member's changes. A device that has lost one sends its change again, and gets it from here. */
export class GivenAnswers {
  private readonly read;
  private readonly write;
  private readonly forgetOldest;

  constructor(database: Database.Database) {
    database.exec(SCHEMA);
    this.read = database.prepare('SELECT status, json FROM GivenAnswer WHERE memberId = ? AND changeId = ?');
    this.write = database.prepare('INSERT INTO GivenAnswer (memberId, changeId, status, json) VALUES (?, ?, ?, ?)');
    this.forgetOldest = database.prepare(
      `DELETE FROM GivenAnswer WHERE memberId = ? AND number <=
         (SELECT number FROM GivenAnswer WHERE memberId = ? ORDER BY number DESC LIMIT 1 OFFSET ${KEPT})`,
    );
  }

  find(memberId: number, changeId: string): GivenAnswer | undefined {
    const [row] = this.read.all(memberId, changeId) as { status: number | null; json: string | null }[];
    return row && { status: row.status ?? undefined, body: row.json === null ? undefined : Buffer.from(row.json) };
  }

  keep(memberId: number, changeId: string, { status, body }: GivenAnswer): void {
    this.write.run(memberId, changeId, status ?? null, body?.toString() ?? null);
    this.forgetOldest.run(memberId, memberId);
  }
}
