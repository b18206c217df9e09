/*
 * Tests the renewal of a folder with real processes, because its promises concern processes that
 * are killed or run at the same time. Each test gets an empty temporary folder, and a helper
 * starts a small program that fills it. What the program prints and how it exits tell what
 * happened, and the folder's content shows the result.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, it } from 'vitest';

let folder: string;

beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'velantor-renew-'))));
afterEach(() => rmSync(folder, { recursive: true }));

/** Fills the folder, in a process of its own, with packages that hold the sources as their text. */
function renew(sources: string, packages: readonly string[], afterwards = '') {
  // The program prints `made` only when `make` is called, so empty output means the folder was
  // found current. `afterwards` runs once the new files are written but before they replace the
  // old ones.
  const program = `
    import { mkdirSync, writeFileSync } from 'node:fs';
    import { renewFolder } from ${JSON.stringify(new URL('renewFolder.mjs', import.meta.url))};
    renewFolder(${JSON.stringify(folder)}, '${sources}', (workshop) => {
      for (const name of ${JSON.stringify(packages)}) {
        mkdirSync(workshop + '/new/' + name, { recursive: true });
        writeFileSync(workshop + '/new/' + name + '/text', '${sources}');
      }
      console.log('made');
      ${afterwards}
      return workshop + '/new';
    });`;
  return spawn(process.execPath, ['--input-type=module', '--eval', program], { stdio: ['ignore', 'pipe', 'inherit'] });
}

const textOf = (name: string) => readFileSync(join(folder, name, 'text'), 'utf8');

it('has its old content until the new one is complete, and nothing of what was broken off', async () => {
  await text(renew('old', ['react', 'vite']).stdout);
  // The endless loop holds the process inside `make`, and its `made` signals that the new content
  // is written but not yet in place.
  const brokenOff = renew('new', ['react', 'vitest'], 'setInterval(() => {}, 1000); for (;;);');
  await once(brokenOff.stdout, 'data');
  expect([textOf('react'), textOf('vite')]).toEqual(['old', 'old']);
  // SIGKILL lets no exit handler run, so the workshop stays behind.
  brokenOff.kill('SIGKILL');
  await once(brokenOff, 'close');
  // A leftover workshop is removed only when older than ten minutes. Setting its time to 0 spares
  // the wait, so the next run clears it.
  for (const name of readdirSync(folder)) utimesSync(join(folder, name), 0, 0);

  await text(renew('new', ['react', 'vitest']).stdout);
  expect(readdirSync(folder)).toEqual(['.made-from', 'react', 'vitest']);
  expect([textOf('react'), textOf('vitest')]).toEqual(['new', 'new']);
});

it('is complete for each of several processes that fill it at once', async () => {
  const packages = Array.from({ length: 300 }, (_, number) => `package-${number}`);
  // `close` passes the exit code first, and `renewFolder` exits with 1 on any error it catches, so
  // six zeros mean that no process failed.
  const outcomes = Array.from({ length: 6 }, async () => (await once(renew('new', packages), 'close'))[0]);
  expect(await Promise.all(outcomes)).toEqual([0, 0, 0, 0, 0, 0]);
  expect(readdirSync(folder)).toEqual(['.made-from', ...packages].toSorted());
});

it.each([
  ['stays as it is', () => {}, ''],
  ['is filled anew when a package was removed', () => rmSync(join(folder, 'vite'), { recursive: true }), 'made\n'],
  ['is filled anew when npm was used', () => writeFileSync(join(folder, '.package-lock.json'), '{}'), 'made\n'],
])('%s', async (_what, change, output) => {
  // The second run gets the same sources, so only `change` can cause another `made`.
  await text(renew('old', ['react', 'vite']).stdout);
  change();
  expect(await text(renew('old', ['react', 'vite']).stdout)).toBe(output);
});

it('tells what to do when files belong to another user', async () => {
  // `syscall` makes the message alone be printed, and the code adds the advice. The program sends
  // its errors to standard output, where the test reads them.
  const refusal = "Object.assign(new Error('EACCES: permission denied'), { code: 'EACCES', syscall: 'rmdir' })";
  const { stdout } = renew('new', ['react'], `console.error = console.log; throw ${refusal};`);
  expect(await text(stdout)).toBe(
    'made\nEACCES: permission denied\n' +
      'After "sudo npm start" or "sudo git clone", make the folder yours again: sudo chown -R $USER .\n',
  );
});
