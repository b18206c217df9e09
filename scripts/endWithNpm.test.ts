/*
 * Runs `endWithNpm` in a child process under a real shell, ends that shell in different ways and
 * learns from the child's output whether it lives on. The output closes once the child has ended.
 */
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { expect, it, onTestFinished } from 'vitest';

const PROGRAM = `
  const { endWithNpm } = await import(${JSON.stringify(new URL('endWithNpm.mjs', import.meta.url))});
  endWithNpm();
  setInterval(() => console.log('still here'), 100);`;

const START = 'node scripts/start.mjs';
const killShell = (shell: number) => process.kill(shell);
/**
 * A negative number reaches the whole process group, which the `detached` shell leads, so the
 * program gets the signal too.
 */
const closeTerminal = (shell: number) => process.kill(-shell, 'SIGHUP');

it.each([
  ['ends when only its shell was killed', START, killShell, 600, true],
  ['goes on when a closed terminal has ended its shell', START, closeTerminal, 20, false],
  ['goes on when a shell has ended in which it was started without npm', `${START} &`, killShell, 20, false],
])('%s', async (_what, npm_lifecycle_script, endShell, linesToWait, ends) => {
  // Without a second command, some shells let the program take their place.
  const shell = spawn('sh', ['-c', '"$NODE" --input-type=module --eval "$PROGRAM"; true'], {
    env: { ...process.env, NODE: process.execPath, PROGRAM, npm_lifecycle_script },
    stdio: ['ignore', 'pipe', 'ignore'],
    detached: true,
  });
  let isOver = false;
  onTestFinished(() => void (isOver || process.kill(-shell.pid!, 'SIGKILL')));
  const lines = createInterface(shell.stdout)[Symbol.asyncIterator]();
  // The first line shows that `endWithNpm` has already noted its shell.
  await lines.next();
  endShell(shell.pid!);
  // At 100 ms a line, 20 lines take about two seconds, far longer than the two waits of 250 ms
  // before the program would end itself.
  for (let line = 0; line < linesToWait && !isOver; line++) isOver = (await lines.next()).done!;
  expect(isOver).toBe(ends);
});
