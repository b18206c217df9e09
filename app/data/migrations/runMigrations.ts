/*
 * Runs migrations on a given connection with a small container of its own, and collects what is
 * logged. allMigrations supplies the list unless the caller passes one, runMigrations hands it to
 * a MigrationRunner, and errorsIn picks the failures out of the returned lines.
 */
import { Container } from '@app/core/container/Container';
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '../connection/IDbConnection';
import { MigrationRepository } from '../repositories/plainRepositories';
import { type Migration, MigrationType } from './Migration';
import { MigrationRunner } from './MigrationRunner';
import { registerMigrations } from './registerMigrations';

export function allMigrations(): Migration[] {
  const container = new Container();
  registerMigrations(container);
  return container.getAll(MigrationType);
}

/**
 * Migrates a database as a start of the application does, but without the rest of the application: for the build and
 * for tests. Returns the lines of the log.
 */
export async function runMigrations(
  connection: IDbConnection,
  migrations = allMigrations(),
  onProgress: (text: string) => void = () => {},
): Promise<string[]> {
  // The repository is built from this container, so both bindings come first. It hands out the
  // same connection that the runner gets.
  const container = new Container();
  container.bind(IDbConnectionType).toConstant(connection);
  container.bind(EntityChangeManager).to(MobileEntityChangeManager);

  const lines: string[] = [];
  const runner = new MigrationRunner(
    container.build(MigrationRepository),
    connection,
    { isDesktop: false, isMobile: true },
    migrations,
    [],
    loggerTo((line) => lines.push(String(line))),
  );
  // Subscribed before the run, so that onProgress is in place when the first text is reported.
  runner.subscribeToUpdates(onProgress);
  await runner.executePendingMigrations();
  return lines;
}

/**
 * The text must match exactly: 'x - Error: y' is kept, while a line that begins with 'Error: y' is
 * not.
 */
export const errorsIn = (log: readonly string[]) => log.filter((line) => line.includes(' - Error: '));
