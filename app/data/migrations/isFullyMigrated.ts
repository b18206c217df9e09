import type { IDbConnection } from '../connection/IDbConnection';
import { ALL_APPLIED } from './allApplied';

/** A quick check that lets most starts skip loading the migrations. When it says no, the runner does the full check. */
export async function isFullyMigrated(connection: IDbConnection): Promise<boolean> {
  try {
    const rows = await connection.readStatement(`SELECT count(*) || ' ' || sum(timestamp) AS applied FROM Migration`);
    return rows.item(0)?.applied === ALL_APPLIED;
  } catch {
    // A database from before the first migration lacks the table.
    return false;
  }
}
