/*
 * Checks which migrations the runner picks, in what order, and what it does after a failure. The
 * repository, the logger and the migrations write to three shared arrays, which the tests read and
 * which are emptied before each test. `runnerFor` builds a runner for a mobile system over a real
 * database.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { oldestDatabase } from '@testing/databases';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type Migration, MigrationKind } from './Migration';
import { MigrationRunner } from './MigrationRunner';

const applied: { name: string; timestamp: number }[] = [];
const lines: string[] = [];
const ran: string[] = [];

/**
 * Saving adds to the same array that `all` copies, so a second run sees what the first one
 * completed.
 */
const repository = {
  all: async () => [...applied],
  save: async (row: { name: string; timestamp: number }) => void applied.push(row),
};
const logger = loggerTo((line) => lines.push(String(line)));

const migration = (name: string, timestamp: number, kind = MigrationKind.Both, up = async () => {}): Migration => ({
  name,
  timestamp,
  kind,
  up: async () => {
    // Noted before the work itself, so a failing attempt counts as having run.
    ran.push(name);
    await up();
  },
});

async function runnerFor(migrations: Migration[], imports: Migration[] = []): Promise<MigrationRunner> {
  const system = { isDesktop: false, isMobile: true };
  return new MigrationRunner(repository, await oldestDatabase(), system, migrations, imports, logger);
}

beforeEach(() => {
  // Emptied in place, because the closures above hold on to these very arrays.
  for (const list of [applied, lines, ran]) list.length = 0;
});

describe('MigrationRunner', () => {
  test('runs what is pending by timestamp, then by registration, and imports last', async () => {
    // 'done' matches in name and timestamp and is skipped. 'moved' is recorded with 99 but
    // registered with 2, so it counts as a different migration and runs.
    applied.push({ name: 'done', timestamp: 1 }, { name: 'moved', timestamp: 99 });
    const runner = await runnerFor(
      [
        migration('late', 1588269168000),
        migration('first of two', 5),
        migration('second of two', 5),
        migration('done', 1),
        migration('moved', 2),
        migration('desktop', 3, MigrationKind.DesktopOnly),
        migration('mobile', 4, MigrationKind.MobileOnly),
      ],
      [migration('import', 1)],
    );
    expect(await runner.anyPendingMigrations()).toBe(true);
    await runner.executePendingMigrations();
    // The timestamps are 2, 4, 5, 5 and the large one. The import has timestamp 1 and still comes
    // last, since imports are sorted separately.
    expect(ran).toEqual(['moved', 'mobile', 'first of two', 'second of two', 'late', 'import']);
    expect(await runner.anyPendingMigrations()).toBe(false);

    // Without pending work even the opening line is not logged.
    lines.length = 0;
    await runner.executePendingMigrations();
    expect(lines).toEqual([]);
  });

  test('leaves those of one platform for later when asked to', async () => {
    const runner = await runnerFor([migration('both', 2), migration('mobile', 1, MigrationKind.MobileOnly)]);
    // 'mobile' is left out although this system is mobile and its timestamp is lower.
    await runner.executePendingMigrations(true);
    expect(ran).toEqual(['both']);
  });

  test('goes on after a failure and tries again at the next start', async () => {
    // Fails on the first call and succeeds on later ones.
    const up = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('disk full')).mockResolvedValue();
    const runner = await runnerFor([migration('a', 1), migration('b', 2, MigrationKind.Both, up), migration('c', 3)]);
    await runner.executePendingMigrations();
    expect(lines).toEqual([
      'Running Database Migrations...',
      'Running: a',
      'a completed.',
      'Running: b',
      'Migration: b - Error: Error: disk full',
      'Running: c',
      'c completed.',
    ]);
    await runner.executePendingMigrations();
    // Only 'b' runs again, since its failure kept it from being recorded.
    expect(ran).toEqual(['a', 'b', 'c', 'b']);
  });

  test('tells each listener once what is being done, until it leaves', async () => {
    const texts: string[] = [];
    const listener = (text: string) => void texts.push(text);
    const speaking: Migration = { ...migration('a', 1), up: async (_connection, progress) => progress('Working') };
    const runner = await runnerFor([speaking]);
    runner.subscribeToUpdates(listener);
    runner.subscribeToUpdates(listener);
    await runner.executePendingMigrations();
    runner.unsubscribeToUpdates(listener);
    // Forgetting the record makes 'a' pending again, so it speaks a second time and only the
    // departed listener explains the single text.
    applied.length = 0;
    await runner.executePendingMigrations();
    expect(texts).toEqual(['Working']);
  });
});
