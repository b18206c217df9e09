import { serviceForEachTest } from '@testing/service';
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';

const { current } = serviceForEachTest();

it('goes on when its terminal is gone, also once there is something to print', async () => {
  const program = `
    const { importSource } = await import(${JSON.stringify(import.meta.url.replace('service/main.test.ts', 'scripts/importSource.mjs'))});
    const { main } = await importSource('service/main.ts');
    await main(${JSON.stringify({ port: 0, dataFile: join(current.folder, 'own.sqlite'), withHistory: false })});`;
  const child: ChildProcess = spawn(process.execPath, ['--input-type=module', '--eval', program], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  onTestFinished(() => void child.kill('SIGKILL'));
  const [greeting] = await once(child.stdout!, 'data');
  const [address] = /http:\S+/.exec(String(greeting))!;
  child.stdout!.destroy();
  const ask = async (Origin: string) => (await fetch(`${address}api/v1/ping`, { headers: { Origin } })).status;
  // The first request under an unknown name is logged.
  expect([await ask('https://example.com'), await ask(address.slice(0, -1))]).toEqual([503, 200]);
});
