/*
 * Checks that run starts a command again after a hangup signal has ended it.
 */
import { existsSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { run } from './setup.mjs';

it('begins again what a closed terminal has ended', async () => {
  const cwd = await mkdtemp(join(tmpdir(), 'velantor-run-'));
  onTestFinished(() => rm(cwd, { recursive: true }));
  // The first shell creates begun and hangs up on itself, so only a second one can get to done.
  run('sh', ['-c', 'test -e begun || { touch begun; kill -HUP $$; }; touch done'], { cwd });
  expect(existsSync(join(cwd, 'done'))).toBe(true);
});
