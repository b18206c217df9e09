import type { IDbConnection, IDbTransaction } from '../connection/IDbConnection';
import { type Migration, MigrationKind } from './Migration';

export interface MigrationRun {
  readonly database: IDbTransaction;
  readonly progress: (text: string) => void;
  /**
   * Whether later migrations have been applied already, because this one failed at an earlier start. Riders have used
   * the database since then, so whatever it holds must stay.
   */
  isLate(): Promise<boolean>;
}

/** One SQL statement, a function for what SQL alone cannot do, or several of them in order. */
export type Step = string | ((run: MigrationRun) => Promise<unknown> | void) | readonly Step[];

/**
 * Makes the class of a migration that runs its steps and records itself in one transaction: interrupted or failed, it
 * leaves nothing behind and starts afresh the next time. The name and the timestamp identify it in riders' databases:
 * never change them.
 */
export function schemaMigration(name: string, timestamp: number, steps: Step): new () => Migration {
  return class implements Migration {
    readonly kind = MigrationKind.Both;
    readonly name = name;
    readonly timestamp = timestamp;
    readonly recordsItself = true;

    async up(connection: IDbConnection, progress: (text: string) => void): Promise<void> {
      await connection.transaction(async (database) => {
        await runSteps({ database, progress, isLate: () => hasLaterMigration(database, timestamp) }, steps);
        await database.executeStatement('INSERT INTO Migration (timestamp, name) VALUES (?, ?)', [timestamp, name]);
      });
    }
  };
}

export async function runSteps(run: MigrationRun, steps: Step): Promise<void> {
  if (typeof steps === 'string') return run.database.executeSql(steps);
  if (typeof steps === 'function') return void (await steps(run));
  for (const step of steps) await runSteps(run, step);
}

async function hasLaterMigration(database: IDbTransaction, timestamp: number): Promise<boolean> {
  const later = await database.readStatement('SELECT 1 FROM Migration WHERE timestamp > ? LIMIT 1', [timestamp]);
  return later.length > 0;
}
