import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { expect, it, onTestFinished } from 'vitest';

const PROGRAM = `
  const { endWithNpm } = await import(${JSON.stringify(new URL('endWithNpm.mjs', import.meta.url))});
  endWithNpm();
  setInterval(() => console.log('still here'), 100);`;

it.each([
  ['ends when only its shell was killed', (shell: number) => process.kill(shell), 600, true],
  ['goes on when a closed terminal has ended its shell', (shell: number) => process.kill(-shell, 'SIGHUP'), 20, false],
])('%s', async (_what, endShell, linesToWait, ends) => {
  // Without a second command, some shells let the program take their place.
  const shell = spawn('sh', ['-c', '"$NODE" --input-type=module --eval "$PROGRAM"; true'], {
    env: { ...process.env, NODE: process.execPath, PROGRAM, npm_lifecycle_event: 'start' },
    stdio: ['ignore', 'pipe', 'ignore'],
    detached: true,
  });
  let isOver = false;
  onTestFinished(() => void (isOver || process.kill(-shell.pid!, 'SIGKILL')));
  const lines = createInterface(shell.stdout)[Symbol.asyncIterator]();
  await lines.next();
  endShell(shell.pid!);
  for (let line = 0; line < linesToWait && !isOver; line++) isOver = (await lines.next()).done!;
  expect(isOver).toBe(ends);
});
