/*
 * Runs the service in a Node process of its own and watches it from outside, since both cases
 * concern the process itself: its output pipe closes, or its data file is replaced while it runs.
 * `startMain` starts it on a data file in the current test's folder and returns the address to
 * call.
 */
import { robin, serviceForEachTest, tokenOf } from '@testing/service';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { expect, it, onTestFinished } from 'vitest';

const { current } = serviceForEachTest();

const dataFile = () => join(current.folder, 'own.sqlite');

/** Resolves with the process and the address that it prints. */
async function startMain() {
  const program = `
    const { importSource } = await import(${JSON.stringify(import.meta.url.replace('service/main.test.ts', 'scripts/importSource.mjs'))});
    const { main } = await importSource('service/main.ts');
    await main(${JSON.stringify({ port: 0, dataFile: dataFile(), withHistory: false })});`;
  const child = spawn(process.execPath, ['--input-type=module', '--eval', program], {
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  // Registered before anything is awaited, so the process is also ended when the greeting never
  // comes or a check fails.
  onTestFinished(() => void child.kill('SIGKILL'));
  // Port 0 lets the system choose a free port, so the address can only be learnt from what the
  // process prints.
  const [greeting] = await once(child.stdout, 'data');
  const [address] = /http:\S+/.exec(String(greeting))!;
  return { child, address };
}

it('goes on when its terminal is gone, also once there is something to print', async () => {
  const { child, address } = await startMain();
  // With the reading end closed, later writes by the process to its standard output fail.
  child.stdout.destroy();
  const ask = async (Origin: string) => (await fetch(`${address}api/v1/ping`, { headers: { Origin } })).status;
  // The first request under an unknown name is logged.
  expect([await ask('https://example.com'), await ask(address.slice(0, -1))]).toEqual([503, 200]);
});

it('ends and says what to do when a backup is copied over its data', async () => {
  const { child, address } = await startMain();
  copyFileSync(dataFile(), `${dataFile()}-backup`);
  const Authorization = `Basic ${tokenOf('robin', robin.password)}`;
  const change = (value: string) =>
    fetch(`${address}api/v1/membersettings`, {
      method: 'PUT',
      headers: { Authorization },
      body: JSON.stringify({ id: 'note', value }),
    });
  expect((await change('since the backup')).status).toBe(200);
  copyFileSync(`${dataFile()}-backup`, dataFile());
  // Listens before the request that brings the process down, as an exit that had already happened
  // would not be reported again.
  const ending = Promise.all([once(child, 'exit'), text(child.stderr)]);
  // The process ends without answering, so `fetch` itself fails and there is no status to check.
  await expect(change('lost')).rejects.toThrow('fetch failed');
  const [[code], reason] = await ending;
  expect([code, reason]).toEqual([1, expect.stringMatching(/^The data file .*own\.sqlite .*Start Velantor again/m)]);
});
