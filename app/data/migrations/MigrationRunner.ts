/*
 * Finds the migrations that are not yet recorded as applied and runs them one after another,
 * ordinary ones before imports. Both public entry points first make sure that the table of applied
 * migrations exists, because `pendingTest` reads it. `execute` records each success and logs each
 * failure, and texts from a running migration go to the subscribed listeners.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { IDbConnectionType } from '../connection/IDbConnection';
import { MigrationRepository } from '../repositories/plainRepositories';
import { migrationTable } from '../tables/systemTables';
import { ImportMigrationType, type Migration, MigrationKind, MigrationType } from './Migration';

type ProgressListener = (text: string) => void;
type AppliedMigration = Pick<Migration, 'name' | 'timestamp'>;

/** The part of the migration repository that the runner uses. */
interface AppliedMigrations {
  all(): Promise<readonly AppliedMigration[]>;
  save(migration: AppliedMigration): Promise<unknown>;
}

/** Brings the local database to the form that this version of the application reads, before anything reads it. */
export class MigrationRunner {
  /**
   * A set, so a listener that subscribes twice is told once and leaves with one call.
   */
  private readonly subscriptions = new Set<ProgressListener>();

  constructor(
    private readonly repository: AppliedMigrations = inject(MigrationRepository),
    private readonly connection = inject(IDbConnectionType),
    private readonly systemInfoProvider: Pick<SystemInfoProvider, 'isDesktop' | 'isMobile'> = inject(
      SystemInfoProvider,
    ),
    private readonly migrations = inject.all(MigrationType),
    private readonly importMigrations = inject.all(ImportMigrationType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MigrationRunner'),
  ) {}

  subscribeToUpdates(listener: ProgressListener): void {
    this.subscriptions.add(listener);
  }

  unsubscribeToUpdates(listener: ProgressListener): void {
    this.subscriptions.delete(listener);
  }

  async anyPendingMigrations(): Promise<boolean> {
    await this.createMigrationsTableIfNotExists();
    // False counts the migrations of this platform as pending too.
    const isPending = await this.pendingTest(false);
    return [...this.migrations, ...this.importMigrations].some(isPending);
  }

  /** A migration that fails is tried again at the next start; the others go on without it. */
  async executePendingMigrations(onlyForAllPlatforms = false): Promise<void> {
    // Outside the `try`, so a failure to create the table reaches the caller, while later failures
    // are only logged.
    await this.createMigrationsTableIfNotExists();
    try {
      const isPending = await this.pendingTest(onlyForAllPlatforms);
      // `toSorted` is stable and copies: equal timestamps keep the order of registration, and the
      // injected lists stay as they are.
      const inOrder = (migrations: readonly Migration[]) =>
        migrations.filter(isPending).toSorted((a, b) => a.timestamp - b.timestamp);
      const pending = [...inOrder(this.migrations), ...inOrder(this.importMigrations)];
      if (pending.length) this.logger.logWithoutIndexing('Running Database Migrations...');
      // Awaited one by one, because a later migration may build on the changes of an earlier one.
      for (const migration of pending) await this.execute(migration);
    } catch (failure) {
      this.logger.logWithIndexing(`Error in executePendingMigrations: ${String(failure)}`);
    }
  }

  async createMigrationsTableIfNotExists(): Promise<void> {
    await this.connection.executeSql(
      `CREATE TABLE IF NOT EXISTS "${migrationTable.tableName}"
       (id INTEGER PRIMARY KEY AUTOINCREMENT, timestamp BIGINT, name VARCHAR)`,
    );
  }

  /**
   * Reads the applied migrations once and returns a test that works on this snapshot. Migrations
   * completed afterwards do not change its answer, so each run asks for a new one.
   */
  private async pendingTest(onlyForAllPlatforms: boolean): Promise<(migration: Migration) => boolean> {
    // Both parts count: a migration applied as "99 moved" does not cover one registered as "2
    // moved", which would run.
    const identify = ({ name, timestamp }: AppliedMigration) => `${timestamp} ${name}`;
    const applied = new Set((await this.repository.all()).map(identify));
    const { isDesktop, isMobile } = this.systemInfoProvider;
    // With `onlyForAllPlatforms` both platform kinds are off, and they stay pending for a later
    // call without it.
    const runsHere = {
      [MigrationKind.Both]: true,
      [MigrationKind.DesktopOnly]: isDesktop && !onlyForAllPlatforms,
      [MigrationKind.MobileOnly]: isMobile && !onlyForAllPlatforms,
    };
    return (migration) => runsHere[migration.kind] && !applied.has(identify(migration));
  }

  /**
   * Never rejects because of the migration, so the loop of the caller goes on to the next one.
   */
  private async execute(migration: Migration): Promise<void> {
    const { name, timestamp } = migration;
    this.logger.logWithoutIndexing(`Running: ${name}`);
    try {
      await migration.up(this.connection, this.progressCallback);
      // Saved only after `up` has succeeded, so a failure leaves it pending. A migration that
      // records itself has already done this, and saving again would add a second row.
      if (!migration.recordsItself) await this.repository.save({ name, timestamp });
      this.logger.logWithoutIndexing(`${name} completed.`);
    } catch (failure) {
      this.logger.logWithIndexing(`Migration: ${name} - Error: ${String(failure)}`);
    }
  }

  /**
   * An arrow function, because it is handed to `up` as a bare function and must keep its `this`.
   */
  private readonly progressCallback = (text: string): void => {
    for (const listener of this.subscriptions) listener(text);
  };
}
