// @vitest-environment document
import type { EndpointService } from '@app/api/environment/EndpointService';
import { explainFailure } from '@app/components/failures/explainFailure';
import { loggerTo, type TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import type { ICredentialService } from '@app/core/session/ICredentialService';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { IDbConnection } from '@app/data/connection/IDbConnection';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import type { MigrationRunner } from '@app/data/migrations/MigrationRunner';
import { runMigrations } from '@app/data/migrations/runMigrations';
import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import type { SecureStore } from '@platform/secure-store/SecureStore';
import { StorageUnavailable } from '@platform/storage/StorageUnavailable';
import { ZipArchiver } from '@platform/zip/ZipArchiver';
import { oldestDatabase, rowsOf } from '@testing/databases';
import { strToU8, zipSync } from 'fflate';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { LoggingFromMessageBus } from '../logging/LoggingFromMessageBus';
import type { NativeEventLogger } from '../logging/NativeEventLogger';
import { LaunchSequence } from './LaunchSequence';

/**
 * A response body can be read only once, so each download gets a new Response.
 */
const workouts = () => Promise.resolve(new Response(zipSync({ 'Workouts/1.txt': strToU8('a workout') })));
const download = vi.fn(workouts);
/**
 * Null means that no member is stored. The launch ignores the value and only learns whether the
 * store answers.
 */
const readSecret = vi.fn(async () => null);
const openCredentials = vi.fn(async () => {});

let files: MobileFileSystem;
let connection: IDbConnection;
/**
 * Each run of the stub takes one off, so 3 means that migrations stay pending until the third run.
 */
let pendingRuns: number;
let endpoint: string | null;
/**
 * Launches made within one test share the files and the connection, like restarts on one device.
 * The endpoint is read at the call, so a test sets it first.
 */
let makeLaunch: () => LaunchSequence;

/** Some migrations are pending until the runner has run so many times. */
const runner = {
  anyPendingMigrations: async () => pendingRuns > 0,
  executePendingMigrations: async () => void (pendingRuns -= 1),
  subscribeToUpdates: () => {},
  unsubscribeToUpdates: () => {},
} as unknown as MigrationRunner;

beforeEach(async () => {
  vi.stubGlobal('fetch', download);
  vi.clearAllMocks();
  const store = await openMemoryFiles();
  files = new MobileFileSystem(store);
  // The old schema keeps the launch from taking the database for fully migrated, so the migration
  // step does turn to the stubbed runner.
  connection = await oldestDatabase();
  pendingRuns = 0;
  endpoint = null;
  makeLaunch = () =>
    new LaunchSequence(
      { init: async () => {}, endpointOverride: endpoint } as EndpointService,
      () => ({ init: openCredentials }) as unknown as ICredentialService,
      { isRelease: false } as SystemInfoProvider,
      new MessageBus(),
      files,
      new ZipArchiver(store),
      connection,
      async () => runner,
      { init: () => {} } as LoggingFromMessageBus,
      { init: () => {} } as NativeEventLogger,
      loggerTo(() => {}) as TaggedLogger,
      { get: readSecret } as unknown as SecureStore,
    );
});
afterEach(() => vi.unstubAllGlobals());

describe('a step that fails', () => {
  it('stops the launch, and is the first to run when the rider tries again', async () => {
    // Only the next download fails. The one after it gets the archive again.
    download.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    const launch = makeLaunch();
    await launch.run();
    expect(launch.ready).toBe(false);
    expect(explainFailure(launch.failure)).toContain('internet connection');
    expect(launch.canContinue).toBe(false);

    // The same sequence goes on with the step that failed. That the credentials were opened once
    // proves that finished steps are not repeated.
    await launch.run();
    expect(launch).toMatchObject({ ready: true, failure: null });
    expect(await files.read('Workouts/1.txt')).toBe('a workout');
    expect(openCredentials).toHaveBeenCalledOnce();
  });

  it('is left out where the browser does not answer, but not where it answers with a failure', async () => {
    readSecret.mockRejectedValueOnce(new StorageUnavailable('silent'));
    const launch = makeLaunch();
    await launch.run();
    expect([launch.canContinue, explainFailure(launch.failure)]).toEqual([true, expect.stringContaining('Restart')]);
    // Drops the failed read from the remaining steps and runs the rest, so the secure store is not
    // asked again.
    await launch.continueWithoutFailedStep();
    expect(launch.ready).toBe(true);

    // An ordinary error counts as an entry that is not there, so this launch gets through in a
    // single run.
    readSecret.mockRejectedValueOnce(new Error('broken'));
    const another = makeLaunch();
    await another.run();
    expect(another.ready).toBe(true);
  });

  it('is tried again or left for the next launch where it is a migration', async () => {
    // The first run leaves 2 pending and fails, the second leaves 1 and fails too. Continuing
    // drops the migration step without another run, so 1 is left at the end.
    pendingRuns = 3;
    const launch = makeLaunch();
    await launch.run();
    expect(launch).toMatchObject({ ready: false, canContinue: true });
    await launch.run();
    expect(launch.ready).toBe(false);
    await launch.continueWithoutFailedStep();
    expect(launch.ready).toBe(true);
    expect(pendingRuns).toBe(1);
  });
});

describe('the catalogue of another environment', () => {
  // Runs after the outer setup has opened the database. It creates the current tables, and the
  // launch then has no need of the stubbed runner.
  beforeEach(async () => void (await runMigrations(connection)));

  // Puts one row into the catalogue, launches, and returns how many rows are left: 1 if the
  // catalogue was kept, 0 if it was emptied.
  const launchFrom = async (address: string | null) => {
    endpoint = address;
    await connection.executeSql("INSERT INTO SurveyOption (id, text, type) VALUES (1, 'Too hard', 1)");
    const launch = makeLaunch();
    await launch.run();
    expect(launch.ready).toBe(true);
    const [count] = await rowsOf(connection, 'SELECT count(*) AS options FROM SurveyOption');
    // Clears the row so that the next call can insert the same id again.
    await connection.executeSql('DELETE FROM SurveyOption');
    return count!.options;
  };

  it('is emptied once for each change, but never by a first start', async () => {
    const beta = 'https://beta.example/api/';
    // No workouts are installed yet, so this counts as a first start and the refresh is skipped.
    // The second launch finds them and notices the new address, and the third finds nothing
    // changed. Going back to null is a change again.
    expect(await launchFrom(beta)).toBe(1);
    expect(await launchFrom(beta)).toBe(0);
    expect(await launchFrom(beta)).toBe(1);
    expect(await launchFrom(null)).toBe(0);
    expect(await launchFrom(null)).toBe(1);
  });

  it('is tried again at the next launch where emptying it failed', async () => {
    // Uses up the first start, which would otherwise skip the refresh that this test is about.
    await launchFrom(null);
    await connection.executeSql(
      "CREATE TRIGGER refuse BEFORE DELETE ON Plan BEGIN SELECT RAISE (ABORT, 'refused'); END",
    );
    // SQLite fires the trigger once per deleted row, so an empty table would not refuse anything.
    await connection.executeSql('INSERT INTO Plan (id) VALUES (1)');
    // The refusal is logged and does not stop the launch, and the option is still there.
    expect(await launchFrom('https://beta.example/api/')).toBe(1);
    await connection.executeSql('DROP TRIGGER refuse');
    // The same address empties the catalogue now, which shows that the failed attempt did not
    // count as done.
    expect(await launchFrom('https://beta.example/api/')).toBe(0);
  });
});
